#pragma once

#include "Platform/Com/Event.h"
#include "ZRMain_old/App/Include/IZRPayWindowMgr.h"

struct IZRFirstChargeMgr;

struct IZRFirstChargeMgrEvt final : EventSet<IZRFirstChargeMgrEvt>
{
    static constexpr GUID iid = "{5CE1DEC6-6DF8-465D-A156-3378E5B3CC3B}"_guid;

    // Whether the user may take the offer now. False also after a refusal, and after any time-out.
    Event<IZRFirstChargeMgr*, bool> OnRightGet{"OnRightGet (src, hasRight)"};
    // The answer to a decision: to buy (true), or to give the offer up. None comes after a time-out.
    Event<IZRFirstChargeMgr*, bool, uint32_t> OnChargeRight{"OnChargeRight (src, buy, errorNo)"};
};

// In beans.
inline constexpr uint32_t FirstChargePackPrice = 30;

// The pack that is offered to those who recharge for the first time: a service, and an event source of
// IZRFirstChargeMgrEvt. It alone knows where the purchase stands. The offer, the recharge page and the pay
// window tell what the user does in them, and conclude nothing themselves.
struct IZRFirstChargeMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{2943E789-4904-4CEE-B271-F41B40292822}"_guid;

    virtual void RequestGiftRight() = 0;
    // Whether the user may still take the offer: so the server last said, and nothing has been decided since.
    virtual bool GetGiftRight() = 0;

    // --- The user decides, in the offer. While one decision is under way, there is no other.

    virtual void GiveUpFirstCharge() = 0;
    // With too few beans, the recharge page opens for the pack.
    virtual void BuyFirstChargeGift() = 0;

    // --- The recharge page

    // One is shown, in the place of any other. True when the banner of the pack belongs on it.
    virtual bool OnPayPageShown(ZRPayPage page) = 0;
    // The user has closed the window.
    virtual void OnPayWindowClosed() = 0;
    // The page has gone, and nothing follows from it: its banner led to the offer, or the room was left.
    virtual void ForgetPayPage() = 0;
    // The user has been paid by something else than a recharge, or may have been.
    virtual void OnReward() = 0;
};
