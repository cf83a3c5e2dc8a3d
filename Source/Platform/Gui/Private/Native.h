#pragma once

#include <QEvent>
#include <QPointF>

// An event of the toolkit on its way to an element that is a widget inside.
struct QVNativeEvent
{
    QEvent* event;
    QPointF position; // pixels from the element's top left corner
};
