#pragma once

#include "ZRMain_old/App/Include/IZRPlugin.h"

struct IZRDatingProcess;

// The seats of the room window. The other features find the room's date here.
struct IZRVipSeatsPlugin : IZRPlugin
{
    using Base = IZRPlugin;
    static constexpr GUID iid = "{9A089D84-2A01-4CD9-B4CB-04F5501D81D3}"_guid;

    // Null before Init, and in a room without seats.
    virtual ComPtr<IZRDatingProcess> GetDatingProcess() = 0;
};
