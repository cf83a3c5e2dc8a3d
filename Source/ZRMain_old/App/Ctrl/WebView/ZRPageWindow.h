#pragma once

#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/IQVWin.h"
#include "Platform/Windows/System.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Ctrl/WebView/ZRSignedInPage.h"

// A window around a page.
class ZRPageWindow : public ControlBase<IQVStandardWin>
{
public:
    // The window comes forward, no larger than the screen. A page that works stays as it is; one that has
    // failed is loaded again.
    void Open()
    {
        const SIZE now = GetSize();
        const SIZE screen = GetScreenSize();
        SetSize(std::min(now.cx, Util::QV::DPI::UnscaleX(screen.cx)),
                std::min(now.cy, Util::QV::DPI::UnscaleY(screen.cy)));
        Show();
        m_page.TryAgain();
    }

protected:
    ZRSignedInPage m_page;
};
