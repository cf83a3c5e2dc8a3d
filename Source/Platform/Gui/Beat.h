#pragma once

#include <cstdint>

// What moves for long does so at the same moments, so that one waking and one painting serve all of it.
namespace QVBeat
{
// In milliseconds: of what ends, of what sways gently all evening, and of what nobody sees.
inline constexpr uint32_t frame = 33;
inline constexpr uint32_t endlessFrame = 50;
inline constexpr uint32_t unwatchedFrame = 1000;

uint64_t TimeToNext(uint64_t period);
// The program's window is minimised, and with it all that it owns.
bool IsUnwatched();
} // namespace QVBeat
