#pragma once

#include "Platform/Gui/IQVWin.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Ctrl/WebView/ZRSignedInPage.h"

// A window around a page.
class ZRPageWindow : public ControlBase<IQVStandardWin>
{
public:
    // It comes forward. A page that works stays as it is; one that has failed is loaded again.
    void Open()
    {
        Show();
        m_page.TryAgain();
    }

protected:
    ZRSignedInPage m_page;
};
