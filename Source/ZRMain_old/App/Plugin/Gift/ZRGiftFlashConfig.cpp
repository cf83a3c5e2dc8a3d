#include "ZRMain_old/App/Plugin/Gift/ZRGiftFlashConfig.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/MovieServer.h"
#include "Platform/Core/Text.h"
#include "VUdod_old/Protocol/types.pb.h"

#include <json/value.h>

ZRGiftFlashConfig::ZRGiftFlashConfig(const mavu::love::GiftFlashConfig& entry)
    : m_giftId(entry.gift_id()),
      m_minCount(entry.min_num()),
      m_maxCount(entry.max_num())
{
    if (const auto description = ZRUtil::Json::Parse(entry.gift_flash_desc()))
        m_flash.layout = ZRUtil::Json::ParseLayout(*description).value_or(ZRLayoutInfo());
    if (const std::u16string url = Util::Convert::WSFromUtf8(entry.gift_flash_effect()); IsOnMovieServer(url))
        m_download.Download(url);
}

std::optional<ZRGiftFlash> ZRGiftFlashConfig::GetFlash() const
{
    return m_flash.file.empty() ? std::nullopt : std::optional(m_flash);
}

void ZRGiftFlashConfig::OnDownloaded(const std::u16string& file)
{
    m_flash.file = file;
    if (file.empty())
        Util::Log::Write(Util::Log::Failure, u"ZRGiftFlashConfig", u"download failed error code = %d\n",
                         m_download.GetErrorCode());
}
