#pragma once

#include "Platform/Core/HttpDownload.h"

// A download that is kept on disk for ever, so that an address is fetched at most once. One transfer at a
// time: a new address, also an empty one, cancels the one before; the same one again lets it go on.
//
//     CachedHttpDownload m_download{[this](const std::u16string& file) { ShowPicture(file); }};
class CachedHttpDownload
{
public:
    // The file, or "" when the content could not be had. The handler may destroy this object.
    using OnDone = std::function<void(const std::u16string& file)>;

    explicit CachedHttpDownload(OnDone onDone);

    // What is on disk already is handed over before the call returns. Answers whether the handler has been or
    // will be called.
    bool Download(std::u16string_view url);
    void CancelDownload();

    const std::u16string& GetUrl() const { return m_url; }
    // Why the handler got no file: the code of the transfer, or 0 when the file could not be stored.
    uint32_t GetErrorCode() const { return m_errorCode; }

    static std::u16string GetCachePath(std::u16string_view url);

private:
    void OnDownloadComplete(uint32_t code);

    OnDone m_onDone;
    std::u16string m_url;
    uint32_t m_errorCode = 0;
    CKZHttpDownload m_download;
};
