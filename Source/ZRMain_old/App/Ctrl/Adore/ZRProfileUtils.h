#pragma once

#include "VUdod_old/Include/ZR/Kernel_old/IZRAdoreMgr.h"

struct IQVWin;

// The questions and messages around a like, for all places that send one. The functions that show a window
// return when it has closed: check afterwards what is still there. A profile card is dimmed meanwhile.
namespace ZRProfileUtils
{
std::u16string GetPronoun(uint32_t gender);
// True once while the program runs, for a user who has never sent a like.
bool IsFirstVipSeatAdore();

// Asks before a like that costs money. True at once if the user has chosen not to be asked again.
bool ConfirmPayAdore(IQVWin* window);
// A balance that is too low leads on to the pay window.
void ShowSendAdoreError(IQVWin* window, ZRAdoreType type, uint32_t errorCode);

void ShowAdoreMsgBox(IQVWin* window, std::u16string_view text, uint32_t milliseconds);
void ShowVipSeatAdoreMsgBox(IQVWin* window, std::u16string_view text, uint32_t milliseconds);
void ShowAdoreInfoWnd(IQVWin* window);
} // namespace ZRProfileUtils
