#include "Platform/Windows/System.h"

#include <QCursor>
#include <QGuiApplication>
#include <QScreen>
#include <QStyleHints>

static InternetState internetState;
static std::u16string hostVersion;
static std::optional<POINT> pretendedCursorPos;

InternetState InternetGetConnectedState() { return internetState; }
void SetInternetState(const InternetState& state) { internetState = state; }

std::u16string GetHostVersion() { return hostVersion; }
void SetHostVersion(std::u16string_view version) { hostVersion = version; }

SIZE GetScreenSize()
{
    const QScreen* const screen = QGuiApplication::primaryScreen();
    return screen ? SIZE{screen->size().width(), screen->size().height()} : SIZE();
}

POINT GetCursorPos()
{
    if (pretendedCursorPos)
        return *pretendedCursorPos;
    const QPoint place = QCursor::pos();
    return {place.x(), place.y()};
}
void PretendCursorPos(POINT screen) { pretendedCursorPos = screen; }

uint32_t GetDoubleClickTime() { return uint32_t(QGuiApplication::styleHints()->mouseDoubleClickInterval()); }
