#pragma once

#include "Platform/Com/Unknown.h"

// Who wears the hat of each side, among the rankings; a service.
struct IZRCharmWealthRankingMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{95C41006-39B8-41A0-B588-A5013E3595ED}"_guid;

    // The level of a guest in the row of that gender; level 0 and gender 0 for one who has left.
    virtual void SetHatUser(uint64_t uid, uint32_t level, uint32_t gender) = 0;
};
