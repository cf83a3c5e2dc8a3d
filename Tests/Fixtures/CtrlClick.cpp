#include "Tests/Fixtures/CtrlClick.h"

#include <QApplication>
#include <QMouseEvent>
#include <QWidget>

void CtrlClick(IQVWin& window, POINT pixels)
{
    QWidget* const surface = QWidget::find(WId(window.GetHandle()));
    const QPointF point(pixels.x, pixels.y);
    for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease})
    {
        QMouseEvent event(type, point, surface->mapToGlobal(point), Qt::LeftButton,
                          type == QEvent::MouseButtonPress ? Qt::LeftButton : Qt::NoButton,
                          Qt::ControlModifier);
        QApplication::sendEvent(surface, &event);
    }
}
