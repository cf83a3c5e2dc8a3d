#include "Platform/Gui/Beat.h"

#include "Platform/Core/Clock.h"
#include "Platform/Gui/Private/Window.h"

uint64_t QVBeat::TimeToNext(uint64_t period) { return period - Clock::Now64() % period; }

bool QVBeat::IsUnwatched()
{
    const auto& all = QVWindow::All();
    const auto isSeen = [](const QVWindow* window) { return window->IsShown() && !window->IsMinimized(); };
    return std::ranges::any_of(all, &QVWindow::IsMinimized) && std::ranges::none_of(all, isSeen);
}
