#include "Server/Features/Administration/AdministrationFeature.h"

#include "Server/Demo.h"
#include "Server/Features/Chat/ChatFeature.h"
#include "Server/Rights.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "VUdod_old/Protocol/room.pb.h"
#include "VUdod_old/Protocol/user_auth.pb.h"

using namespace mavu::love;

namespace Server
{
namespace
{
uint32_t GetRights(Caller&, const GetRoomAuthInfoReq&, GetRoomAuthInfoRsp& reply)
{
    // A role without a list would lose its menus on the client.
    for (int role = USER_TYPE_MIN; role <= USER_TYPE_MAX; ++role)
    {
        AuthInfo& rights = *reply.add_auth_info_list();
        rights.set_role(uint32_t(role));
        for (const Right right : RightsOf(USER_TYPE(role)))
            rights.add_right_list(uint32_t(right));
    }
    return ErrorCode::Success;
}

uint32_t Remove(Visitor& visitor, const AdminOperationReq& request, AdminOperationRsp& reply)
{
    Room& room = visitor.room;
    if (const uint32_t refusal = CheckRight(visitor, Right::Remove, request.uid()))
        return refusal;
    User& target = *visitor.server.FindUser(request.uid());
    const bool sat = room.SeatOf(target.Uid());
    const bool waited = room.IsWaiting(target.Uid());

    AdminOperationPush push;
    push.set_room_id(room.Id());
    push.set_uid(target.Uid());
    push.set_value_3(visitor.user.Uid());
    push.set_op_type(OP_TYPE_KICK_OUT_ROOM);
    visitor.server.Push(target, Push::AdminOperation, push);
    room.Ban(target.Uid());
    visitor.server.Leave(target);

    if (sat)
        *reply.mutable_dating_info() = room.Dating();
    if (waited)
        *reply.mutable_waiting_info() = room.Waiting();
    return ErrorCode::Success;
}

uint32_t Silence(Visitor& visitor, const AdminOperationReq& request)
{
    if (const uint32_t refusal = CheckRight(visitor, Right::Silence, request.uid()))
        return refusal;
    visitor.room.Silence(request.uid());
    // Clients do not show who is silenced, so a line in the chat confirms it.
    visitor.server.Get<ChatFeature>().Prompt(
        visitor.user, visitor.server.FindUser(request.uid())->profile.name() + "已被禁言" +
                          std::to_string(Room::banTime / 60'000) + "分钟");
    return ErrorCode::Success;
}
} // namespace

AdministrationFeature::AdministrationFeature(RoomServer& server) : Feature(server)
{
    Answer(Command::GetRoomAuthInfo, GetRights);
    Answer(Command::KickOutRoom, Remove);
    Answer(Command::ForbidSpeak, Silence);
}

// With the setting `isHost`, the user owns the main room and is a host in the other.
void AdministrationFeature::PrepareUser(User& user)
{
    if (m_server.settings.isHost)
        for (auto& [id, room] : m_server.Rooms())
            room.SetRole(user, room.ShowNo() == Demo::mainRoom ? USER_TYPE_OWNER : USER_TYPE_ADMIN);
}
} // namespace Server
