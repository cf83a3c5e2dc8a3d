#include "VUdod_old/Kernel/RoomMgr/VisitorList/ZRRoleVisitorMgr.h"

#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Env.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Kernel/RoomMgr/VisitorList/ZRVisitorMgr.h"
#include "VUdod_old/Kernel/RoomMgr/ZRDatingList.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "VUdod_old/Protocol/user_auth.pb.h"

using namespace mavu::love;

namespace
{
constexpr uint32_t seatFlags = ZRRoleFlag::HostSeat | ZRRoleFlag::VipSeat;

// What a super administrator may do when the server does not say.
constexpr uint32_t allPermissions[] = {1, 2, 3, 4, 5, 6, 7};

// The permission that each action needs, by ZRUserAction.
constexpr uint32_t permissions[] = {1, 2, 100, 101, 3, 6, 6, 5, 7};

uint32_t ActionPermission(ZRUserAction action)
{
    if (size_t(action) < std::size(permissions))
        return permissions[size_t(action)];
    KZAssert(u"0");
    return 0;
}

bool IsTruthGame(ZRUserAction action)
{
    return action == ZRUserAction::StartTruthGame || action == ZRUserAction::SwitchVoice ||
           action == ZRUserAction::EndTruthGame;
}
} // namespace

ZRRoleVisitorMgr::ZRRoleVisitorMgr(ZRVisitorMgr& visitors)
    : m_visitors(visitors),
      m_fetcher(
          [this](const ZRReply& reply, const GetRoomMemberInfoRsp& records)
          {
              if (!reply.Succeeded())
              {
                  m_patience.WaitUntilCalm();
                  m_hasMissed = true;
              }
              m_visitors.UpdateVisitors(reply, records);
          })
{
}

ZRRoomRole ZRRoleVisitorMgr::RoleFromFlags(uint32_t flags)
{
    if (flags & ZRRoleFlag::SuperAdmin)
        return ZRRoomRole::SuperAdmin;
    if (flags & ZRRoleFlag::Owner)
        return ZRRoomRole::Owner;
    if (flags & ZRRoleFlag::Manager)
        return ZRRoomRole::Manager;
    if (flags & (ZRRoleFlag::Host | ZRRoleFlag::HostSeat))
        return ZRRoomRole::Host;
    if (flags & ZRRoleFlag::Controller)
        return ZRRoomRole::Controller;
    return ZRRoomRole::Member;
}

uint32_t ZRRoleVisitorMgr::Rank(ZRRoomRole role)
{
    switch (role)
    {
    case ZRRoomRole::Controller: return 1;
    case ZRRoomRole::Host: return 2;
    case ZRRoomRole::Manager: return 3;
    case ZRRoomRole::Owner: return 4;
    case ZRRoomRole::SuperAdmin: return 5;
    default: return 0;
    }
}

void ZRRoleVisitorMgr::SetRoom(IZRRoom* room)
{
    ZRRoomPart::SetRoom(room);
    m_fetcher.SetRoom(room);
    room ? RequestPermissions() : m_question.Forget();
}

void ZRRoleVisitorMgr::RequestPermissions()
{
    GetRoomAuthInfoReq request;
    request.set_room_id(GetRoomId());
    const auto take = [this](const GetRoomAuthInfoRsp& news)
    {
        for (const AuthInfo& auth : news.auth_info_list())
            m_permissions[ZRRoomRole(auth.role())] = {auth.right_list().begin(), auth.right_list().end()};
        if (auto& superAdmin = m_permissions[ZRRoomRole::SuperAdmin]; superAdmin.empty())
            superAdmin = {std::begin(allPermissions), std::end(allPermissions)};
    };
    m_question.Ask(Command::GetRoomAuthInfo, request, take);
}

std::optional<ZRRoomRole> ZRRoleVisitorMgr::GetUserRole(uint64_t uid)
{
    if (ZRUtil::Core::IsSelf(uid))
        return m_room ? std::optional(m_room->GetSelfRole()) : std::nullopt;
    ZRVisitor* visitor = m_visitors.Find(uid);
    return visitor ? std::optional(RoleFromFlags(visitor->GetRoleFlags())) : std::nullopt;
}

bool ZRRoleVisitorMgr::CheckPermission(ZRUserAction action, uint64_t operatorUid, uint64_t targetUid)
{
    if (action == ZRUserAction::ViewProfile)
        return true;
    if (action == ZRUserAction::PrivateChat)
        return operatorUid != targetUid;
    const auto role = GetUserRole(operatorUid);
    if (ZRUtil::Env::GetRightMenuMode() == 0 || m_permissions.empty() || !role)
        return true;

    const bool isOnHostSeat = ZRUtil::Kernel::IsUserHost(operatorUid, m_room);
    if (isOnHostSeat && IsTruthGame(action))
    {
        Util::Log::Write(Util::Log::Information, u"TruthActGame", u"具有新增权限,权限类型%ld", action);
        return true;
    }
    // Hosts have the permissions of their role only while they sit on the host seat.
    const bool isIdleHost = role == ZRRoomRole::Host && !isOnHostSeat;
    const auto granted = m_permissions.find(isIdleHost ? ZRRoomRole::Member : *role);
    if (granted == m_permissions.end() || !granted->second.contains(ActionPermission(action)))
        return false;
    if (action == ZRUserAction::ManageWaiting || action == ZRUserAction::ManageVip)
        return true;
    const auto targetRole = GetUserRole(targetUid);
    return !targetRole || Rank(*role) > Rank(*targetRole);
}

void ZRRoleVisitorMgr::SetRoleList(std::span<const uint64_t> uids)
{
    m_roleList = {uids.begin(), uids.end()};
    for (const SeatUser& user : m_seatUsers)
        m_roleList.insert(user.uid);
    FetchAll();
}

void ZRRoleVisitorMgr::FetchAll()
{
    m_hasMissed = false;
    m_fetcher.Reset();
    m_fetcher.Fetch(std::vector(m_roleList.begin(), m_roleList.end()), {});
}

void ZRRoleVisitorMgr::OnHeartBeat()
{
    if (m_hasMissed && !m_patience.Left())
        FetchAll();
}

void ZRRoleVisitorMgr::UpdateSeatUsers(ZRDatingList& seats)
{
    if (m_seatUserChanges == seats.GetUserChanges())
        return;
    m_seatUserChanges = seats.GetUserChanges();
    std::vector<SeatUser> users;
    for (const auto& seat : seats.GetAllSeats())
        if (const auto user = seat->GetUser())
            users.push_back({user->GetUid(), seat->GetSeatType() == ZRSeatType::Host ? ZRRoleFlag::HostSeat
                                                                                     : ZRRoleFlag::VipSeat});
    const auto isIn = [](const auto& list, const SeatUser& user)
    { return std::ranges::find(list, user) != list.end(); };

    for (const SeatUser& user : m_seatUsers)
        if (!isIn(users, user) && SetSeatFlag(user.uid, 0) == 0)
            m_roleList.erase(user.uid);
    std::vector<uint64_t> newcomers;
    for (const SeatUser& user : users)
        if (!isIn(m_seatUsers, user))
        {
            SetSeatFlag(user.uid, user.flag);
            m_roleList.insert(user.uid);
            newcomers.push_back(user.uid);
        }
    m_seatUsers = std::move(users);
    m_fetcher.Fetch(newcomers, {});
}

// Returns the user's role flags after the change, and nothing if the user's record has not come yet.
std::optional<uint32_t> ZRRoleVisitorMgr::SetSeatFlag(uint64_t uid, uint32_t flag)
{
    ZRVisitor* visitor = m_visitors.Find(uid);
    if (!visitor)
        return std::nullopt;
    visitor->SetRoleFlags((visitor->GetRoleFlags() & ~seatFlags) | flag);
    return visitor->GetRoleFlags();
}

void ZRRoleVisitorMgr::OnMemberInfoListPush(const MemberInfoListPush& push)
{
    const auto update = [this](const auto& records)
    {
        for (const MemberInfo& record : records)
            if (record.role_flags())
                m_roleList.insert(record.uid());
            else
                m_roleList.erase(record.uid());
    };
    update(push.add_member_list());
    for (const MemberInfo& record : push.del_member_list())
        m_roleList.erase(record.uid());
    update(push.change_member_list());
}

void ZRRoleVisitorMgr::Clear()
{
    m_roleList.clear();
    m_seatUsers.clear();
    m_seatUserChanges = 0;
    m_hasMissed = false;
    m_patience.Reset();
    m_fetcher.Reset();
}
