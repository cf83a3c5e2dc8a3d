#pragma once

#include <cstdint>

// Points, sizes and rectangles, in units or pixels as each use says. The right and bottom edge of a rectangle
// lie outside it.
struct POINT
{
    int32_t x = 0;
    int32_t y = 0;

    bool operator==(const POINT&) const = default;
};

struct SIZE
{
    int32_t cx = 0;
    int32_t cy = 0;

    bool operator==(const SIZE&) const = default;
};

struct RECT
{
    int32_t left = 0;
    int32_t top = 0;
    int32_t right = 0;
    int32_t bottom = 0;

    int32_t Width() const { return right - left; }
    int32_t Height() const { return bottom - top; }
    bool IsEmpty() const { return right <= left || bottom <= top; }
    bool Contains(POINT point) const
    {
        return point.x >= left && point.x < right && point.y >= top && point.y < bottom;
    }

    bool operator==(const RECT&) const = default;
};

// a × b ÷ c to the nearest, halves away from zero; -1 when c is 0.
constexpr int32_t MulDiv(int32_t a, int32_t b, int32_t c)
{
    if (c == 0)
        return -1;
    const int64_t product = int64_t(a) * b;
    const int64_t half = (c < 0 ? -int64_t(c) : c) / 2;
    return int32_t((product < 0 ? product - half : product + half) / c);
}
