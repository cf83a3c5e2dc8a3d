#pragma once

#include "ZRMain_old/App/Ctrl/WebView/ZRPageWindow.h"

namespace ZRMigrateToFlick
{
// A window that is all page: the page drags, sizes and closes it. In case the page never comes, it has a
// close button of its own.
class PopupWebWindow : public ZRPageWindow
{
public:
    // Builds the window over the room window, from `node` of the layout. If that fails, the window is
    // destroyed.
    void Build(IQVWin* room, std::u16string_view node, std::u16string_view address);

private:
    void PutSize(std::u16string_view json);
    void CoverMainWnd();
};
} // namespace ZRMigrateToFlick
