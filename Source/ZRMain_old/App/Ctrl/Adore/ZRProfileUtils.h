#pragma once

#include "VUdod_old/Include/ZR/Kernel_old/IZRAdoreMgr.h"

struct IQVWin;

// What is asked and said around a like, wherever it is sent. Whatever shows something returns when that has
// gone: check afterwards what is still there. A profile card is dimmed meanwhile.
namespace ZRProfileUtils
{
std::u16string GetPronoun(uint32_t gender);
// True once in a run, for a user who has never sent a like.
bool IsFirstVipSeatAdore();

// The user may wish not to be asked again.
bool ConfirmPayAdore(IQVWin* window);
// A balance that is too low leads on to the pay window.
void ShowSendAdoreError(IQVWin* window, ZRAdoreType type, uint32_t errorCode);

void ShowAdoreMsgBox(IQVWin* window, std::u16string_view text, uint32_t milliseconds);
void ShowVipSeatAdoreMsgBox(IQVWin* window, std::u16string_view text, uint32_t milliseconds);
void ShowAdoreInfoWnd(IQVWin* window);
} // namespace ZRProfileUtils
