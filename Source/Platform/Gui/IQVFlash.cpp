#include "Platform/Gui/IQVFlash.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Text.h"

namespace
{
constexpr std::u16string_view endRequest = u"flashAnimateEnd";

// Whoever waited for the end of one of these would start the next movie, for ever.
bool RepeatsItself(std::u16string_view movie)
{
    const std::u16string_view path = movie.substr(0, movie.find(u'?'));
    const std::u16string name = Util::Text::ToLower(path.substr(path.find_last_of(u"/\\:") + 1));
    return name.empty() || name == u"empty.swf" || name.starts_with(u"boy_lv") ||
           name.starts_with(u"girl_lv") || FS::IsDirectory(path);
}
} // namespace

void IQVFlash::Load(std::u16string_view movie)
{
    Stop();
    m_movie = movie;
}

void IQVFlash::Play()
{
    if (!RepeatsItself(m_movie))
        m_end.SetTimeout(0);
}

void IQVFlash::SayEnd()
{
    const ComPtr<IQVFlash> held = this;
    m_request = endRequest;
    const auto data = Make<IKZData>();
    data->Set("request", m_request);
    Fire(QVEvent::MovieCall, data);
    m_request.clear();
}

std::u16string IQVFlash::GetVariable(std::string_view name) const
{
    return name == "request" ? m_request : std::u16string();
}

bool IQVFlash::IsEndCall(const IKZData* call)
{
    return call && call->GetText("request").find(endRequest) != std::u16string::npos;
}

void IQVFlash::OnDestroy()
{
    Stop();
    IQVControl::OnDestroy();
}
