#pragma once

#include "Platform/Core/Geometry.h"

// The screen's dots per inch, across and down: read once for the process, 96 without a screen. Everything
// that is drawn scales with this number.
SIZE ScreenDpi();
// Another density, for windows that are made from now on: tests look at them at 150 and 200 percent.
void SetScreenDpi(SIZE dpi);
