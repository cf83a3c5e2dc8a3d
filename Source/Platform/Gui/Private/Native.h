#pragma once

#include <QEvent>
#include <QPointF>

// An event of the toolkit on its way to an element that is a widget inside. The position counts in pixels
// from the element's top left corner.
struct QVNativeEvent
{
    QEvent* event;
    QPointF position;
};
