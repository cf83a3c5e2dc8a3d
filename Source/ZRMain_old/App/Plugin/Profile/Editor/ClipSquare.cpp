#include "ZRMain_old/App/Plugin/Profile/Editor/ClipSquare.h"

#include <algorithm>

namespace
{
constexpr int32_t middle = 1;
constexpr int32_t reach = 2; // of a handle, to each side

POINT CentreOf(const ClipSquare::Handle& handle, const RECT& square)
{
    return {square.left + square.Width() * handle.x / 2, square.top + square.Height() * handle.y / 2};
}

RECT Between(POINT a, POINT b)
{
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}
} // namespace

RECT ClipSquare::PlaceOf(const Handle& handle, const RECT& square)
{
    const auto [x, y] = CentreOf(handle, square);
    return {x - reach, y - reach, x + reach, y + reach};
}

POINT ClipSquare::AnchorOf(const Handle& handle, const RECT& square)
{
    return CentreOf({2 - handle.x, 2 - handle.y}, square);
}

const ClipSquare::Handle* ClipSquare::HandleAt(POINT point, const RECT& square)
{
    const auto isUnder = [&](const Handle& handle) { return PlaceOf(handle, square).Contains(point); };
    const auto isOnItsEdge = [&](const Handle& handle)
    {
        const POINT centre = CentreOf(handle, square);
        return (handle.x == middle && point.y == centre.y && square.left < point.x &&
                point.x < square.right) ||
               (handle.y == middle && point.x == centre.x && square.top < point.y && point.y < square.bottom);
    };
    auto found = std::ranges::find_if(handles, isUnder);
    if (found == handles.end())
        found = std::ranges::find_if(handles, isOnItsEdge);
    return found == handles.end() ? nullptr : &*found;
}

RECT ClipSquare::Move(const RECT& square, POINT by, SIZE area)
{
    const int32_t left = std::min(std::max(square.left + by.x, 0), area.cx - square.Width());
    const int32_t top = std::min(std::max(square.top + by.y, 0), area.cy - square.Height());
    return {left, top, left + square.Width(), top + square.Height()};
}

// An edge grows to both sides of the square's middle; a corner follows the pointer's x along its diagonal.
std::optional<RECT> ClipSquare::Resize(const RECT& square, const Handle& handle, POINT anchor, POINT to,
                                       SIZE area, SIZE smallest)
{
    const POINT centre = CentreOf({middle, middle}, square);
    const int32_t across = to.x - anchor.x;
    const int32_t down = to.y - anchor.y;
    const RECT sized =
        handle.x == middle   ? Between({centre.x - down / 2, anchor.y}, {centre.x + down / 2, to.y})
        : handle.y == middle ? Between({anchor.x, centre.y - across / 2}, {to.x, centre.y + across / 2})
                             : Between(anchor, {to.x, anchor.y + (handle.x == handle.y ? across : -across)});
    const bool fits = sized.Width() > smallest.cx && sized.Height() > smallest.cy && sized.left >= 0 &&
                      sized.top >= 0 && sized.right <= area.cx && sized.bottom <= area.cy;
    return fits ? std::optional(sized) : std::nullopt;
}
