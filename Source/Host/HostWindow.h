#pragma once

#include "Platform/Gui/IQVWin.h"
#include "Platform/Gui/Listener.h"
#include "VUdod/Include/ZR/Core/IZRAppContext.h"

// The window of the host program. The room's window lies in it; without one, it says what is going on.
class HostWindow final : public ComSubclass<IQVStandardWin, IZRAppContext>
{
public:
    HostWindow();

    void SetMainWnd(IZRMainWnd* window) override;
    ComPtr<IQVWin> GetWindow() override { return this; }

    void ShowUserCount(uint32_t count);
    // With a button to try again, when there is something to try.
    void ShowStatus(std::u16string_view text, std::function<void()> tryAgain = nullptr);

private:
    QVListener m_listener;
};
