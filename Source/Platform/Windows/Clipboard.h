#pragma once

#include "Platform/Com/Types.h"

// The system's clipboard. Without a display it is one that only this process sees.

// In place of all that it held. False when the clipboard did not take it.
bool SetClipboardText(std::u16string_view text);
// Empty when it holds no text.
std::u16string GetClipboardText();
