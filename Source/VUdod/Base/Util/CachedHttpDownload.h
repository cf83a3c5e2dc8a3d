#pragma once

#include "Platform/Core/HttpDownload.h"
#include "Platform/Core/Timer.h"

#include <optional>

// A download that is kept on disk for ever, so that an address is fetched at most once. An object runs one
// transfer at a time: a new address, also an empty one, cancels the transfer; the same address again lets it
// go on.
//
// A transfer that fails is tried again by itself, after longer and longer pauses, and the handler hears of
// each try. The pauses of an address hold for all objects. An address also has to wait if its file could not
// be read, and was deleted from the cache.
//
//     CachedHttpDownload m_download{[this](const std::u16string& file) { ShowPicture(file); }};
class CachedHttpDownload
{
public:
    // The file, or "" when the content could not be had. The handler may destroy this object.
    using OnDone = std::function<void(const std::u16string& file)>;

    explicit CachedHttpDownload(OnDone onDone);

    // A file that is on disk already goes to the handler before the call returns. False when nothing is to be
    // expected now: the address is empty, or has failed lately.
    bool Download(std::u16string_view url);
    void CancelDownload();
    bool IsRunning() const { return m_download.IsRunning(); }

    const std::u16string& GetUrl() const { return m_url; }
    // Why the handler got no file: the code of the transfer, or 0 when the file could not be stored.
    uint32_t GetErrorCode() const { return m_errorCode; }

    static std::u16string GetCachePath(std::u16string_view url);

private:
    void OnDownloadComplete(uint32_t code);
    void TryAgainIn(uint64_t milliseconds);

    OnDone m_onDone;
    std::u16string m_url;
    uint32_t m_errorCode = 0;
    CKZHttpDownload m_download;
    std::optional<CKZTimerCallbackPtr> m_nextTry;
};
