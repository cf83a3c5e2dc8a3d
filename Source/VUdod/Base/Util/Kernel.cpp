#include "VUdod/Base/Util/Kernel.h"

#include "Platform/Core/PlatformCore.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRWaitingList.h"

#include <algorithm>

namespace ZRUtil::Kernel
{
ComPtr<IZRUser> GetUser(uint64_t uid)
{
    const auto users = Util::Core::GetService<IZRUserMgr>();
    return users ? users->GetUser(uid, true) : nullptr;
}

ComPtr<IZRUser> GetSelfUser() { return GetUser(Core::GetSelfUid()); }

std::u16string GetNickByUid(uint64_t uid)
{
    const auto user = GetUser(uid);
    return user ? user->GetNick() : std::u16string();
}

bool IsSelfUser(IZRUser* user) { return user && Core::IsSelf(user->GetUid()); }

ComPtr<IZRRoom> GetRoomById(uint64_t roomId)
{
    const auto rooms = Util::Core::GetService<IZRRoomMgr>();
    return rooms ? rooms->GetRoom(roomId) : nullptr;
}

ComPtr<IZRRoom> FindRoomById(uint64_t roomId)
{
    const auto rooms = Util::Core::GetService<IZRRoomMgr>();
    return rooms ? rooms->FindRoom(roomId) : nullptr;
}

ComPtr<IZRRoom> GetRoomByShowNo(uint64_t showNo)
{
    const auto rooms = Util::Core::GetService<IZRRoomMgr>();
    return rooms ? rooms->GetRoomByShowNo(showNo) : nullptr;
}

ComPtr<IZRUser> GetHostUser(IZRDatingList* seats)
{
    const auto hostSeat = seats ? seats->GetHostSeat() : nullptr;
    return hostSeat ? hostSeat->GetUser() : nullptr;
}

ComPtr<IZRUser> GetHostUser(IZRRoom* room)
{
    return GetHostUser(room ? room->GetDatingList().Get() : nullptr);
}

ComPtr<IZRSeat> FindSeatByUid(IZRDatingList* seats, uint64_t uid)
{
    for (uint32_t i = 0, count = seats && uid ? seats->GetVipSeatCount() : 0; i < count; ++i)
    {
        const auto seat = seats->GetVipSeat(i);
        const auto user = seat ? seat->GetUser() : nullptr;
        if (user && user->GetUid() == uid)
            return seat;
    }
    return nullptr;
}

ComPtr<IZRSeat> FindSeatByUid(IZRRoom* room, uint64_t uid)
{
    return FindSeatByUid(room ? room->GetDatingList().Get() : nullptr, uid);
}

ComPtr<IZRSeat> FindSeatOfUser(IZRDatingList* seats, IZRUser* user)
{
    const auto seat = FindSeatByUid(seats, user ? user->GetUid() : 0);
    return seat && seat->GetUser().Get() == user ? seat : nullptr;
}

ComPtr<IZRSeat> GetSelfSeat(IZRRoom* room) { return FindSeatByUid(room, Core::GetSelfUid()); }

bool IsUserOnSeat(uint64_t uid, IZRRoom* room) { return FindSeatByUid(room, uid); }

bool IsUserInWaitingList(uint64_t uid, IZRRoom* room)
{
    const auto waiting = room ? room->GetWaitingList() : nullptr;
    if (!waiting)
        return false;
    const auto users = waiting->GetUsers(ZRWaitingType::Both);
    return std::any_of(users.begin(), users.end(), [=](const auto& user) { return user->GetUid() == uid; });
}

bool IsUserHost(uint64_t uid, IZRRoom* room)
{
    const auto host = GetHostUser(room);
    return host && host->GetUid() == uid;
}

bool IsSelfHost(IZRRoom* room) { return IsUserHost(Core::GetSelfUid(), room); }

bool IsUserInAuthList(uint64_t uid, ZRRoomRole role, IZRRoom* room)
{
    if (!room || uid == 0)
        return false;
    const auto holders = room->GetRoleList(role);
    return std::find(holders.begin(), holders.end(), uid) != holders.end();
}

namespace
{
ZRUserRole RoleInRoom(uint64_t uid, IZRRoom* room, std::initializer_list<ZRRoomRole> listed)
{
    if (IsUserOnSeat(uid, room))
        return ZRUserRole::Vip;
    if (IsUserInWaitingList(uid, room))
        return ZRUserRole::Waiting;
    if (IsUserHost(uid, room))
        return ZRUserRole::Host;
    const bool isListed = std::any_of(listed.begin(), listed.end(),
                                      [=](ZRRoomRole role) { return IsUserInAuthList(uid, role, room); });
    return isListed ? ZRUserRole::RoleHolder : ZRUserRole::Visitor;
}
} // namespace

ZRUserRole GetSelfRoomRole(IZRRoom* room)
{
    return RoleInRoom(Core::GetSelfUid(), room,
                      {ZRRoomRole::Host, ZRRoomRole::Owner, ZRRoomRole::SuperAdmin});
}

ZRUserRole GetUserRoomRole(uint64_t uid, IZRRoom* room)
{
    return RoleInRoom(uid, room, {ZRRoomRole::SuperAdmin});
}

namespace
{
// What must hold before the room itself is asked.
bool IsSensible(ZRUserAction action, uint64_t selfUid, uint64_t targetUid, IZRRoom* room)
{
    const bool isOther = selfUid != targetUid;
    const auto truthGame = [&](std::u16string_view text, bool allowed)
    {
        Util::Log::Write(Util::Log::Failure, u"TruthActGame", text, allowed);
        return allowed;
    };
    switch (action)
    {
    case ZRUserAction::KickOutRoom:
    case ZRUserAction::ForbidSpeak:
    case ZRUserAction::PrivateChat: return isOther;
    case ZRUserAction::ViewProfile: return true;
    case ZRUserAction::RemoveHost: return isOther && IsUserHost(targetUid, room);
    case ZRUserAction::RemoveWaiting: return isOther && IsUserInWaitingList(targetUid, room);
    case ZRUserAction::RemoveVip: return isOther && IsUserOnSeat(targetUid, room);
    case ZRUserAction::ManageWaiting: return isOther && IsUserHost(selfUid, room);
    case ZRUserAction::StartTruthGame:
        return truthGame(u"是否具有开真心话权限%ld", isOther && IsUserHost(selfUid, room));
    case ZRUserAction::SwitchVoice: return truthGame(u"是否具有开语音权限,%ld", IsUserHost(selfUid, room));
    case ZRUserAction::EndTruthGame:
        return truthGame(u"是否具有结束真心话权限%ld", isOther && IsUserHost(selfUid, room));
    case ZRUserAction::ManageVip: break;
    }
    KZAssert(u"0");
    return false;
}
} // namespace

bool HasPermissionForAction(ZRUserAction action, uint64_t targetUid, IZRRoom* room)
{
    const uint64_t selfUid = Core::GetSelfUid();
    if (!IsSensible(action, selfUid, targetUid, room))
        return false;
    const auto visitors = room ? room->GetVisitorMgr() : nullptr;
    return visitors && visitors->CheckPermission(action, selfUid, targetUid);
}
} // namespace ZRUtil::Kernel
