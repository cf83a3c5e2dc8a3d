#pragma once

#include "Platform/Gui/Events.h"

#include <QEvent>
#include <QPointF>

// An event of the toolkit on its way to an element that is a widget inside.
struct QVNativeEvent
{
    QEvent* event;
    QPointF position; // pixels from the element's top left corner
};

// The pointer's shapes, as we and the toolkit name them. What has no counterpart is the arrow.
Qt::CursorShape ShapeOf(QVCursor cursor);
QVCursor CursorOf(Qt::CursorShape shape);
