#include "ZRMain_old/App/MainWnd/ZRFlashConfig.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/Text.h"

#include <json/value.h>

void ZRFlashConfig::Parse(std::string_view json, OnEnd onEnd)
{
    using namespace ZRUtil::Json;
    m_onEnd = std::move(onEnd);
    const Value config = ZRUtil::Json::Parse(json).value_or(Value());
    m_info.layout = ParseLayout(GetMember(config, "layout")).value_or(ZRLayoutInfo());
    m_parameters = ToQueryString(GetMember(config, "url_parameters"));
    m_start = Clock::GetTickCount();
    if (!m_download.Download(Util::Convert::WSFromUtf8(GetString(config, "flash_url").value_or(""))))
        m_onEnd();
}

void ZRFlashConfig::OnDownloaded(const std::u16string& file)
{
    constexpr uint32_t longest = 10'000;
    const OnEnd onEnd = m_onEnd;
    if (!file.empty() && Clock::GetTickCount() - m_start <= longest)
    {
        m_info.url = FS::ConvertToPureFile(file);
        if (!m_parameters.empty())
            m_info.url += u"?" + m_parameters;
        Util::Core::FireExtensions(&IFullScreenAnimationEventExt::OnShowAnimation, m_info);
    }
    onEnd();
}
