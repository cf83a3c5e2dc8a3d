#pragma once

#include <cstdint>
#include <utility>

// Every command of the protocol, with its name.
inline constexpr std::pair<const char*, uint32_t> allCommands[] = {
#define COMMAND(name, number, ...) {#name, number},
#include "VUdod_old/Protocol/Commands.inc"
};
