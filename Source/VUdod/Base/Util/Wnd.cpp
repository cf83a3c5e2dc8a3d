#include "VUdod/Base/Util/Wnd.h"

#include "Platform/Gui/IQVWin.h"
#include "Platform/Windows/System.h"

bool ZRUtil::Wnd::CenterOnWindow(IQVWin* window, IQVWin* reference)
{
    if (!window || !reference)
        return false;
    const RECT own = window->GetScreenRect();
    const RECT over = reference->GetScreenRect();
    const int32_t x = over.left + (over.Width() - own.Width()) / 2;
    const int32_t y = over.top + (over.Height() - own.Height()) / 2;
    const SIZE screen = GetScreenSize();
    if (x <= 0 || y <= 0 || x + own.Width() > screen.cx || y + own.Height() > screen.cy)
        return false;
    window->MoveToScreen(x, y);
    return true;
}
