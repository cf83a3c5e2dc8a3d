/*
 * Offers a fixed set of faces and shows the one a guest sends to the whole room. Clients first get
 * the list, with the addresses of the pictures, and then send back the id of a face. Clients and
 * simulated people both go through Send, so the same rules hold for both. The table of faces is
 * the only source: the list, the previews and the check of an id all read it.
 */
#include "Server/Features/EmotionFace/EmotionFaceFeature.h"

#include "Platform/Core/Text.h"
#include "Server/WebPicture.h"
#include "VUdod_old/Protocol/emotion_face.pb.h"

#include <algorithm>

using namespace mavu::love;

namespace Server
{
namespace
{
// The moving pictures lie in Resources/Web/EmotionFace; the previews are emoji.
constexpr struct Face
{
    // What clients send back. It has to be unique, since the push names the face by this number
    // alone.
    uint32_t id;
    const char* name;
    // One word for three places: "laugh" gives /web/EmotionFace/laugh.gif, the preview address
    // /emotion/laugh, and the resource EmotionFace/laugh.png. A new face needs both pictures under
    // the same name.
    const char* picture;
} faces[] = {{1, "大笑", "laugh"}, {2, "心动", "love"},  {3, "飞吻", "kiss"},
             {4, "害羞", "shy"},   {5, "惊讶", "shock"}, {6, "大哭", "cry"},
             {7, "生气", "angry"}, {8, "耍酷", "cool"},  {9, "庆祝", "party"}};

uint32_t GetFaces(Caller& caller, const GetEmotionFaceListReq&, GetEmotionFaceListRsp& reply)
{
    for (const Face& face : faces)
    {
        EmotionFace& entry = *reply.add_emotion_face_list();
        entry.set_id(face.id);
        entry.set_name(face.name);
        entry.set_pic(caller.server.web.Url("/web/EmotionFace/") + face.picture + ".gif");
        entry.set_preview_pic(caller.server.web.Url("/emotion/") + face.picture);
    }
    return ErrorCode::Success;
}

Web::Reply ShowPreview(const Web::Request& request)
{
    // The rest of the address becomes part of a resource name, so only words from the table get
    // through. The comparison is by text, as rest is a string.
    if (std::ranges::count(faces, request.rest, &Face::picture) == 0)
        return Web::NotFound();
    return Web::Picture(Util::Convert::WSFromUtf8("platformres:EmotionFace/" + request.rest + ".png"));
}

uint32_t SendFace(Visitor& visitor, const SendEmotionFaceReq& request)
{
    if (request.uid() != visitor.user.Uid())
        return Refusal::BadRequest;
    return visitor.server.Get<EmotionFaceFeature>().Send(visitor.user, request.face_id());
}
} // namespace

EmotionFaceFeature::EmotionFaceFeature(RoomServer& server) : Feature(server)
{
    Answer(Command::GetEmotionFaceList, GetFaces);
    Answer(Command::SendEmotionFace, SendFace);
    Serve(Web::Get, "/emotion/*", ShowPreview);
}

uint32_t EmotionFaceFeature::Send(const User& sender, uint32_t faceId)
{
    if (std::ranges::count(faces, faceId, &Face::id) == 0)
        return Refusal::BadRequest;
    // The room is tested first, because a user may be in none. The host does not count as a guest
    // and is refused too.
    if (!sender.room || !sender.room->IsGuest(sender.Uid()))
        return Refusal::NotNow;
    EmotionFacePush push;
    push.set_room_id(sender.room->Id());
    push.set_face_id(faceId);
    push.set_uid(sender.Uid());
    push.set_kind("emotion");
    m_server.Push(*sender.room, Push::EmotionFace, push);
    return ErrorCode::Success;
}

void EmotionFaceFeature::Play(Crowd& crowd)
{
    // Pick needs somebody to pick from, so an empty room ends the turn before the chance is even
    // rolled.
    if (const auto guests = crowd.Guests(); !guests.empty() && crowd.Happens(Rhythm::emotionFace))
    {
        const User& sender = *crowd.Pick(guests);
        Send(sender, crowd.Pick(faces).id);
    }
}
} // namespace Server
