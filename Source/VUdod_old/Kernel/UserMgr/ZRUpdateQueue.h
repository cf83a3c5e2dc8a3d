#pragma once

#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"

#include <map>
#include <unordered_map>

// The users whose profiles are to be fetched, in the order in which they were first asked for.
class ZRUpdateQueue
{
public:
    // Users who are asked for together.
    struct Batch
    {
        std::vector<uint64_t> uids;
        ZRUserLevel level = ZRUserLevel::Brief;
    };

    // A user who waits already keeps the place, and gets the higher level.
    void Add(uint64_t uid, ZRUserLevel level);
    bool IsEmpty() const { return m_places.empty(); }
    size_t Count() const { return m_places.size(); }

    // The first user, and the next ones of the same level: full profiles go alone, brief ones by five.
    Batch TakeBatch();

private:
    using Line = std::map<uint64_t, uint64_t>; // place → uid
    struct Place
    {
        uint64_t number;
        ZRUserLevel level;
    };

    Line& LineOf(ZRUserLevel level) { return level == ZRUserLevel::Full ? m_full : m_brief; }

    std::unordered_map<uint64_t, Place> m_places;
    Line m_brief;
    Line m_full;
    uint64_t m_lastNumber = 0;
};
