#include "Platform/Graphics/ScreenDpi.h"

#include "Platform/Core/Private/GivenEnvironment.h"

#include <QGuiApplication>
#include <QScreen>

namespace
{
SIZE known;

QString TakeVariable(const char* name)
{
    const QString value = GivenEnvironment().value(name);
    qunsetenv(name);
    return value;
}

// We scale by ourselves, so the toolkit must not: it would enlarge pictures that have the right size already.
// It reads these variables when the application starts, so they are removed before.
const QString commonFactor = TakeVariable("QT_SCALE_FACTOR");
const QString screenFactors = TakeVariable("QT_SCREEN_SCALE_FACTORS");
[[maybe_unused]] const bool isScaledByUs = qputenv("QT_ENABLE_HIGHDPI_SCALING", "0");

// 0 for a factor that cannot be meant.
double Factor(const QString& text)
{
    const double factor = text.toDouble();
    return factor >= 0.25 && factor <= 8 ? factor : 0;
}

// "2;1" in the order of the screens, or "eDP-1=2;HDMI-1=1".
double FactorOfFirstScreen(const QScreen& screen)
{
    const QStringList entries = screenFactors.split(';');
    for (const QString& entry : entries)
        if (entry.startsWith(screen.name() + '='))
            return Factor(entry.section('=', -1));
    return Factor(entries.first());
}
} // namespace

SIZE ScreenDpi()
{
    if (known.cx)
        return known;
    const QScreen* screen = qApp ? QGuiApplication::primaryScreen() : nullptr;
    if (!screen)
        return {96, 96};
    // A factor for the screen replaces its density. The common factor multiplies the result.
    const double own = FactorOfFirstScreen(*screen);
    const double common = Factor(commonFactor);
    const auto scaled = [=](double dpi)
    { return qRound((own > 0 ? own * 96 : dpi) * (common > 0 ? common : 1)); };
    known = {scaled(screen->logicalDotsPerInchX()), scaled(screen->logicalDotsPerInchY())};
    return known;
}
void SetScreenDpi(SIZE dpi) { known = dpi; }
