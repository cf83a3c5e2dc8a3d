#include "Platform/Graphics/ScreenDpi.h"

#include <QGuiApplication>
#include <QScreen>

namespace
{
SIZE known;
}

SIZE ScreenDpi()
{
    if (known.cx)
        return known;
    const QScreen* screen = qApp ? QGuiApplication::primaryScreen() : nullptr;
    if (!screen)
        return {96, 96};
    known = {qRound(screen->logicalDotsPerInchX()), qRound(screen->logicalDotsPerInchY())};
    return known;
}
void SetScreenDpi(SIZE dpi) { known = dpi; }
