#pragma once

#include "ZRMain_old/App/Include/IZRPlugin.h"

// The offer to those who recharge for the first time, a service.
struct IZRFirstChargeMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{2943E789-4904-4CEE-B271-F41B40292822}"_guid;

    // Whether the user may still take the offer, as the server last said.
    virtual bool GetGiftRight() = 0;
};

// Shows that offer in the room.
struct IZRFirstChargeGiftPlugin : IZRPlugin
{
    using Base = IZRPlugin;
    static constexpr GUID iid = "{860833C7-6FBC-4B2C-B7B7-ABED573B421D}"_guid;

    virtual ComPtr<IZRFirstChargeMgr> GetFirstChargeMgr() = 0;
};
