#pragma once

#include "Platform/Core/Geometry.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

#include <optional>

// The entrance to the lottery.
struct IZRLotteryPlugin : IZRPlugin
{
    using Base = IZRPlugin;
    static constexpr GUID iid = "{CF6A681C-A8D9-44A0-9C06-4E555DB102E9}"_guid;

    // Puts the entrance where the plugin center says, and shows it. E_FAIL while there is none.
    virtual HRESULT PlaceEntrance() = 0;
    // The entrance's top left corner on the screen, in units, while it is shown.
    virtual std::optional<POINT> GetLotteryEntryPos() = 0;
};
