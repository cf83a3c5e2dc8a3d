#pragma once

#include "Platform/Core/Geometry.h"
#include "Platform/Graphics/ScreenDpi.h"

// Converts between units of 1/96 inch and pixels of the screen. Results are rounded to the nearest, halves
// away from zero. The edges of a rectangle are converted one by one, so neighbours touch at every density.
namespace Util::QV::DPI
{
inline int32_t ScaleX(int32_t units) { return MulDiv(units, ScreenDpi().cx, 96); }
inline int32_t ScaleY(int32_t units) { return MulDiv(units, ScreenDpi().cy, 96); }
inline int32_t UnscaleX(int32_t pixels) { return MulDiv(pixels, 96, ScreenDpi().cx); }
inline int32_t UnscaleY(int32_t pixels) { return MulDiv(pixels, 96, ScreenDpi().cy); }

inline RECT ScaleRECT(const RECT& units)
{
    return {ScaleX(units.left), ScaleY(units.top), ScaleX(units.right), ScaleY(units.bottom)};
}
inline POINT UnscalePOINT(POINT pixels) { return {UnscaleX(pixels.x), UnscaleY(pixels.y)}; }

// A rectangle in units that surely holds these pixels of an element. It is a little larger, because the
// element's corner was rounded to a pixel.
inline RECT UnitsAround(const RECT& pixels)
{
    const int32_t slack = ScreenDpi() == SIZE{96, 96} ? 0 : 2;
    return {UnscaleX(pixels.left) - slack, UnscaleY(pixels.top) - slack, UnscaleX(pixels.right) + slack,
            UnscaleY(pixels.bottom) + slack};
}
} // namespace Util::QV::DPI
