#pragma once

#include "Platform/Core/Geometry.h"

// The screen's dots per inch, across and down: read once for the process, 96 without a screen. Everything
// that is drawn scales with this number. It includes the scale that the toolkit's environment variables ask
// for.
SIZE ScreenDpi();
// Another density, for windows that are made from now on.
void SetScreenDpi(SIZE dpi);
