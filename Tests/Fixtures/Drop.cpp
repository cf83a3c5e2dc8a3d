#include "Tests/Fixtures/Drop.h"

#include "Platform/Gui/Private/Surface.h"
#include "Platform/Gui/Private/Window.h"
#include "Platform/Windows/Private/Mime.h"

#include <QApplication>
#include <QDropEvent>

bool DropOn(IQVWin* window, POINT pixels, const ClipboardData& data)
{
    const auto mime = ToMime(data);
    const auto send = [&]<class DragEvent>
    {
        DragEvent event(QPoint(pixels.x, pixels.y), Qt::CopyAction, mime.get(), Qt::LeftButton,
                        Qt::NoModifier);
        QApplication::sendEvent(QVWindow::Of(*window).Surface(), &event);
        return event.isAccepted();
    };
    return send.operator()<QDragEnterEvent>() && send.operator()<QDragMoveEvent>() &&
           send.operator()<QDropEvent>();
}
