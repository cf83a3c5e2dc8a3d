#include "Platform/Windows/System.h"

#include <QCursor>
#include <QGuiApplication>
#include <QScreen>

#include <algorithm>
#include <vector>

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

uint32_t RegisterClipboardFormatW(std::u16string_view name)
{
    // Modules register their formats while they load.
    static std::vector<std::u16string> names;
    constexpr uint32_t first = 0xC000; // the numbers below belong to the system's own formats
    const auto known = std::find(names.begin(), names.end(), name);
    const auto number = first + uint32_t(known - names.begin());
    if (known == names.end())
        names.emplace_back(name);
    return number;
}
