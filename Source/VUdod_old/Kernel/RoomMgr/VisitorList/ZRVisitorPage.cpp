#include "VUdod_old/Kernel/RoomMgr/VisitorList/ZRVisitorPage.h"

#include <algorithm>
#include <unordered_set>

void ZRVisitorPage::Fill(std::span<const uint64_t> listed, size_t listedRoleCount)
{
    if (listedRoleCount > listed.size())
        listedRoleCount = 0;
    std::unordered_set<uint64_t> seen{0};
    for (size_t place = 0; place < listed.size(); ++place)
        if (seen.insert(listed[place]).second)
        {
            uids.push_back(listed[place]);
            roleCount += place < listedRoleCount;
        }
}

void ZRVisitorPage::Add(uint64_t uid, bool hasRole)
{
    const auto part = hasRole ? RoleHolders() : Others();
    if (std::ranges::find(part, uid) != part.end())
        return;
    Remove(uid);
    if (hasRole)
    {
        uids.insert(uids.begin(), uid);
        ++roleCount;
    }
    else if (uids.size() < pageSize)
        uids.push_back(uid);
}

bool ZRVisitorPage::Remove(uint64_t uid)
{
    const auto found = std::ranges::find(uids, uid);
    if (found == uids.end())
        return false;
    if (size_t(found - uids.begin()) < roleCount)
        --roleCount;
    uids.erase(found);
    return true;
}

bool ZRVisitorPage::Contains(uint64_t uid) const { return std::ranges::find(uids, uid) != uids.end(); }

void ZRVisitorPage::Change(uint64_t uid, bool hasRole)
{
    if (Remove(uid))
        Add(uid, hasRole);
}
