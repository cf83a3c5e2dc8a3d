#include "ZRMain_old/App/Plugin/VipSeats/EmotionFace/ZREmotionFaceMgr.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/Text.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/emotion_face.pb.h"
#include "VUdod_old/Protocol/push.pb.h"

#include <algorithm>
#include <unordered_map>

using namespace mavu::love;
using Util::Log::Failure;
using Util::Log::Write;

namespace
{
constexpr char16_t logTag[] = u"EmotionFace";

void LogTimeOut(uint32_t command) { Write(Failure, logTag, u"EmotionFace Send Timeout, cmd=%d", command); }
} // namespace

ZREmotionFaceMgr::ZREmotionFaceMgr()
{
    m_pushes.On(Push::EmotionFace, [this](const EmotionFacePush& push)
                { Fire(&IZREmotionFaceMgrEvt::OnReceiveEmotionFace, this, push.face_id(), push.uid()); });
}

void ZREmotionFaceMgr::RequestEmotionFaces()
{
    const auto onReply = [this](const ZRReply& reply, const GetEmotionFaceListRsp& list)
    {
        if (reply.Succeeded())
            return OnFaceList(list);
        if (reply.code == ErrorCode::TimeOut)
            return LogTimeOut(Command::GetEmotionFaceList);
        Write(Failure, logTag, u"FaceList Receive Fail, errorCode=%d", reply.code);
        Fire(&IZREmotionFaceMgrEvt::OnEmotionFacesList, this, reply.code);
    };
    if (!m_list.Ask(Command::GetEmotionFaceList, GetEmotionFaceListReq(), onReply))
        Write(Failure, logTag, u"RequestEmotionFaces Send Fail!");
}

void ZREmotionFaceMgr::OnFaceList(const GetEmotionFaceListRsp& list)
{
    using Util::Convert::WSFromUtf8;
    if (list.emotion_face_list().empty())
        Write(Failure, logTag, u"FaceList size is 0");

    m_faces.clear();
    // An id that comes twice keeps its first place and its last record.
    std::unordered_map<uint32_t, size_t> places;
    for (const EmotionFace& face : list.emotion_face_list())
    {
        const size_t place = places.try_emplace(face.id(), m_faces.size()).first->second;
        m_faces.resize(places.size());
        m_faces[place] = {
            face.id(), WSFromUtf8(face.name()), {WSFromUtf8(face.preview_pic())}, {WSFromUtf8(face.pic())}};
    }
    m_previews.Start();
    m_pictures.Start();
}

// The sender sees the face as everybody does, when it is pushed.
void ZREmotionFaceMgr::SendEmotionFace(uint64_t roomId, uint64_t senderUid, uint32_t faceId)
{
    SendEmotionFaceReq request;
    request.set_room_id(uint32_t(roomId));
    request.set_face_id(faceId);
    request.set_uid(senderUid);
    request.set_kind("emotion");
    const auto onReply = [](const ZRReply& reply)
    {
        if (reply.code == ErrorCode::TimeOut)
            LogTimeOut(Command::SendEmotionFace);
        else if (!reply.Succeeded())
            Write(Failure, logTag, u"Send EmotionFace Fail, errorCode=%d", reply.code);
    };
    if (!m_requests.Send(Command::SendEmotionFace, request, onReply))
        Write(Failure, logTag, u"SendEmotionFace Send Fail!");
}

std::vector<uint32_t> ZREmotionFaceMgr::GetFaceIds()
{
    std::vector<uint32_t> ids(m_faces.size());
    std::ranges::transform(m_faces, ids.begin(), &ZRFaceInfo::id);
    return ids;
}

const ZRFaceInfo& ZREmotionFaceMgr::Face(uint32_t id) const
{
    static const ZRFaceInfo none;
    const auto found = std::ranges::find(m_faces, id, &ZRFaceInfo::id);
    return found == m_faces.end() ? none : *found;
}
