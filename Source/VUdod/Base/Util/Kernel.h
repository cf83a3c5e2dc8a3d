#pragma once

#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"

struct IZRSeat;
struct IZRUser;

// What somebody is in a room. The numbers go into usage reports.
enum class ZRUserRole : int32_t
{
    Visitor = 1,
    Vip = 2, // sits on a guest's seat
    Waiting = 3,
    Host = 4,
    RoleHolder = 5
};

// Short ways to users, rooms and seats, and to what somebody is in a room. Whatever is missing on the way
// gives null, false, "" or a visitor.
namespace ZRUtil::Kernel
{
ComPtr<IZRUser> GetUser(uint64_t uid);
ComPtr<IZRUser> GetSelfUser();
std::u16string GetNickByUid(uint64_t uid);
bool IsSelfUser(IZRUser* user);

ComPtr<IZRRoom> GetRoomById(uint64_t roomId);
ComPtr<IZRRoom> FindRoomById(uint64_t roomId);
ComPtr<IZRRoom> GetRoomByShowNo(uint64_t showNo);

// GetHostUser looks at the host's seat; the functions that find a seat look only at the guests' seats.
ComPtr<IZRUser> GetHostUser(IZRDatingList* seats);
ComPtr<IZRUser> GetHostUser(IZRRoom* room);
ComPtr<IZRSeat> FindSeatByUid(IZRDatingList* seats, uint64_t uid);
ComPtr<IZRSeat> FindSeatByUid(IZRRoom* room, uint64_t uid);
// Finds the seat that holds this very object, and not another object for the same uid.
ComPtr<IZRSeat> FindSeatOfUser(IZRDatingList* seats, IZRUser* user);
ComPtr<IZRSeat> GetSelfSeat(IZRRoom* room);

bool IsUserOnSeat(uint64_t uid, IZRRoom* room);
bool IsUserInWaitingList(uint64_t uid, IZRRoom* room);
bool IsUserHost(uint64_t uid, IZRRoom* room);
bool IsSelfHost(IZRRoom* room);
bool IsUserInAuthList(uint64_t uid, ZRRoomRole role, IZRRoom* room);

// The signed-in user counts as a role holder also as a host or owner of the room, others only as a super
// administrator.
ZRUserRole GetSelfRoomRole(IZRRoom* room);
ZRUserRole GetUserRoomRole(uint64_t uid, IZRRoom* room);

// 1 man, 2 woman.
constexpr bool IsValidGender(uint32_t gender) { return gender == 1 || gender == 2; }

// Whether the signed-in user may do this to the target, by the roles of both and the places where they are
// now.
bool HasPermissionForAction(ZRUserAction action, uint64_t targetUid, IZRRoom* room);
} // namespace ZRUtil::Kernel
