#include "ZRMain_old/App/Plugin/SignInActivity/SignInTipsCtrl.h"

HRESULT SignInTipsCtrl::Create(IQVWin* host, std::u16string_view layout)
{
    const auto window = m_window.Build(host, layout);
    if (!window)
        return E_FAIL;
    // The tip becomes a part of the room's window. As a window of its own, its transparent part would take
    // the clicks for the button that it points to.
    const auto room = host->FindByName(u"MainFrame");
    window->SetParent(room ? room.Get() : host);
    m_window.Show();
    return S_OK;
}
