#pragma once

#include "Platform/Com/Event.h"

inline constexpr int32_t kActivityNew_Layer = 0;

// Tells every feature of a new activity, before it is shown.
struct IActivityNewEvent final : EventSet<IActivityNewEvent>
{
    static constexpr GUID iid = "{A1E797B6-F7F1-4777-A5D9-0A6FD9168FC5}"_guid;

    Event<int32_t /*kind*/, std::u16string_view /*id*/> OnNew{"OnNew(kind, id)"};
};
