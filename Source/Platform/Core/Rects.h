#pragma once

#include "Platform/Core/Geometry.h"

#include <algorithm>

constexpr RECT RectAt(POINT corner, SIZE size)
{
    return {corner.x, corner.y, corner.x + size.cx, corner.y + size.cy};
}

constexpr RECT OffsetRect(const RECT& rect, int32_t dx, int32_t dy)
{
    return {rect.left + dx, rect.top + dy, rect.right + dx, rect.bottom + dy};
}

// The rectangle less the margins, which are distances from its four edges.
constexpr RECT InsetRect(const RECT& rect, const RECT& margins)
{
    return {rect.left + margins.left, rect.top + margins.top, rect.right - margins.right,
            rect.bottom - margins.bottom};
}

// All zero when they share nothing.
inline RECT IntersectRect(const RECT& a, const RECT& b)
{
    const RECT both{std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
                    std::min(a.bottom, b.bottom)};
    return both.IsEmpty() ? RECT() : both;
}
