#pragma once

#include "Platform/Gui/IQVWin.h"

#include <optional>

// What a person can get at just now, found without knowing any window.
namespace Reach
{
// The windows on the screen that take input, the oldest first.
std::vector<ComPtr<IQVWin>> Windows();
// The windows in a modal run.
std::vector<ComPtr<IQVWin>> Modals();
// The shown and enabled elements that take the pointer, the deepest first. Some may be covered.
std::vector<ComPtr<IQVElement>> Elements(IQVElement& around);
// A point in pixels of its window at which the pointer meets the element, or something in it.
std::optional<POINT> PointOf(IQVElement& element);
// The names on the way to the element: "HostWnd/MainWnd/…/head".
std::string PathOf(IQVElement& element);
} // namespace Reach
