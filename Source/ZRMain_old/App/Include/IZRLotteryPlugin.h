#pragma once

#include "ZRMain_old/App/Include/IZRPlugin.h"

struct IZRLotteryPlugin : IZRPlugin
{
    using Base = IZRPlugin;
    static constexpr GUID iid = "{CF6A681C-A8D9-44A0-9C06-4E555DB102E9}"_guid;

    // Puts the entrance where the plugin center says, and shows it.
    virtual HRESULT PlaceEntrance() = 0;
};
