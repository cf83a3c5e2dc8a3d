#pragma once

#include "Platform/Gui/IQVWin.h"

// The names of all windows that exist, shown or not, the oldest first.
std::vector<std::string> ListWindows();
// Null when there is none.
ComPtr<IQVWin> FindWindow(std::u16string_view name);
