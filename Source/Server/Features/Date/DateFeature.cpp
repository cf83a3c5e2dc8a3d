/*
 * Answers the commands of clients on a date, and keeps what gifts add up to in each room. The
 * handlers check the request against the state of the room, change the Room, and copy its new
 * state into the reply; a refusal returns before anything is changed. They hold no state of their
 * own and do not touch m_dates. That map changes through the On... events and through Play: OnGift
 * adds to its totals and turns them into a level and a list of givers, OnStandUp and OnStage clear
 * what no longer counts.
 */
#include "Server/Features/Date/DateFeature.h"

#include "Server/Rights.h"
#include "VUdod_old/Protocol/host.pb.h"
#include "VUdod_old/Protocol/room.pb.h"
#include "VUdod_old/Protocol/user.pb.h"

#include <algorithm>

using namespace mavu::love;

namespace Server
{
namespace
{
constexpr int longestWaitingList = 100;
constexpr int mostOpenVoices = 4;
constexpr size_t shownGivers = 3;

// Level and small level in one number, as clients read it: a hundred times the level, plus the small level.
uint32_t LevelFor(uint64_t received)
{
    constexpr uint64_t worthOfAStep = 100;
    constexpr uint64_t smallLevels = 9;
    constexpr uint64_t highest = 11 * smallLevels - 1;
    const uint64_t steps = std::min(received / worthOfAStep, highest);
    return uint32_t((steps / smallLevels + 1) * 100 + steps % smallLevels + 1);
}

// Gives the givers with the greatest worth first, at most shownGivers of them. Each uid in the map
// must belong to a user the server knows, since the result of FindUser is used unchecked.
Room::Givers BestGivers(RoomServer& server, const std::map<uint64_t, uint64_t>& given)
{
    // partial_sort_copy fills no more than the room it is given, so the size has to be set
    // beforehand: with two givers it is 2, and no empty entry appears. Givers of equal worth come
    // in no fixed order.
    std::vector<std::pair<uint64_t, uint64_t>> best(std::min(given.size(), shownGivers));
    std::partial_sort_copy(given.begin(), given.end(), best.begin(), best.end(),
                           [](const auto& one, const auto& other) { return one.second > other.second; });
    Room::Givers givers;
    for (const auto& [uid, worth] : best)
    {
        const UserInfo& profile = server.FindUser(uid)->profile;
        ContributionInfo& giver = *givers.Add();
        giver.set_uid(uid);
        giver.set_contribution(worth);
        giver.set_gender(profile.gender());
        giver.set_name(profile.avatar()); // clients expect the key of the head picture here
    }
    return givers;
}

// Answers carry the state after the change.
uint32_t GetDatingInfo(Visitor& visitor, const GetEssentialDatingInfoReq&, GetEssentialDatingInfoRsp& reply)
{
    *reply.mutable_dating_info() = visitor.room.Dating();
    return ErrorCode::Success;
}

// Sends both lists, whichever was asked for: an empty list with a newer number would empty the client's list.
uint32_t GetWaitingLists(Visitor& visitor, const GetWaitingListReq&, GetWaitingListRsp& reply)
{
    *reply.mutable_waiting_info() = visitor.room.Waiting();
    return ErrorCode::Success;
}

// A user can take the seat only for himself, and only from outside: whoever already sits or waits
// has to leave that place first, so that nobody is in two places.
uint32_t TakeHostSeat(Visitor& visitor, const EditHostReq& request, EditHostRsp& reply)
{
    Room& room = visitor.room;
    const uint64_t uid = visitor.user.Uid();
    if (request.uid() != uid)
        return Refusal::BadRequest;
    if (!CanLead(room.Role(uid)))
        return ErrorCode::NoAuth;
    if (room.Host() || room.SeatOf(uid) || room.IsWaiting(uid))
        return Refusal::NotNow;
    // Seat 0 is the host's; guests have seat numbers from 1 on. SetVoice and ChooseLover rely on
    // this when they test seat_no().
    room.Sit(uid, 0);
    *reply.mutable_dating_info() = room.Dating();
    return ErrorCode::Success;
}

uint32_t LeaveHostSeat(Visitor& visitor, const EditHostReq& request, EditHostRsp& reply)
{
    Room& room = visitor.room;
    // Giving up one's own seat needs no right. The right is checked only for somebody who takes
    // another host off.
    if (request.uid() != visitor.user.Uid())
        if (const uint32_t refusal = CheckRight(visitor, Right::TakeOffHostSeat, request.uid()))
            return refusal;
    // Without this check the request could make a guest stand up, since StandUp below takes any
    // uid.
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

// The host moves somebody from the waiting list to the first seat offered for that person's
// gender. The seat is chosen here, not by the client.
uint32_t BringUp(Visitor& visitor, const EditVipReq& request, EditVipRsp& reply)
{
    Room& room = visitor.room;
    if (!room.Host())
        return ErrorCode::NoHost;
    if (CheckIsHost(visitor) || !HasRight(visitor, Right::BringUp))
        return ErrorCode::NoAuth;
    // Has to come before FindUser, whose result is used unchecked: being on the list is what shows
    // that the uid belongs to a user.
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
    // The right alone is not enough: the uid must be on a guest's seat, so this command cannot
    // remove the host.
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

// The host opens and closes the voices of everybody seated, his own included, with at most
// mostOpenVoices guests open at once.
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
    // The limit stops only a closed guest's voice from being opened. With four open, the host can
    // still close one, repeat the command for an open one, or open his own on seat 0, which is not
    // counted.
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
    // Stages can only go forward one at a time. A repeated request fails here, because after the
    // first one the next stage is another.
    if (request.dating_stage() != NextStage(room.Stage()))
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
    // Each gender has its own list, so a full one does not keep the other gender out. A user
    // already on a full list gets past the check and reaches Wait again.
    const int length = room.Waiting(visitor.user.profile.gender()).size();
    if (length >= longestWaitingList && !room.IsWaiting(request.uid()))
        return ErrorCode::WaitingListFull;
    if (!room.Wait(request.uid(), request.mic_flag()))
        return Refusal::NotNow;
    *reply.mutable_waiting_info() = room.Waiting();
    return ErrorCode::Success;
}

uint32_t LeaveWaiting(Visitor& visitor, const EditWaitingReq& request, EditWaitingRsp& reply)
{
    // Users take themselves off freely; for somebody else it needs the same right as taking a
    // guest off a seat.
    if (request.uid() != visitor.user.Uid())
        if (const uint32_t refusal = CheckRight(visitor, Right::TakeOffDate, request.uid()))
            return refusal;
    // The result is success even if the user was not waiting, as the state asked for is reached
    // either way.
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
    // Both must sit on guests' seats, in different rows, while the stage is STAGE_SELECT. The
    // pointers are tested first, since SeatOf gives null for somebody without a seat.
    const bool canChoose = own && lover && own->seat_no() && lover->seat_no() &&
                           own->seat_type() != lover->seat_type() && room.Stage() == STAGE_SELECT;
    if (!canChoose)
        return Refusal::NotNow;
    room.SetLover(request.uid(), request.love_uid());
    *reply.mutable_dating_info() = room.Dating();
    return ErrorCode::Success;
}
} // namespace

DateFeature::DateFeature(RoomServer& server) : Feature(server)
{
    Answer(Command::GetEssentialDatingInfo, GetDatingInfo);
    Answer(Command::GetWaitingList, GetWaitingLists);
    Answer(Command::JoinHost, TakeHostSeat);
    Answer(Command::QuitHost, LeaveHostSeat);
    Answer(Command::AddVip, BringUp);
    Answer(Command::RemoveVip, TakeGuestOff);
    Answer(Command::QuitVip, LeaveGuestSeat);
    Answer(Command::SetMicStatus, SetVoice);
    Answer(Command::SetDatingStage, SetStage);
    Answer(Command::JoinWaiting, JoinWaiting);
    Answer(Command::QuitWaiting, LeaveWaiting);
    Answer(Command::Love, ChooseLover);
}

// The total belongs to one stay on a seat, so whoever sits down again starts from nothing. What
// givers gave to the row stays in the round's count.
void DateFeature::OnStandUp(Room& room, User& user) { m_dates[room.Id()].received.erase(user.Uid()); }

void DateFeature::OnStage(Room& room)
{
    Date& date = m_dates[room.Id()];
    date.secondsInStage = 0;
    // A new round begins with the introductions, and with it the contest of the givers. The totals
    // in received go on, as they last until the guest stands up.
    if (room.Stage() == STAGE_INTRO)
        date.given.clear();
}

// Counts a gift twice: for the guest who gets it, which sets the level, and for the row the guest
// sits in, which sets the givers shown. Gifts to anybody else, such as the host, change nothing
// here.
void DateFeature::OnGift(Room& room, const Present& gift)
{
    const uint64_t guest = gift.receiver.Uid();
    // Also makes sure that SeatOf below finds a seat.
    if (!room.IsGuest(guest))
        return;
    Date& date = m_dates[room.Id()];
    // Adds first and takes the level from the new total: two gifts worth 60 give 60 and then 120,
    // so levels 101 and 102.
    room.SetLevel(guest, LevelFor(date.received[guest] += gift.worth));
    const SEAT_TYPE row = room.SeatOf(guest)->seat_type();
    date.given[row][gift.giver.Uid()] += gift.worth;
    room.SetGivers(row, BestGivers(m_server, date.given[row]));
}
} // namespace Server
