#pragma once

struct IQVWin;

namespace ZRUtil::Wnd
{
// Moves the window over the middle of the other one. False, and nothing moves, when one is missing or the
// window would not lie within the first screen; callers then use IQVWin::Centre.
bool CenterOnWindow(IQVWin* window, IQVWin* reference);
} // namespace ZRUtil::Wnd
