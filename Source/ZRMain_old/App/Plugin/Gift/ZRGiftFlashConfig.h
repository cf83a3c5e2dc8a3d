#pragma once

#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "ZRMain_old/App/Include/IZRGift.h"

namespace mavu::love
{
class GiftFlashConfig;
}

// The movie for a range of counts of one gift, downloaded at once to be ready when the gift is given.
class ZRGiftFlashConfig
{
public:
    explicit ZRGiftFlashConfig(const mavu::love::GiftFlashConfig& entry);

    bool IsFor(uint32_t giftId, uint32_t count) const
    {
        return giftId == m_giftId && count >= m_minCount && count <= m_maxCount;
    }
    // No value until the movie has been downloaded.
    std::optional<ZRGiftFlash> GetFlash() const;

private:
    void OnDownloaded(const std::u16string& file);

    const uint32_t m_giftId;
    const uint32_t m_minCount;
    const uint32_t m_maxCount;
    ZRGiftFlash m_flash;
    CachedHttpDownload m_download{[this](const std::u16string& file) { OnDownloaded(file); }};
};
