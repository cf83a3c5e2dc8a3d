#pragma once

#include "Platform/Com/Unknown.h"

// The truth game, a service.
struct IZRTruthActGameMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{5C9A5EE0-3E0B-4188-B1F7-439C556310A7}"_guid;

    // The room tells the time on the server, in milliseconds since 1970, and whether the big screen shows the
    // date (0) or the game (1).
    virtual void CalcServerAndLocalTimeOffset(uint64_t serverTime) = 0;
    virtual void ChangeScreenMode(int32_t mode) = 0;
};
