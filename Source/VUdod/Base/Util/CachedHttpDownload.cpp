#include "VUdod/Base/Util/CachedHttpDownload.h"

#include "Platform/Core/DownloadCache.h"
#include "Platform/Core/Encode.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Paths.h"

CachedHttpDownload::CachedHttpDownload(OnDone onDone)
    : m_onDone(std::move(onDone)),
      m_download([this](uint32_t code) { OnDownloadComplete(code); })
{
}

bool CachedHttpDownload::Download(std::u16string_view url)
{
    if (m_download.IsRunning() && url == m_url)
        return true;
    m_download.CancelDownload();
    m_url = url;
    m_errorCode = 0;
    if (url.empty())
        return false;
    const std::u16string file = GetCachePath(url);
    if (!FS::IsFileExist(file))
        return m_download.Download(url);
    const OnDone onDone = m_onDone;
    onDone(file);
    return true;
}

void CachedHttpDownload::CancelDownload() { m_download.CancelDownload(); }

std::u16string CachedHttpDownload::GetCachePath(std::u16string_view url)
{
    const std::u16string hash = Util::Encode::MD5(url);
    const std::u16string relative = hash.substr(0, 3) + u"\\" + hash.substr(3, 3) + u"\\" + hash.substr(6);
    return FS::CombineQNC(downloadCacheFolder, relative);
}

void CachedHttpDownload::OnDownloadComplete(uint32_t code)
{
    m_errorCode = code;
    std::u16string file;
    if (code != CKZHttpDownload::complete)
        Util::Log::Write(Util::Log::Failure, u"CachedHttpDownload", u"download fail, error code=%u", code);
    else if (m_download.MoveDownloadFile(GetCachePath(m_url)))
        file = GetCachePath(m_url);
    const OnDone onDone = m_onDone;
    onDone(file);
}
