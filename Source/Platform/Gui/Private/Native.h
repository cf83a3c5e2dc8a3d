#pragma once

#include "Platform/Gui/Events.h"

#include <QEvent>
#include <QPointF>

// An event of the toolkit, on its way to an element with a widget inside (see IQVHosted).
struct QVNativeEvent
{
    QEvent* event;
    QPointF position; // pixels from the element's top left corner
};

// The pointer's shapes, as we and the toolkit name them. A shape without a counterpart becomes the arrow.
Qt::CursorShape ShapeOf(QVCursor cursor);
QVCursor CursorOf(Qt::CursorShape shape);
