#include "ZRMain_old/App/Plugin/SignInActivity/SignInTipsCtrl.h"

HRESULT SignInTipsCtrl::Create(IQVWin* host, std::u16string_view layout)
{
    const auto window = m_window.Build(host, layout);
    if (!window)
        return E_FAIL;
    // It is a part of the room's picture: on the desktop, its clear part would take the clicks for the button
    // that it points to.
    const auto room = host->FindByName(u"MainFrame");
    window->SetParent(room ? room.Get() : host);
    m_window.Show();
    return S_OK;
}
