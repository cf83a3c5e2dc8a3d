#pragma once

#include "Platform/Com/Event.h"

struct IZRFirstChargeMgr;

struct IZRFirstChargeMgrEvt final : EventSet<IZRFirstChargeMgrEvt>
{
    static constexpr GUID iid = "{5CE1DEC6-6DF8-465D-A156-3378E5B3CC3B}"_guid;

    // False also after a refusal, and after any time-out.
    Event<IZRFirstChargeMgr*, bool> OnRightGet{"OnRightGet (src, hasRight)"};
    // The answer to a decision: to buy (true), or to give the offer up.
    Event<IZRFirstChargeMgr*, bool, uint32_t> OnChargeRight{"OnChargeRight (src, buy, errorNo)"};
};

// The offer to those who recharge for the first time: a service, and an event source of IZRFirstChargeMgrEvt.
struct IZRFirstChargeMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{2943E789-4904-4CEE-B271-F41B40292822}"_guid;

    virtual void RequestGiftRight() = 0;
    // Whether the user may still take the offer, as the server last said.
    virtual bool GetGiftRight() = 0;
    // Either ends the offer. False when nothing could be sent.
    virtual bool GiveUpFirstCharge() = 0;
    virtual bool BuyFirstChargeGift() = 0;
};
