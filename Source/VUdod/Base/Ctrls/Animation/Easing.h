#pragma once

#include <cstdint>

// The curves that animations follow from 0 to 1.
enum class TweenType
{
    Line = 21,
    Sine = 0,
    Exponential = 1,
    Cubic = 2,
    Quadratic = 16,
    Circular = 6,
    SlowDown = 15,
    Smooth = 17, // starts slowly, too
    Bounce = 4,
    Elastic = 5,
    Swell = 14, // ends at 1.38

    // Past the end, and back.
    Back = 3,
    SwingAtOnce = 7,
    SwingSoftly = 8,
    SwingFar = 9,
    Swing = 10,

    // Pulses, which end where they began.
    ToAndFro = 11, // to 1, then to -1
    Arch = 12,
    Flash = 13,  // rises quickly, and fades
    Twitch = 18, // twice, the second time weaker
    Glow = 19,   // rises slowly, and goes out
    Strike = 20
};

enum class EaseMode : int32_t
{
    In,
    Out,
    InOut
};

// The value at a progress of 0 to 1.
float Ease(TweenType type, EaseMode mode, float progress);
