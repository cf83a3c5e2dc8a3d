#pragma once

#include "Platform/Core/Rects.h"
#include "Platform/Gui/IQVElement.h"

// What all pages of the big screen use to build and place their things.

// A control of that class, built in the parent. Null when there is no parent or the control cannot be built,
// and then nothing of it is left.
template <class Control>
ComPtr<Control> BuildIn(IQVElement* parent)
{
    if (!parent)
        return nullptr;
    const auto control = Make<Control>();
    if (SUCCEEDED(control->Create(parent, nullptr)))
        return control;
    control->Destroy();
    return nullptr;
}

// Shrinks the rectangle by so much on the left and right, and at the top and bottom.
constexpr RECT Shrunk(const RECT& rect, SIZE by) { return InsetRect(rect, {by.cx, by.cy, by.cx, by.cy}); }

constexpr POINT Moved(POINT point, POINT by) { return {point.x + by.x, point.y + by.y}; }
