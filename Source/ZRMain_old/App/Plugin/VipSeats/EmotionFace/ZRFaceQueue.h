#pragma once

#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "VUdod/Base/Util/Patience.h"

#include <vector>

struct ZRFaceInfo
{
    struct Picture
    {
        std::u16string url;
        std::u16string file = {}; // empty until it is there
    };

    uint32_t id = 0;
    std::u16string name;
    Picture preview;
    Picture picture;
};

// Fetches one of the two pictures of every face, in the order of the list and one at a time. What cannot be
// had is passed over, and tried again after a pause.
class ZRFaceQueue
{
public:
    ZRFaceQueue(std::vector<ZRFaceInfo>& faces, ZRFaceInfo::Picture ZRFaceInfo::*which);

    // To be called after every change of the list.
    void Start();
    // True once the queue has come to the end of a list, even if another list has been started since.
    bool IsFinished() const { return m_isFinished; }

private:
    static bool TakeFromCache(ZRFaceInfo::Picture& picture);
    void Fetch();
    void FetchNext();
    void OnDownloaded(const std::u16string& file);

    std::vector<ZRFaceInfo>& m_faces;
    ZRFaceInfo::Picture ZRFaceInfo::*const m_which;
    size_t m_next = 0;
    bool m_isFinished = false;
    ZRPatience m_patience;
    CKZTimerCallbackPtr m_nextRound{[this](uint32_t) { Fetch(); }};
    CachedHttpDownload m_download{[this](const std::u16string& file) { OnDownloaded(file); }};
};
