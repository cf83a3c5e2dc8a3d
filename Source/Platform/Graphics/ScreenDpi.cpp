#include "Platform/Graphics/ScreenDpi.h"

#include <QGuiApplication>
#include <QScreen>

SIZE ScreenDpi()
{
    const QScreen* screen = qApp ? QGuiApplication::primaryScreen() : nullptr;
    if (!screen)
        return {96, 96};
    static const SIZE dpi{qRound(screen->logicalDotsPerInchX()), qRound(screen->logicalDotsPerInchY())};
    return dpi;
}
