#pragma once

#include "Platform/Gui/IQVElement.h"

// Says whom or what a click on the element is about, such as a user's id. When that becomes another one, the
// clicks that are on their way were meant for the former one, and are dropped.
void StandFor(IQVElement* element, uint64_t what);
