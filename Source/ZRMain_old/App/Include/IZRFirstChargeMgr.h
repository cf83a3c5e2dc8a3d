#pragma once

#include "Platform/Com/Event.h"
#include "ZRMain_old/App/Include/IZRPayWindowMgr.h"

struct IZRFirstChargeMgr;

struct IZRFirstChargeMgrEvt final : EventSet<IZRFirstChargeMgrEvt>
{
    static constexpr GUID iid = "{5CE1DEC6-6DF8-465D-A156-3378E5B3CC3B}"_guid;

    // Whether the user may take the offer now. False also if the server does not tell, or times out.
    Event<IZRFirstChargeMgr*, bool> OnRightGet{"OnRightGet (src, hasRight)"};
    // The server's answer to a decision: to buy (true), or to give up (false). None after a time-out.
    Event<IZRFirstChargeMgr*, bool, uint32_t> OnChargeRight{"OnChargeRight (src, buy, errorNo)"};
};

// In beans.
inline constexpr uint32_t FirstChargePackPrice = 30;

// The gift pack for users who recharge for the first time: a service, and an event source of
// IZRFirstChargeMgrEvt. Only this service knows the state of the purchase. The offer, the recharge page and
// the pay window report what the user does in them, and decide nothing themselves.
struct IZRFirstChargeMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{2943E789-4904-4CEE-B271-F41B40292822}"_guid;

    virtual void RequestGiftRight() = 0;
    // True if the server said last that the user may take the offer, and nothing was decided since.
    virtual bool GetGiftRight() = 0;

    // Call this when the user sees the offer. What the user did on an earlier recharge page then no longer
    // counts as an answer to it.
    virtual void OnOfferShown() = 0;

    // --- The user decides, in the offer. Until the server has answered, further decisions are ignored.

    virtual void GiveUpFirstCharge() = 0;
    // With too few beans, the recharge page opens for the pack.
    virtual void BuyFirstChargeGift() = 0;

    // --- The recharge page

    // The pay window shows this page from now on. True if the page should have the pack's banner.
    virtual bool OnPayPageShown(ZRPayPage page) = 0;
    // The user has closed the pay window. Not for a window that goes with its room.
    virtual void OnPayWindowClosed() = 0;
    // Call this when closing the current page is no decision: its banner led to the offer, or the user left
    // the room.
    virtual void ForgetPayPage() = 0;
    // Call this when the balance has grown, or may have, by something else than a recharge.
    virtual void OnReward() = 0;
};
