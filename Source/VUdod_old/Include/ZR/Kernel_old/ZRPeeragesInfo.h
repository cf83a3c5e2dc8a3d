#pragma once

#include <cstdint>
#include <string>

namespace mavu::love
{
class User_Privilege_Data;
}

// A peerage: the rank title that a user earns by spending. All zero for a user without one.
struct ZRPeeragesInfo
{
    // Takes over the peerage in a user's privileges. False, and nothing changes, when there is none.
    bool LoadFrom(const mavu::love::User_Privilege_Data& privileges);
    // The badge, lit or dim; empty when there is nothing to show.
    std::u16string GetIconPath() const;
    // What must be spent in 30 days to hold the level.
    uint32_t GetNeedCount() const;
    bool operator==(const ZRPeeragesInfo&) const = default;

    uint32_t effective = 0;
    uint32_t level = 0;         // 1 to 7
    uint32_t timeEffective = 0; // 0: its time is over
    uint32_t failTime = 0;      // seconds since 1970, 0 for none
    uint32_t contribution = 0;
    uint32_t monthCon = 0; // spent in the last 30 days
    std::u16string name;
};
