#include "ZRMain_old/App/Plugin/VipSeats/EmotionFace/ZRFaceQueue.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "VUdod/Base/Util/Image.h"

#include <algorithm>

ZRFaceQueue::ZRFaceQueue(std::vector<ZRFaceInfo>& faces, ZRFaceInfo::Picture ZRFaceInfo::*which)
    : m_faces(faces),
      m_which(which)
{
}

void ZRFaceQueue::Start()
{
    m_patience.Reset();
    Fetch();
}

void ZRFaceQueue::Fetch()
{
    // Faces that are on disk already do not wait behind a transfer.
    for (ZRFaceInfo& face : m_faces)
        TakeFromCache(face.*m_which);
    m_next = 0;
    FetchNext();
}

bool ZRFaceQueue::TakeFromCache(ZRFaceInfo::Picture& picture)
{
    if (picture.file.empty())
        if (auto file = CachedHttpDownload::GetCachePath(picture.url); FS::IsFileExist(file))
            picture.file = std::move(file);
    return !picture.file.empty();
}

// Takes cached pictures itself, because the download would hand them over inside the call.
void ZRFaceQueue::FetchNext()
{
    for (; m_next < m_faces.size(); ++m_next)
    {
        ZRFaceInfo::Picture& picture = m_faces[m_next].*m_which;
        if (TakeFromCache(picture))
            continue;
        if (m_download.Download(picture.url))
            return;
        if (picture.url.empty())
            Util::Log::Write(Util::Log::Failure, u"EmotionFace", u"Download address is NULL");
    }
    m_download.CancelDownload();
    m_isFinished = true;
    const auto isMissing = [this](const ZRFaceInfo& face)
    { return (face.*m_which).file.empty() && !(face.*m_which).url.empty(); };
    if (std::ranges::any_of(m_faces, isMissing))
        m_nextRound.SetTimeout(uint64_t(m_patience.Wait()));
}

void ZRFaceQueue::OnDownloaded(const std::u16string& file)
{
    // Reads the file, because that deletes it from the cache if it is no picture.
    ZRUtil::Image::LoadTexture(file);
    TakeFromCache(m_faces[m_next++].*m_which);
    FetchNext();
}
