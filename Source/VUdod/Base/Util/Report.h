#pragma once

#include <cstdint>
#include <string_view>

struct IZRRoom;
enum class ZRUserRole : int32_t;

namespace ZRUtil::Report
{
// Tells the host's statistics what was done and where. Nothing comes back; without the service it is dropped.
void ReportAction(std::u16string_view action, uint64_t number, int32_t value1, int32_t value2,
                  std::u16string_view module, std::u16string_view extra = {});
// The usual report: with the room's id, and the roles there of the signed-in user and of the one acted upon.
void ReportInRoom(std::u16string_view action, std::u16string_view module, IZRRoom* room,
                  ZRUserRole targetRole = {});
} // namespace ZRUtil::Report
