#pragma once

#include "ZRMain_old/App/Include/IZRFirstChargeMgr.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// Shows the first-charge offer in the room.
struct IZRFirstChargeGiftPlugin : IZRPlugin
{
    using Base = IZRPlugin;
    static constexpr GUID iid = "{860833C7-6FBC-4B2C-B7B7-ABED573B421D}"_guid;

    // The entry in the own panel follows the right; the first time ever, the offer opens by itself.
    virtual void UpdateEntry() = 0;
    // While the newbie guide is on the screen, the offer waits. Without the right there is none.
    virtual void ShowFirstChargeGift() = 0;
    // The guide has gone. False when no offer was waiting.
    virtual bool ResumeAfterNewbieGuide() = 0;
    virtual ComPtr<IZRFirstChargeMgr> GetFirstChargeMgr() = 0;
};
