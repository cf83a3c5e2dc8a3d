#pragma once

#include "Platform/Com/Unknown.h"

// What the signed-in user has seen of the guide for newcomers; it outlasts the process.
struct IZRNewbieGuideState : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{754E81CF-FA27-4B19-BB5E-6A9A75D566F9}"_guid;

    virtual uint32_t GetEnterCount() = 0;
    virtual void IncreaseEnterCount() = 0;
    virtual bool IsGuideShown() = 0;
    virtual void SetGuideShown() = 0;
};
