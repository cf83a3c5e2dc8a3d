/*
 * Brings users into a room and out of it, and tells them who is there. Entering gives the client
 * the room, its own role and the state of the date in one reply. After that the heartbeat carries
 * only counts and sequence numbers, and the lists behind them are asked for separately: first the
 * uids, page by page, then the records for those uids. The handlers keep nothing themselves; all
 * state is in the server, the room and the user.
 */
#include "Server/Features/Entry/EntryFeature.h"

#include "Platform/Core/Clock.h"
#include "VUdod_old/Protocol/heartbeat.pb.h"
#include "VUdod_old/Protocol/memberList.pb.h"
#include "VUdod_old/Protocol/room.pb.h"

#include <algorithm>

using namespace mavu::love;

namespace Server
{
namespace
{
constexpr uint32_t pageSize = 20;
constexpr uint32_t refreshSeconds = 10;

uint32_t EnterRoom(Caller& caller, const EnterRoomReq& request, EnterRoomRsp& reply)
{
    User& user = caller.user;
    // The id goes first; the number shown to people is used only when the id is 0.
    Room* room = request.room_id() ? caller.server.FindRoom(request.room_id())
                                   : caller.server.FindRoomByShowNo(request.show_no());
    if (request.uid() != user.Uid())
        return Refusal::BadRequest;
    if (!room)
        return Refusal::NoSuchRoom;
    if (room->IsBanned(user.Uid()))
        return ErrorCode::KickedOut;
    // Comes after all the checks, so a refused user stays where he was, and before the reply is
    // filled, so that the role, the count and the date are those after entering.
    caller.server.Enter(user, *room);
    caller.server.Watch(user);

    EssentialUserInfo& self = *reply.mutable_user_info();
    self.set_name(user.profile.name());
    self.set_gender(user.profile.gender());
    self.set_user_type(room->Role(user.Uid()));
    self.set_avatar(user.profile.avatar());
    EssentialRoomInfo& info = *reply.mutable_room_info();
    info.set_name(room->Name());
    info.set_value_2(uint32_t(room->Count()));
    info.set_chat_room_id(std::to_string(room->Id()));
    info.set_show_no(room->ShowNo());
    info.set_room_id(room->Id());
    info.set_av_auth_key(std::to_string(user.account));
    info.set_config_flags(0);
    *reply.mutable_dating_info() = room->Dating();
    reply.set_need_init_user_info(user.isNew);
    reply.set_server_time(Clock::UnixMilliseconds());
    return ErrorCode::Success;
}

// Succeeds also when the user is out of the room already, since that is what the user wants.
uint32_t ExitRoom(Caller& caller, const ExitRoomReq& request)
{
    if (request.uid() != caller.user.Uid())
        return Refusal::BadRequest;
    // If the user is in another room by now, a late request for the old one must not take him out
    // of the new one. It still succeeds, as he is out of the room named.
    if (!caller.user.room || caller.user.room->Id() == request.room_id())
        caller.server.Leave(caller.user);
    return ErrorCode::Success;
}

uint32_t GetRoomInfo(Caller& caller, const GetRoomInfoReq& request, GetRoomInfoRsp& reply)
{
    // Only the first id is answered; further ones are ignored. The caller need not be in the room.
    const Room* room = request.room_ids_size() ? caller.server.FindRoom(request.room_ids(0)) : nullptr;
    if (!room)
        return Refusal::NoSuchRoom;
    RoomInfo& info = *reply.add_room_infos();
    info.set_room_id(room->Id());
    info.mutable_room_info()->set_name(room->Name());
    info.mutable_room_info()->set_value_2(uint32_t(room->Count()));
    return ErrorCode::Success;
}

uint32_t Heartbeat(Caller& caller, const HeartbeatReq& request, HeartbeatRsp& reply)
{
    // Hear returns no room when the user does not count as being in the one named, and the client
    // learns it from this refusal.
    const Room* room = caller.server.Hear(caller.user, request.room_id());
    if (!room)
        return Refusal::NotInRoom;
    reply.set_user_count(uint32_t(room->Count()));
    reply.set_male_waiting_seq(room->Waiting().male_seq());
    reply.set_female_waiting_seq(room->Waiting().female_seq());
    reply.set_dating_seq(room->Dating().seq());
    reply.set_state(HEARTBEAT_STATE_0);
    reply.set_heartbeat_time(RoomServer::heartbeatSeconds);
    reply.set_member_seq(room->MemberSeq());
    return ErrorCode::Success;
}

// Gives either one page of the members or all who hold a role. Both come from the same list, in
// which the role holders stand first.
uint32_t GetMemberUids(Visitor& visitor, const GetRoomMemberUidListReq& request,
                       GetRoomMemberUidListRsp& reply)
{
    enum NeedType : uint32_t
    {
        Page,
        RoleHolders
    };
    if (request.need_type() > RoleHolders)
        return Refusal::BadRequest;

    const MemberList& list = visitor.room.List();
    // Rounds up: 40 members make 39 / 20 + 1 = 2 pages, 41 make 3. The list must not be empty, or
    // the subtraction would wrap; the visitor is in the room himself.
    const uint32_t lastPage = uint32_t((list.Count() - 1) / pageSize + 1);
    // A page out of range becomes the nearest one, and the reply names it: with 3 pages, 0 gives
    // page 1 and 9 gives page 3.
    const uint32_t page = std::clamp(request.page_no(), 1u, lastPage);
    const size_t first = request.need_type() == Page ? (page - 1) * pageSize : 0;
    const auto uids = list.Range(first, request.need_type() == Page ? pageSize : list.RoleHolders());
    reply.mutable_uid_list()->Assign(uids.begin(), uids.end());
    // How many of the uids sent hold a role. With 25 holders, page 2 starts at 20 and has 25 - 20
    // = 5. Page 3 starts at 40, and the inner minimum makes that 25 - 25 = 0 instead of wrapping
    // below zero.
    reply.set_role_count(
        uint32_t(std::min(uids.size(), list.RoleHolders() - std::min(first, list.RoleHolders()))));
    reply.set_total_count(uint32_t(list.Count()));
    reply.set_page_no(page);
    reply.set_page_size(pageSize);
    reply.set_refresh_interval(refreshSeconds);
    reply.set_member_seq(visitor.room.MemberSeq());
    return ErrorCode::Success;
}

uint32_t GetMemberRecords(Visitor& visitor, const GetRoomMemberInfoReq& request, GetRoomMemberInfoRsp& reply)
{
    // One request may cover a whole page of uids, and no more.
    if (request.uid_list_size() > int(pageSize))
        return Refusal::BadRequest;
    for (const uint64_t uid : request.uid_list())
    {
        // An unknown uid gets a record with an empty name instead of being left out, so the reply
        // has one record for each uid asked for, in the same order.
        const User* user = visitor.server.FindUser(uid);
        *reply.add_member_info_list() = visitor.room.Record(user ? *user : User(uid, "", GENDER_NONE));
    }
    return ErrorCode::Success;
}
} // namespace

EntryFeature::EntryFeature(RoomServer& server) : Feature(server)
{
    Answer(Command::EnterRoom, EnterRoom);
    Answer(Command::ExitRoom, ExitRoom);
    Answer(Command::GetRoomInfo, GetRoomInfo);
    Answer(Command::Heartbeat, Heartbeat);
    Answer(Command::GetRoomMemberUidList, GetMemberUids);
    Answer(Command::GetRoomMemberInfo, GetMemberRecords);
}
} // namespace Server
