#pragma once

#include "Platform/Core/Data.h"

#include <array>

// Usage records. Nothing comes back, and nothing blocks.
struct IZRDataReport : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{AB495966-F87E-459C-AC2D-1A16629BBC7F}"_guid;

    // Reports the values that the session was started with.
    virtual void ReportStart(IKZData* startValues) = 0;
    virtual void ReportRecord(std::u16string_view name, IKZData* record) = 0;
    virtual void ReportNumbers(std::u16string_view name, const std::array<uint32_t, 4>& numbers) = 0;
    // What was done and where; in most records the number is the room's id, and the values are the roles of
    // the signed-in user and of the other one.
    virtual void ReportAction(std::u16string_view action, uint64_t number, int32_t value1, int32_t value2,
                              std::u16string_view module, std::u16string_view extra) = 0;
};
