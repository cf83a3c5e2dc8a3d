#pragma once

#include "Platform/Com/Event.h"

struct IZRChargeActivityMgr;

struct ZRChargeActivityInfo
{
    enum State : uint32_t
    {
        None = 0,
        Preparing = 1,
        Running = 2,
        Stopped = 3
    };

    // Only the server knows what the two values mean.
    uint32_t firstValue = 0;
    State state = Stopped;
    uint32_t thirdValue = 0;

    bool operator==(const ZRChargeActivityInfo&) const = default;
};

struct IZRChargeActivityMgrEvt final : EventSet<IZRChargeActivityMgrEvt>
{
    static constexpr GUID iid = "{16DC37B7-9251-4779-8AB0-D762F96DB06B}"_guid;

    // Once for each request; with an error code the activity counts as stopped.
    Event<IZRChargeActivityMgr*, ZRChargeActivityInfo, uint32_t> OnChargeActivityInfoCallback{
        "OnChargeActivityInfoCallback (src, activityInfo, nErrorCode)"};
};

// Whether a recharge activity is running: a service, and an event source of IZRChargeActivityMgrEvt.
struct IZRChargeActivityMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{6CBCFC9B-09DB-480A-AC31-0E2B456B2D06}"_guid;

    virtual void RequestChargeActivityInfo() = 0;
    // What the last successful answer said.
    virtual ZRChargeActivityInfo GetChargeActivityInfo() = 0;
};
