/*
 * Fetches an address into a disk cache, or hands out the file that is there already. Download
 * looks for the file first, then for a pause that the address has to wait out, and only then
 * starts a transfer. OnDownloadComplete stores the result, notes a pause and plans the next try
 * after a failure. The table of pauses is shared by all objects and has no lock.
 */
#include "VUdod/Base/Util/CachedHttpDownload.h"

#include "Platform/Core/DownloadCache.h"
#include "Platform/Core/Encode.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Paths.h"
#include "VUdod/Base/Util/Patience.h"

#include <unordered_map>

namespace
{
constexpr uint64_t memory = 3'600'000; // milliseconds

// When an address may be fetched again, by the name of its file. A transfer that succeeded counts, too: if
// its file is missing now, the file has been deleted because nobody could read it.
std::unordered_map<std::u16string, ZRPatience> patience;
} // namespace

CachedHttpDownload::CachedHttpDownload(OnDone onDone)
    : m_onDone(std::move(onDone)),
      m_download([this](uint32_t code) { OnDownloadComplete(code); })
{
}

bool CachedHttpDownload::Download(std::u16string_view url)
{
    if (m_download.IsRunning() && url == m_url)
        return true;
    // This also drops a planned retry, which would otherwise fetch the former address.
    CancelDownload();
    m_url = url;
    m_errorCode = 0;
    if (url.empty())
        return false;
    const std::u16string file = GetCachePath(url);
    if (!FS::IsFileExist(file))
    {
        const auto known = patience.find(FS::ConvertToPureFile(file));
        if (known == patience.end() || !known->second.Left())
            return m_download.Download(url);
        TryAgainIn(known->second.Left());
        return false;
    }
    // The handler may destroy this object, and m_onDone with it, so a copy is called.
    const OnDone onDone = m_onDone;
    onDone(file);
    return true;
}

void CachedHttpDownload::CancelDownload()
{
    m_download.CancelDownload();
    m_nextTry.reset();
}

void CachedHttpDownload::TryAgainIn(uint64_t milliseconds)
{
    // Download assigns to m_url, so it gets a copy of the address and not a view of m_url itself.
    if (!m_nextTry)
        m_nextTry.emplace([this](uint32_t) { Download(std::u16string(m_url)); });
    m_nextTry->SetTimeout(milliseconds);
}

std::u16string CachedHttpDownload::GetCachePath(std::u16string_view url)
{
    const std::u16string hash = Util::Encode::MD5(url);
    // The hash is split over two levels of folders: one that begins with abcdef01 becomes
    // abc\def\01 and so on.
    const std::u16string relative = hash.substr(0, 3) + u"\\" + hash.substr(3, 3) + u"\\" + hash.substr(6);
    return FS::CombineQNC(downloadCacheFolder, relative);
}

void CachedHttpDownload::OnDownloadComplete(uint32_t code)
{
    m_errorCode = code;
    const std::u16string path = GetCachePath(m_url);
    std::u16string file;
    // When the transfer succeeds but the file cannot be moved, `file` stays empty as well, with
    // the error code at `complete`.
    if (code != CKZHttpDownload::complete)
        Util::Log::Write(Util::Log::Failure, u"CachedHttpDownload", u"download fail, error code=%u", code);
    else if (m_download.MoveDownloadFile(path))
        file = path;
    std::erase_if(patience, [](const auto& known) { return known.second.IsOverSince(memory); });
    // An address without an entry gets a new one here.
    const int64_t pause = patience[FS::ConvertToPureFile(path)].Wait();
    // The retry is planned before the handler runs, so that the handler can still cancel it, or
    // destroy this object.
    if (file.empty())
        TryAgainIn(uint64_t(pause));
    const OnDone onDone = m_onDone;
    onDone(file);
}
