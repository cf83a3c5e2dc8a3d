#pragma once

#include <cstdint>
#include <optional>
#include <string>

// A small picture beside the name of somebody in the room, and the tip that explains it.
struct ZRMemberMark
{
    std::u16string picture;
    std::u16string tip;

    // Of several roles, the highest shows. Nothing for somebody without one.
    static std::optional<ZRMemberMark> OfRole(uint32_t roleFlags);
    // The mark for a place in the week's wealth ranking.
    static ZRMemberMark OfWealthRank(uint32_t rank);
};
