#pragma once

#include "Platform/Core/Geometry.h"

// The screen's dots per inch, across and down: read once for the process, 96 without a screen. Everything
// that is drawn scales with this number.
SIZE ScreenDpi();
