#pragma once

#include <cstdint>

// The curves that animations follow, by number: 0 sine, 1 exponential, 2 cubic, 3 back (runs past its end),
// 4 bounce, 5 elastic, 6 circular; 7 to 10 swing in; 11 to 13 and 18 to 20 are pulses that end where they
// began; 14 ends at 1.38; 15 and 16 slow down, 17 starts and ends slowly. Any other number is a straight
// line.
using TweenType = int32_t;

enum class EaseMode : int32_t
{
    In,
    Out,
    InOut
};

// The value at a progress of 0 to 1.
float Ease(TweenType type, EaseMode mode, float progress);
