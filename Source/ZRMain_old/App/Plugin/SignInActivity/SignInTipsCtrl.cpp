#include "ZRMain_old/App/Plugin/SignInActivity/SignInTipsCtrl.h"

HRESULT SignInTipsCtrl::Create(IQVWin* host, std::u16string_view layout)
{
    const auto window = m_window.Build(host, layout);
    if (!window)
        return E_FAIL;
    // As a window of the desktop, its clear part would take the clicks for the button that it points to.
    window->SetParent(host);
    m_window.Show();
    return S_OK;
}
