#pragma once

#include "Platform/Gui/Events.h"

#include <array>
#include <optional>

// The geometry of a square that is moved and sized inside an area.
namespace ClipSquare
{
// Where a handle sits along each side: 0 at its start, 1 in its middle, 2 at its end.
struct Handle
{
    int32_t x, y;
    QVCursor cursor;
};
// Clockwise from the top left corner.
inline constexpr std::array<Handle, 8> handles{{{0, 0, QVCursor::SizeFalling},
                                                {1, 0, QVCursor::SizeVertical},
                                                {2, 0, QVCursor::SizeRising},
                                                {2, 1, QVCursor::SizeHorizontal},
                                                {2, 2, QVCursor::SizeFalling},
                                                {1, 2, QVCursor::SizeVertical},
                                                {0, 2, QVCursor::SizeRising},
                                                {0, 1, QVCursor::SizeHorizontal}}};

RECT PlaceOf(const Handle& handle, const RECT& square);
// The corner that stays while the handle is dragged.
POINT AnchorOf(const Handle& handle, const RECT& square);
// Null beside them. An edge counts as the handle in its middle.
const Handle* HandleAt(POINT point, const RECT& square);

// Moves the square as far as the area allows.
RECT Move(const RECT& square, POINT by, SIZE area);
// Nothing when the result would leave the area, or not be larger than the smallest size.
std::optional<RECT> Resize(const RECT& square, const Handle& handle, POINT anchor, POINT to, SIZE area,
                           SIZE smallest);
} // namespace ClipSquare
