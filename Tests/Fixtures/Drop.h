#pragma once

#include "Platform/Gui/IQVElement.h"
#include "Platform/Windows/Clipboard.h"

// Drags the data from another program to those pixels of the window, and drops it. False when it is refused.
bool DropOn(IQVWin* window, POINT pixels, const ClipboardData& data);
