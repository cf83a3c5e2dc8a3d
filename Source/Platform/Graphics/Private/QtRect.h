#pragma once

#include "Platform/Core/Geometry.h"

#include <QRect>

inline QRect ToQt(const RECT& rect) { return {rect.left, rect.top, rect.Width(), rect.Height()}; }
inline RECT ToRECT(const QRect& rect)
{
    return {rect.left(), rect.top(), rect.right() + 1, rect.bottom() + 1};
}
