#include "Server/Handler.h"

#include "Server/Rights.h"
#include "VUdod_old/Protocol/host.pb.h"
#include "VUdod_old/Protocol/room.pb.h"
#include "VUdod_old/Protocol/user.pb.h"

#include <algorithm>

using namespace mavu::love;

// Seats, stages and waiting lists: what hosts and guests do. Answers carry the state after the change.
namespace Server
{
namespace
{
constexpr int longestWaitingList = 100;
constexpr int mostOpenVoices = 4;

uint32_t GetDatingInfo(Visitor& visitor, const GetEssentialDatingInfoReq&, GetEssentialDatingInfoRsp& reply)
{
    *reply.mutable_dating_info() = visitor.room.Dating();
    return ErrorCode::Success;
}

// Always both lists: a newer number with an empty list would empty the client's.
uint32_t GetWaitingLists(Visitor& visitor, const GetWaitingListReq&, GetWaitingListRsp& reply)
{
    *reply.mutable_waiting_info() = visitor.room.Waiting();
    return ErrorCode::Success;
}

uint32_t TakeHostSeat(Visitor& visitor, const EditHostReq& request, EditHostRsp& reply)
{
    Room& room = visitor.room;
    const uint64_t uid = visitor.user.Uid();
    if (request.uid() != uid)
        return Refusal::BadRequest;
    const USER_TYPE role = room.Role(uid);
    if (role == USER_TYPE_USER || role == USER_TYPE_ROOM_CONTROLLER)
        return ErrorCode::NoAuth;
    if (room.Host() || room.SeatOf(uid) || room.IsWaiting(uid))
        return Refusal::NotNow;
    room.Sit(uid, 0);
    *reply.mutable_dating_info() = room.Dating();
    return ErrorCode::Success;
}

uint32_t LeaveHostSeat(Visitor& visitor, const EditHostReq& request, EditHostRsp& reply)
{
    Room& room = visitor.room;
    if (request.uid() != visitor.user.Uid())
        if (const uint32_t refusal = CheckRight(visitor, Right::TakeOffHostSeat, request.uid()))
            return refusal;
    if (room.Host() != request.uid())
        return Refusal::NotNow;
    room.StandUp(request.uid());
    *reply.mutable_dating_info() = room.Dating();
    return ErrorCode::Success;
}

uint32_t FillVipReply(const Room& room, EditVipRsp& reply)
{
    *reply.mutable_dating_info() = room.Dating();
    *reply.mutable_waiting_info() = room.Waiting();
    return ErrorCode::Success;
}

uint32_t BringUp(Visitor& visitor, const EditVipReq& request, EditVipRsp& reply)
{
    Room& room = visitor.room;
    if (!room.Host())
        return ErrorCode::NoHost;
    if (CheckIsHost(visitor) || !HasRight(visitor, Right::BringUp))
        return ErrorCode::NoAuth;
    if (!room.IsWaiting(request.uid()))
        return Refusal::NotNow;
    const VipUser* seat = room.FreeSeat(visitor.server.FindUser(request.uid())->profile.gender());
    if (!seat)
        return ErrorCode::VipSeatsFull;
    room.Sit(request.uid(), seat->seat_no());
    return FillVipReply(room, reply);
}

uint32_t TakeGuestOff(Visitor& visitor, const EditVipReq& request, EditVipRsp& reply)
{
    if (const uint32_t refusal = CheckRight(visitor, Right::TakeOffDate, request.uid()))
        return refusal;
    if (!visitor.room.IsGuest(request.uid()))
        return Refusal::NotNow;
    visitor.room.StandUp(request.uid());
    return FillVipReply(visitor.room, reply);
}

uint32_t LeaveGuestSeat(Visitor& visitor, const EditVipReq& request, EditVipRsp& reply)
{
    if (request.uid() != visitor.user.Uid())
        return Refusal::BadRequest;
    if (!visitor.room.IsGuest(request.uid()))
        return Refusal::NotNow;
    visitor.room.StandUp(request.uid());
    return FillVipReply(visitor.room, reply);
}

uint32_t SetVoice(Visitor& visitor, const SetMicStatusReq& request, SetMicStatusRsp& reply)
{
    Room& room = visitor.room;
    if (const uint32_t refusal = CheckIsHost(visitor))
        return refusal;
    const VipUser* seat = room.SeatOf(request.uid());
    if (!seat)
        return Refusal::NotNow;
    const auto openVoices = std::ranges::count_if(room.Dating().vip_users(), [](const VipUser& guest)
                                                  { return guest.seat_no() && guest.mic_status(); });
    if (request.mic_status() && !seat->mic_status() && seat->seat_no() && openVoices >= mostOpenVoices)
        return ErrorCode::TooManyMicOn;
    room.SetVoice(request.uid(), request.mic_status());
    *reply.mutable_dating_info() = room.Dating();
    return ErrorCode::Success;
}

uint32_t SetStage(Visitor& visitor, const SetDatingStageReq& request, SetDatingStageRsp& reply)
{
    Room& room = visitor.room;
    if (const uint32_t refusal = CheckIsHost(visitor))
        return refusal;
    if (request.dating_stage() != NextStage(room.Dating().dating_stage()))
        return Refusal::NotNow;
    room.SetStage(request.dating_stage());
    *reply.mutable_dating_info() = room.Dating();
    return ErrorCode::Success;
}

uint32_t JoinWaiting(Visitor& visitor, const EditWaitingReq& request, EditWaitingRsp& reply)
{
    Room& room = visitor.room;
    if (request.uid() != visitor.user.Uid())
        return Refusal::BadRequest;
    const auto& waiting = room.Waiting();
    const int length = visitor.user.profile.gender() == GENDER_MALE ? waiting.male_users_size()
                                                                    : waiting.female_users_size();
    if (length >= longestWaitingList && !room.IsWaiting(request.uid()))
        return ErrorCode::WaitingListFull;
    if (!room.Wait(request.uid(), request.mic_flag()))
        return Refusal::NotNow;
    *reply.mutable_waiting_info() = room.Waiting();
    return ErrorCode::Success;
}

uint32_t LeaveWaiting(Visitor& visitor, const EditWaitingReq& request, EditWaitingRsp& reply)
{
    if (request.uid() != visitor.user.Uid())
        if (const uint32_t refusal = CheckRight(visitor, Right::TakeOffDate, request.uid()))
            return refusal;
    visitor.room.StopWaiting(request.uid());
    *reply.mutable_waiting_info() = visitor.room.Waiting();
    return ErrorCode::Success;
}

uint32_t ChooseLover(Visitor& visitor, const LoveReq& request, LoveRsp& reply)
{
    Room& room = visitor.room;
    if (request.uid() != visitor.user.Uid())
        return Refusal::BadRequest;
    const VipUser* own = room.SeatOf(request.uid());
    const VipUser* lover = room.SeatOf(request.love_uid());
    const bool canChoose = own && lover && own->seat_no() && lover->seat_no() &&
                           own->seat_type() != lover->seat_type() &&
                           room.Dating().dating_stage() == STAGE_SELECT;
    if (!canChoose)
        return Refusal::NotNow;
    room.SetLover(request.uid(), request.love_uid());
    *reply.mutable_dating_info() = room.Dating();
    return ErrorCode::Success;
}

constexpr Handler handlers[] = {Answer<GetDatingInfo>(Command::GetEssentialDatingInfo),
                                Answer<GetWaitingLists>(Command::GetWaitingList),
                                Answer<TakeHostSeat>(Command::JoinHost),
                                Answer<LeaveHostSeat>(Command::QuitHost),
                                Answer<BringUp>(Command::AddVip),
                                Answer<TakeGuestOff>(Command::RemoveVip),
                                Answer<LeaveGuestSeat>(Command::QuitVip),
                                Answer<SetVoice>(Command::SetMicStatus),
                                Answer<SetStage>(Command::SetDatingStage),
                                Answer<JoinWaiting>(Command::JoinWaiting),
                                Answer<LeaveWaiting>(Command::QuitWaiting),
                                Answer<ChooseLover>(Command::Love)};
} // namespace

std::span<const Handler> SeatHandlers() { return handlers; }
} // namespace Server
