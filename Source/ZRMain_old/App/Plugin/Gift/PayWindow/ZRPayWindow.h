#pragma once

#include "VUdod/Base/Util/Requests.h"
#include "ZRMain_old/App/Ctrl/WebView/ZRPageWindow.h"

// The window around the recharge page, which is signed in with a key that the server gives for the user's pay
// account.
class ZRPayWindow : public ZRPageWindow
{
public:
    static constexpr GUID clsid = "{35A92D54-7649-4A92-B77C-86CB387AC963}"_guid;

    HRESULT Create(IQVElement* owner, IKZData* data = nullptr) override;
    // Comes forward at once; the page follows when the key has come.
    void Open(std::u16string_view address);

    // The page's banner was clicked. The window closes afterwards.
    std::function<void()> onFirstChargeWanted;

private:
    void GetUinSkey(ZRSignedInPage::KeyAnswer answer);
    void OnOpenFirstChargeWnd();

    ZRRequests m_requests;
};
