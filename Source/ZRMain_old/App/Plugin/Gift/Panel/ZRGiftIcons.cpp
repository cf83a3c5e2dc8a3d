#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftIcons.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "VUdod/Base/Util/Image.h"

#include <algorithm>

void ZRGiftIcons::Fetch(const std::vector<ZRGiftInfo>& gifts)
{
    for (const ZRGiftInfo& gift : gifts)
        for (const std::u16string& url : {gift.picUrl, gift.previewPicUrl})
            if (!url.empty() && m_asked.insert(url).second)
                m_waiting.push_back(url);
    StartWaiting();
}

void ZRGiftIcons::Stop()
{
    m_waiting.clear();
    m_downloads.clear();
}

void ZRGiftIcons::StartWaiting()
{
    constexpr size_t mostAtOnce = 4;
    const auto isRunning = [](const auto& download) { return download->IsRunning(); };
    while (!m_waiting.empty() && size_t(std::ranges::count_if(m_downloads, isRunning)) < mostAtOnce)
    {
        const std::u16string url = std::move(m_waiting.front());
        m_waiting.pop_front();
        // While the address waited here, another part of the room may have fetched the picture.
        if (FS::IsFileExist(CachedHttpDownload::GetCachePath(url)))
        {
            TellArrival(url);
            continue;
        }
        const auto download = m_downloads.emplace(m_downloads.end());
        download->emplace([this, download](const std::u16string& file)
                          { OnDownloaded(download, !file.empty()); });
        (*download)->Download(url);
    }
}

void ZRGiftIcons::OnDownloaded(Downloads::iterator download, bool hasCome)
{
    if (!hasCome)
        Util::Log::Write(Util::Log::Failure, u"ZRGiftCtrl", u"error code = %d", (*download)->GetErrorCode());
    else
    {
        const std::u16string url = (*download)->GetUrl();
        m_downloads.erase(download);
        TellArrival(url);
    }
    StartWaiting();
}

void ZRGiftIcons::TellArrival(const std::u16string& url)
{
    const bool wasMissed = std::erase_if(m_pictures[url], [](const auto& entry) { return !entry.second; });
    if (wasMissed)
        m_onArrival();
}

TexturePtr ZRGiftIcons::Get(const ZRGiftInfo& gift)
{
    const auto [entry, isNew] = m_pictures[gift.picUrl].try_emplace(gift.giftId);
    if (!isNew)
        return entry->second;
    const std::u16string builtIn = ZRGift::GetGiftPicPath(gift.giftId);
    return entry->second = ZRUtil::Image::LoadTexture(
               builtIn.empty() ? CachedHttpDownload::GetCachePath(gift.picUrl) : builtIn);
}

bool ZRGiftIcons::IsRead(const ZRGiftInfo& gift) const
{
    const auto found = m_pictures.find(gift.picUrl);
    return found != m_pictures.end() && found->second.contains(gift.giftId);
}
