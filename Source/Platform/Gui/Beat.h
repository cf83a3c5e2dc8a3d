#pragma once

#include <cstdint>

// What moves for long does so at the same moments, so that one waking and one painting serve all of it.
namespace QVBeat
{
// Milliseconds, as all times here.
inline constexpr uint32_t frameTime = 33;

uint64_t TimeToNext(uint64_t period = frameTime);
// The program's window is minimised, and with it all that it owns.
bool IsUnwatched();
} // namespace QVBeat
