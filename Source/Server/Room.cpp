#include "Server/Room.h"

#include "Platform/Core/Clock.h"
#include "VUdod_old/Protocol/Commands.h"

#include <algorithm>

using namespace mavu::love;

namespace
{
constexpr uint32_t wealthRankFlag = 0x10;
constexpr uint32_t hostSeatFlag = 0x20;
constexpr uint32_t guestSeatFlag = 0x40;

constexpr uint32_t RoleFlag(USER_TYPE role)
{
    switch (role)
    {
    case USER_TYPE_SUPER_ADMIN: return 0x2;
    case USER_TYPE_OWNER: return 0x4;
    case USER_TYPE_ADMIN: return 0x8;
    case USER_TYPE_ROOM_MANAGER: return 0x400;
    case USER_TYPE_ROOM_CONTROLLER: return 0x800;
    default: return 0;
    }
}

auto* WaitingUsers(WaitingInfo& waiting, GENDER gender)
{
    return gender == GENDER_MALE ? waiting.mutable_male_users() : waiting.mutable_female_users();
}

bool IsStillIn(const std::unordered_map<uint64_t, uint64_t>& deadlines, uint64_t uid)
{
    const auto found = deadlines.find(uid);
    return found != deadlines.end() && Clock::Now64() < found->second;
}
} // namespace

ComPtr<IKZBuffer> Server::ToBuffer(const google::protobuf::MessageLite& message)
{
    return Make<IKZBuffer>(message.SerializePartialAsString());
}

Server::Room::Room(const Plan& plan, Listener& listener) : m_plan(plan), m_listener(listener)
{
    // The numbers only grow, over a restart of the server too: clients ignore what is not newer.
    const uint32_t seq = uint32_t(Clock::UnixMilliseconds() / 1000);
    m_memberSeq = seq;
    m_waiting.set_male_seq(seq);
    m_waiting.set_female_seq(seq);
    m_dating.set_seq(seq);
    m_dating.set_dating_stage(STAGE_UNSTARTED);
    m_dating.set_game_model(MODEL_DEFAULT);
    for (int32_t seatNo = 0; seatNo <= 2 * plan.seatsPerRow; ++seatNo)
    {
        VipUser& seat = *m_dating.add_vip_users();
        const bool isForWomen = (seatNo <= plan.seatsPerRow) == plan.womenFirst;
        seat.set_seat_type(seatNo == 0  ? SEAT_TYPE_HOST
                           : isForWomen ? SEAT_TYPE_FEMALE_VIP
                                        : SEAT_TYPE_MALE_VIP);
        seat.set_seat_no(seatNo);
        Clear(seat);
    }
}

void Server::Room::Enter(User& user)
{
    const MemberList::Place place{RoleFlags(user) == 0, ++m_entries};
    const auto [member, isNew] = m_members.insert({user.Uid(), {&user, place}});
    if (!isNew)
        return;
    if (const auto leaver = m_leavers.extract(user.Uid()))
        member->second.toldFlags = leaver.mapped();
    m_list.Add(place, user.Uid());
    if (user.profile.user_type() != Role(user.Uid()))
    {
        user.profile.set_user_type(Role(user.Uid()));
        user.Touch();
    }
    TouchMember(user.Uid());
}

void Server::Room::Leave(User& user)
{
    StandUp(user.Uid());
    StopWaiting(user.Uid());
    const auto member = m_members.extract(user.Uid());
    if (!member)
        return;
    m_list.Remove(member.mapped().place);
    if (const auto flags = member.mapped().toldFlags)
        m_leavers[user.Uid()] = *flags;
    ++m_memberSeq;
    Changed();
}

USER_TYPE Server::Room::Role(uint64_t uid) const
{
    const auto role = m_roles.find(uid);
    return role == m_roles.end() ? USER_TYPE_USER : role->second;
}

void Server::Room::SetRole(User& user, USER_TYPE role)
{
    m_roles[user.Uid()] = role;
    if (!Has(user.Uid()))
        return;
    user.profile.set_user_type(role);
    user.Touch();
    TouchMember(user.Uid());
}

void Server::Room::SetWealthRank(User& user, uint32_t rank)
{
    user.wealthRank = rank;
    TouchMember(user.Uid());
}

uint32_t Server::Room::RoleFlags(const User& user) const
{
    const VipUser* seat = SeatOf(user.Uid());
    return RoleFlag(Role(user.Uid())) | (user.wealthRank ? wealthRankFlag : 0) |
           (!seat                  ? 0
            : seat->seat_no() == 0 ? hostSeatFlag
                                   : guestSeatFlag);
}

MemberInfo Server::Room::Record(const User& user) const
{
    MemberInfo record;
    record.set_uid(user.Uid());
    record.set_name(user.profile.name());
    record.set_gender(user.profile.gender());
    record.set_avatar(user.profile.avatar());
    record.set_role_flags(RoleFlags(user));
    record.set_week_wealth_rank(user.wealthRank);
    if (user.profile.user_privilege().has_user_privilege())
        *record.mutable_user_privilege() = user.profile.user_privilege();
    *record.mutable_user_property_list() = user.properties;
    return record;
}

void Server::Room::TouchMember(uint64_t uid)
{
    const auto found = m_members.find(uid);
    if (found == m_members.end())
        return;
    Member& member = found->second;
    if (const bool isOrdinary = RoleFlags(*member.user) == 0; isOrdinary != member.place.isOrdinary)
    {
        m_list.Remove(member.place);
        member.place.isOrdinary = isOrdinary;
        m_list.Add(member.place, uid);
    }
    m_changedMembers.insert(uid);
    ++m_memberSeq;
    Changed();
}

const VipUser* Server::Room::SeatOf(uint64_t uid) const
{
    const auto& seats = m_dating.vip_users();
    const auto seat = std::ranges::find(seats, uid, &VipUser::uid);
    return uid && seat != seats.end() ? &*seat : nullptr;
}

VipUser* Server::Room::FindSeat(uint64_t uid) { return const_cast<VipUser*>(SeatOf(uid)); }

bool Server::Room::IsGuest(uint64_t uid) const { return SeatOf(uid) && Host() != uid; }

const VipUser* Server::Room::FreeSeat(GENDER gender) const
{
    const SEAT_TYPE row = gender == GENDER_MALE     ? SEAT_TYPE_MALE_VIP
                          : gender == GENDER_FEMALE ? SEAT_TYPE_FEMALE_VIP
                                                    : SEAT_TYPE_NONE;
    for (const VipUser& seat : m_dating.vip_users())
        if (seat.seat_type() == row && !seat.uid())
            return &seat;
    return nullptr;
}

bool Server::Room::Sit(uint64_t uid, int32_t seatNo)
{
    if (!Has(uid) || seatNo < 0 || seatNo >= m_dating.vip_users_size())
        return false;
    VipUser& seat = *m_dating.mutable_vip_users(seatNo);
    if (seat.uid() == uid)
        return true;
    StandUp(seat.uid());
    StandUp(uid);
    StopWaiting(uid);
    seat.set_uid(uid);
    seat.set_video_status(true);
    DatingChanged();
    TouchMember(uid);
    return true;
}

void Server::Room::StandUp(uint64_t uid)
{
    VipUser* seat = FindSeat(uid);
    if (!seat)
        return;
    Clear(*seat);
    for (VipUser& other : *m_dating.mutable_vip_users())
        if (other.love_uid() == uid)
            other.set_love_uid(0);
    if (seat->seat_type() == SEAT_TYPE_HOST)
        SetStage(STAGE_UNSTARTED);
    DatingChanged();
    TouchMember(uid);
    m_listener.OnStandUp(*this, *m_members.at(uid).user);
}

void Server::Room::Clear(VipUser& seat)
{
    seat.set_uid(0);
    seat.set_mic_status(false);
    seat.set_video_status(false);
    seat.set_love_uid(0);
    seat.set_dating_level_new(0);
    seat.set_swf_id(SWF_ID_A);
}

void Server::Room::SetVoice(uint64_t uid, bool on)
{
    if (VipUser* seat = FindSeat(uid); seat && seat->mic_status() != on)
    {
        seat->set_mic_status(on);
        DatingChanged();
    }
}

void Server::Room::SetLover(uint64_t uid, uint64_t lover)
{
    if (VipUser* seat = FindSeat(uid); seat && seat->love_uid() != lover)
    {
        seat->set_love_uid(lover);
        DatingChanged();
    }
}

void Server::Room::SetLevel(uint64_t uid, uint32_t level)
{
    if (VipUser* seat = FindSeat(uid); seat && seat->dating_level_new() != level)
    {
        seat->set_dating_level_new(level);
        DatingChanged();
    }
}

void Server::Room::SetSwfId(uint64_t uid, SWF_ID id)
{
    if (VipUser* seat = FindSeat(uid); seat && seat->swf_id() != id)
    {
        seat->set_swf_id(id);
        DatingChanged();
    }
}

void Server::Room::SetGivers(SEAT_TYPE row, Givers givers)
{
    *(row == SEAT_TYPE_MALE_VIP ? m_dating.mutable_male_contributors()
                                : m_dating.mutable_female_contributors()) = std::move(givers);
    DatingChanged();
}

void Server::Room::SetStage(DATING_STAGE stage)
{
    if (m_dating.dating_stage() == stage)
        return;
    m_dating.set_dating_stage(stage);
    if (stage == STAGE_UNSTARTED || stage == STAGE_INTRO)
        for (VipUser& seat : *m_dating.mutable_vip_users())
            seat.set_love_uid(0);
    DatingChanged();
    m_listener.OnStage(*this);
}

void Server::Room::SetGameModel(DATING_GAME_MODEL model)
{
    if (m_dating.game_model() == model)
        return;
    m_dating.set_game_model(model);
    DatingChanged();
}

bool Server::Room::IsWaiting(uint64_t uid) const
{
    const auto isIn = [=](const auto& users)
    { return std::ranges::find(users, uid, &WaitingUser::uid) != users.end(); };
    return isIn(m_waiting.male_users()) || isIn(m_waiting.female_users());
}

bool Server::Room::Wait(uint64_t uid, uint32_t micFlag)
{
    const auto member = m_members.find(uid);
    if (member == m_members.end() || SeatOf(uid))
        return false;
    const GENDER gender = member->second.user->profile.gender();
    if (gender == GENDER_NONE)
        return false;
    if (IsWaiting(uid))
        return true;
    WaitingUser& entry = *WaitingUsers(m_waiting, gender)->Add();
    entry.set_uid(uid);
    entry.set_mic_flag(micFlag);
    WaitingChanged(gender);
    return true;
}

void Server::Room::StopWaiting(uint64_t uid)
{
    for (const GENDER gender : {GENDER_MALE, GENDER_FEMALE})
    {
        auto& users = *WaitingUsers(m_waiting, gender);
        const auto entry = std::ranges::find(users, uid, &WaitingUser::uid);
        if (entry == users.end())
            continue;
        users.erase(entry);
        WaitingChanged(gender);
    }
}

void Server::Room::Ban(uint64_t uid) { m_bannedUntil[uid] = Clock::Now64() + banTime; }

void Server::Room::Silence(uint64_t uid, uint64_t time) { m_silencedUntil[uid] = Clock::Now64() + time; }

bool Server::Room::IsBanned(uint64_t uid) const { return IsStillIn(m_bannedUntil, uid); }

bool Server::Room::IsSilenced(uint64_t uid) const { return IsStillIn(m_silencedUntil, uid); }

void Server::Room::Changed()
{
    if (std::exchange(m_isAllTold, false))
        m_listener.OnChange(*this);
}

void Server::Room::DatingChanged()
{
    m_dating.set_seq(m_dating.seq() + 1);
    m_isDatingTold = false;
    Changed();
}

void Server::Room::WaitingChanged(GENDER gender)
{
    if (gender == GENDER_MALE)
        m_waiting.set_male_seq(m_waiting.male_seq() + 1);
    else
        m_waiting.set_female_seq(m_waiting.female_seq() + 1);
    m_isWaitingTold = false;
    Changed();
}

std::vector<Server::Room::News> Server::Room::TakeNews()
{
    std::vector<News> news;
    const auto add = [&](uint32_t push, const google::protobuf::MessageLite& message) {
        news.push_back({push, ToBuffer(message)});
    };

    if (!m_isDatingTold || !m_isWaitingTold)
    {
        DatingInfoPush push;
        push.set_room_id(Id());
        if (!std::exchange(m_isDatingTold, true))
            *push.mutable_dating_info() = m_dating;
        if (!std::exchange(m_isWaitingTold, true))
            *push.mutable_waiting_info() = m_waiting;
        add(Push::DatingInfo, push);
    }
    if (!m_changedMembers.empty() || !m_leavers.empty())
        add(Push::MemberInfoList, TakeMemberChanges());
    m_isAllTold = true;
    return news;
}

MemberInfoListPush Server::Room::TakeMemberChanges()
{
    MemberInfoListPush push;
    for (const uint64_t uid : std::exchange(m_changedMembers, {}))
        if (const auto found = m_members.find(uid); found != m_members.end())
        {
            Member& member = found->second;
            MemberInfo& record =
                *(member.toldFlags ? push.add_change_member_list() : push.add_add_member_list());
            record = Record(*member.user);
            member.toldFlags = record.role_flags();
        }
    for (const auto& [uid, flags] : std::exchange(m_leavers, {}))
    {
        MemberInfo& record = *push.add_del_member_list();
        record.set_uid(uid);
        record.set_role_flags(flags);
        record.set_week_wealth_rank(0);
    }
    return push;
}
