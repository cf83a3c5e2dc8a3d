#pragma once

#include "Platform/Gui/IQVWin.h"
#include "Platform/Gui/Listener.h"
#include "VUdod/Include/ZR/Core/IZRAppContext.h"

// The window of the host program, with two tabs. Under one lies the room's window, or a word on what is going
// on; under the other the hall, behind which the room goes on unseen.
class HostWindow final : public ComSubclass<IQVStandardWin, IZRAppContext>
{
public:
    HostWindow();

    void SetMainWnd(IZRMainWnd* window) override;
    ComPtr<IQVWin> GetWindow() override { return this; }

    // Shows the window, as the first room also does. A window that is shown already is not raised above other
    // windows.
    void Appear();
    void ShowUserCount(uint32_t count);
    // Shows the text, and a button to try again when there is something to try.
    void ShowStatus(std::u16string_view text, std::function<void()> tryAgain = nullptr);
    // Does what a click on the room's tab does.
    void LeaveHall();

private:
    void ShowTab();

    ComPtr<IQVWin> m_room;
    QVListener m_listener;
};
