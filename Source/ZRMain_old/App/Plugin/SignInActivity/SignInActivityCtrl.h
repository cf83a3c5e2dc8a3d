#pragma once

#include "ZRMain_old/App/Ctrl/WebView/ZRSignedInPage.h"
#include "ZRMain_old/App/Include/ZRPayment.h"
#include "ZRMain_old/App/Plugin/SignInActivity/SignInWindow.h"

// The window with the sign-in page, at the bottom centre of the room. The page can resize and close it.
class SignInActivityCtrl : public ComClass<IUnknown>
{
public:
    static constexpr GUID clsid = "{4597F1F3-B99B-4466-957D-9B6E1480A320}"_guid;

    SignInActivityCtrl();

    // E_FAIL while it is open, and when it cannot be built.
    HRESULT Create(IQVWin* host, std::u16string_view layout);
    // With a fresh key, and never from the cache.
    void StartLoad(std::u16string_view address) { m_page.Load(address); }
    void Close() { m_window.Close(); }

private:
    void Resize(std::u16string_view width, std::u16string_view height);

    SignInWindow m_window{[](const RECT& room, SIZE size) {
        return POINT{(room.left + room.right - size.cx) / 2, room.bottom - size.cy};
    }};
    ZRSignedInPage m_page;
    QVListener m_listener;
    CKZTimerCallbackPtr m_payment{[](uint32_t) { ZRGift::OnReward(); }};
};
