#pragma once

#include "Platform/Gui/IQVElement.h"
#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "ZRMain_old/App/Include/IZRGift.h"

#include <deque>
#include <list>
#include <map>
#include <set>

// The pictures of the gifts. Each address is fetched once, a few at a time, and each picture read once.
class ZRGiftIcons
{
public:
    // Called when a picture has been downloaded, so that Get can give it now.
    using OnArrival = std::function<void()>;

    explicit ZRGiftIcons(OnArrival onArrival) : m_onArrival(std::move(onArrival)) {}

    // Fills the download cache, from which the gift screen and the lottery show these pictures too.
    void Fetch(const std::vector<ZRGiftInfo>& gifts);
    void Stop();
    // The built-in one, else the downloaded one; null while there is neither.
    TexturePtr Get(const ZRGiftInfo& gift);
    // True when Get needs to open no file.
    bool IsRead(const ZRGiftInfo& gift) const;

private:
    using Downloads = std::list<std::optional<CachedHttpDownload>>;

    void StartWaiting();
    void OnDownloaded(Downloads::iterator download, bool hasCome);
    void TellArrival(const std::u16string& url);

    const OnArrival m_onArrival;
    std::set<std::u16string> m_asked;
    std::deque<std::u16string> m_waiting;
    Downloads m_downloads; // under way, and those that will be tried again
    std::map<std::u16string, std::map<uint32_t, TexturePtr>> m_pictures; // by address and gift id
};
