#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Util/Pushes.h"
#include "VUdod/Base/Util/Question.h"
#include "ZRMain_old/App/Include/IZREmotionFaceMgr.h"
#include "ZRMain_old/App/Plugin/VipSeats/EmotionFace/ZRFaceQueue.h"

class ZREmotionFaceMgr : public ComClass<IZREmotionFaceMgr, IKZComponent, IEventSrcImpl<IZREmotionFaceMgrEvt>>
{
public:
    static constexpr GUID clsid = "{D76287F6-FAAE-483A-9B9C-95D6493CF559}"_guid;

    ZREmotionFaceMgr();

    void RequestEmotionFaces() override;
    bool IsReady() override { return m_previews.IsFinished() && m_pictures.IsFinished(); }
    void SendEmotionFace(uint64_t roomId, uint64_t senderUid, uint32_t faceId) override;

    std::vector<uint32_t> GetFaceIds() override;
    std::u16string GetFaceName(uint32_t faceId) override { return Face(faceId).name; }
    std::u16string GetFacePreviewFile(uint32_t faceId) override { return Face(faceId).preview.file; }
    std::u16string GetFacePicFile(uint32_t faceId) override { return Face(faceId).picture.file; }

private:
    void OnFaceList(const mavu::love::GetEmotionFaceListRsp& list);
    // An empty one for an unknown id.
    const ZRFaceInfo& Face(uint32_t id) const;

    std::vector<ZRFaceInfo> m_faces;
    ZRFaceQueue m_previews{m_faces, &ZRFaceInfo::preview};
    ZRFaceQueue m_pictures{m_faces, &ZRFaceInfo::picture};
    ZRQuestion m_list;
    ZRRequests m_requests;
    ZRPushes m_pushes;
};
