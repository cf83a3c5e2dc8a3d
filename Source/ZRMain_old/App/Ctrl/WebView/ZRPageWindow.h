#pragma once

#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/IQVWin.h"
#include "Platform/Windows/System.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Ctrl/WebView/ZRSignedInPage.h"

// A window around a page, which lies in the layout's "PageFrame".
class ZRPageWindow : public ControlBase<IQVStandardWin>
{
public:
    // The window comes forward. A page that works stays as it is; one that has failed is loaded again.
    void Open()
    {
        Show();
        m_page.TryAgain();
    }

protected:
    bool CreatePage(ZRSignedInPage::Manner manner)
    {
        return m_page.Create(Find(u"PageFrame"), std::move(manner));
    }

    // Limits the size to that of the screen, so that the close button stays in reach whatever a page asks
    // for.
    void SetSize(int32_t width, int32_t height)
    {
        const SIZE screen = GetScreenSize();
        ControlBase::SetSize(std::min(width, Util::QV::DPI::UnscaleX(screen.cx)),
                             std::min(height, Util::QV::DPI::UnscaleY(screen.cy)));
    }

    ZRSignedInPage m_page;
};
