#include "Platform/Gui/IQVFlash.h"

#include "Platform/Core/Text.h"
#include "Platform/Gui/Private/Movie/Player.h"

namespace
{
constexpr std::u16string_view endRequest = u"flashAnimateEnd";
}

IQVFlash::IQVFlash() : m_player(std::make_unique<QVPlayer>(*this, [this] { SayEnd(); })) {}
IQVFlash::~IQVFlash() = default;

void IQVFlash::SetAlign(std::u16string_view align)
{
    const std::u16string name = Util::Text::ToUpper(align);
    const auto has = [&](char16_t edge) { return name != u"CENTER" && name.find(edge) != name.npos; };
    m_player->align = {has(u'L') ? 0 : has(u'R') ? 1 : 0.5, has(u'T') ? 0 : has(u'B') ? 1 : 0.5};
    Redraw();
}

void IQVFlash::SetScaleMode(std::u16string_view mode)
{
    m_player->scales = !Util::Text::EqualsNoCase(mode, u"noscale");
    Redraw();
}

void IQVFlash::Load(std::u16string_view movie)
{
    Stop();
    m_movie = movie;
}

void IQVFlash::Play()
{
    if (!IsDestroyed())
        m_player->Play(m_movie);
}

void IQVFlash::Stop() { m_player->Stop(); }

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

void IQVFlash::Draw(QVPainter& painter) { m_player->Draw(painter); }

void IQVFlash::OnDestroy()
{
    Stop();
    IQVControl::OnDestroy();
}
