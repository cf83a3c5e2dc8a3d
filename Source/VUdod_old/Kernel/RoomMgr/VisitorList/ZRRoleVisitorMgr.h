#pragma once

#include "VUdod/Base/Util/Question.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"
#include "VUdod_old/Kernel/RoomMgr/VisitorList/ZRVisitorInfoFetcher.h"

#include <map>
#include <set>
#include <unordered_set>

class ZRVisitorMgr;
class ZRDatingList;

// Checks who may do what in a room. It also fetches the records of role holders and people on seats, on
// whatever page they are.
class ZRRoleVisitorMgr : public ZRRoomPart
{
public:
    explicit ZRRoleVisitorMgr(ZRVisitorMgr& visitors);

    static ZRRoomRole RoleFromFlags(uint32_t flags);
    // 0 for the lowest role.
    static uint32_t Rank(ZRRoomRole role);

    // Asks for the permissions of the roles; until they come, nearly everything is allowed.
    void SetRoom(IZRRoom* room);
    bool CheckPermission(ZRUserAction action, uint64_t operatorUid, uint64_t targetUid);

    void SetRoleList(std::span<const uint64_t> uids);
    void UpdateSeatUsers(ZRDatingList& seats);
    void OnMemberInfoListPush(const mavu::love::MemberInfoListPush& push);
    void OnHeartBeat();
    bool Contains(uint64_t uid) const { return m_roleList.contains(uid); }
    size_t Count() const { return m_roleList.size(); }
    void Clear();

private:
    struct SeatUser
    {
        uint64_t uid;
        uint32_t flag; // of ZRRoleFlag

        bool operator==(const SeatUser&) const = default;
    };

    void RequestPermissions();
    void FetchAll();
    std::optional<ZRRoomRole> GetUserRole(uint64_t uid);
    std::optional<uint32_t> SetSeatFlag(uint64_t uid, uint32_t flag);

    ZRVisitorMgr& m_visitors;
    std::map<ZRRoomRole, std::set<uint32_t>> m_permissions;
    std::unordered_set<uint64_t> m_roleList;
    std::vector<SeatUser> m_seatUsers;
    uint32_t m_seatUserChanges = 0; // ZRDatingList::GetUserChanges at the last update
    bool m_hasMissed = false;       // some records did not come; a heartbeat asks again
    ZRPatience m_patience;
    ZRVisitorInfoFetcher m_fetcher;
    ZRQuestion m_question;
};
