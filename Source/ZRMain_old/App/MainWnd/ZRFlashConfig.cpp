#include "ZRMain_old/App/MainWnd/ZRFlashConfig.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/MovieServer.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/Text.h"

#include <json/value.h>

void ZRFlashConfig::Parse(std::string_view json, OnEnd onEnd)
{
    using namespace ZRUtil::Json;
    Util::Log::Write(Util::Log::Information, u"AnimationLayout", u"push_flash %s",
                     Util::Convert::WSFromUtf8(json));
    m_onEnd = onEnd;
    const Value config = ZRUtil::Json::Parse(json).value_or(Value());
    m_info.layout = ParseLayout(GetMember(config, "layout")).value_or(ZRLayoutInfo());
    m_parameters = ToQueryString(GetMember(config, "url_parameters"));
    m_start = Clock::GetTickCount();
    const std::u16string url = Util::Convert::WSFromUtf8(GetString(config, "flash_url").value_or(""));
    if (!IsOnMovieServer(url) || !m_download.Download(url))
        onEnd();
}

void ZRFlashConfig::OnDownloaded(const std::u16string& file)
{
    constexpr uint32_t longest = 10'000;
    if (file.empty())
        Util::Log::Write(Util::Log::Failure, u"ZRFlashConfig", u"download failed for url %s error code = %d",
                         m_download.GetUrl(), m_download.GetErrorCode());
    const bool isInTime = Clock::GetTickCount() - m_start <= longest;
    ZRFullScreenAnimationInfo info = m_info;
    info.url = FS::ConvertToPureFile(file);
    if (!m_parameters.empty())
        info.url += u"?" + m_parameters;
    // The handler may destroy this object, so no member is used afterwards.
    const OnEnd onEnd = m_onEnd;
    onEnd();
    if (!file.empty() && isInTime)
        Util::Core::FireExtensions(&IFullScreenAnimationEventExt::OnShowAnimation, info);
}
