#pragma once

#include "VUdod/Include/ZR/Core/IZRMessageBoxService.h"

namespace ZRUtil
{
// Shows a text and returns when the box has ended; meanwhile everything goes on, so check afterwards what has
// changed. The answer is one of MessageBoxResult; without a second text there is one button. The parent may
// be null.
int32_t ShowMessageBox(IQVWin* parent, std::u16string_view text, std::u16string_view firstButton,
                       std::u16string_view secondButton = {}, std::u16string_view title = {});
// Asks with "OK" and "Cancel"; true for the first.
bool Confirm(IQVWin* parent, std::u16string_view text);
// Shows a text of the string table with an "OK" button. Does nothing while the same text is on the screen.
void ShowPrompt(IQVWin* parent, std::u16string_view textKey);
// Says why an action was refused by the roles of two users. False, and nothing shown, for any other code.
bool ShowAuthErrorPrompt(uint32_t errorCode, IQVWin* parent);
} // namespace ZRUtil
