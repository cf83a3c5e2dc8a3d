#include "VUdod_old/Protocol/Commands.h"

#include <algorithm>

std::string_view Command::NameOf(uint32_t number)
{
    using Row = std::pair<uint32_t, std::string_view>;
    static constexpr Row names[] = {
#define COMMAND(name, number, ...) {number, #name},
#include "VUdod_old/Protocol/Commands.inc"
    };
    const auto found = std::ranges::find(names, number, &Row::first);
    return found == std::end(names) ? "unknown" : found->second;
}
