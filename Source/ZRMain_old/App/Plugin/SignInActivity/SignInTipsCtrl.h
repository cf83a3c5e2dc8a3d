#pragma once

#include "ZRMain_old/App/Plugin/SignInActivity/SignInWindow.h"

// The tip that points to the sign-in. Its middle lies on the room's left edge, its top on the room's.
class SignInTipsCtrl : public ComClass<IUnknown>
{
public:
    static constexpr GUID clsid = "{96840D9A-E2CC-4F10-8230-059323303751}"_guid;

    // E_FAIL while it is open, and when it cannot be built.
    HRESULT Create(IQVWin* host, std::u16string_view layout);
    void Close() { m_window.Close(); }

private:
    SignInWindow m_window{[](const RECT& room, SIZE size) {
        return POINT{room.left - size.cx / 2, room.top};
    }};
};
