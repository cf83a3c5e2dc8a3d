#pragma once

#include "Platform/Gui/IQVWin.h"

// A click with Ctrl held, at that point of the window.
void CtrlClick(IQVWin& window, POINT pixels);
