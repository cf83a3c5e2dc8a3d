#pragma once

#include <cstdint>

// Animations that run for long take their steps at the same moments, so that the program wakes up and paints
// once for all of them.
namespace QVBeat
{
// Milliseconds from one step to the next: for an animation that ends, for one that never ends, and while the
// program is minimised.
inline constexpr uint32_t frame = 33;
inline constexpr uint32_t endlessFrame = 50;
inline constexpr uint32_t unwatchedFrame = 1000;

uint64_t TimeToNext(uint64_t period);
// True while the program's window is minimised, and with it all windows that it owns.
bool IsUnwatched();
} // namespace QVBeat
