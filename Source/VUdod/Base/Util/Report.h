#pragma once

#include <cstdint>
#include <string_view>

namespace ZRUtil::Report
{
// Tells the host's statistics what was done and where. Nothing comes back; without the service it is dropped.
// In most reports the number is the room's id, and the values are the room roles of the signed-in user and of
// the one acted upon.
void ReportAction(std::u16string_view action, uint64_t number, int32_t value1, int32_t value2,
                  std::u16string_view module, std::u16string_view extra = {});
} // namespace ZRUtil::Report
