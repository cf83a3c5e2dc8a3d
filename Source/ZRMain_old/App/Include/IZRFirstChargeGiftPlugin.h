#pragma once

#include "ZRMain_old/App/Include/IZRFirstChargeMgr.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// Shows the first-charge offer in the room.
struct IZRFirstChargeGiftPlugin : IZRPlugin
{
    using Base = IZRPlugin;
    static constexpr GUID iid = "{860833C7-6FBC-4B2C-B7B7-ABED573B421D}"_guid;

    // Shows the offer's entry in the own panel if the user has the right to the offer, and else hides it. The
    // first time ever, the offer also opens by itself.
    virtual void UpdateEntry() = 0;
    // While the newbie guide is on the screen, the offer waits. Without the right there is none.
    virtual void ShowFirstChargeGift() = 0;
    // Call this when the guide has gone. False when no offer was waiting.
    virtual bool ResumeAfterNewbieGuide() = 0;
    virtual ComPtr<IZRFirstChargeMgr> GetFirstChargeMgr() = 0;
};
