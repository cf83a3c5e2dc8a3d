#pragma once

#include "Platform/Gui/Listener.h"
#include "ZRMain_old/App/Include/IZRPluginCenter.h"

// The daily sign-in is a plugin of the room that the plugin center does not know: the host starts and ends
// it.
class HostSignIn
{
public:
    ~HostSignIn() { Stop(); }

    // Call this when the user has entered a room. The plugin starts once the guide for newcomers is out of
    // the way, and ends with the room's window.
    void Join(IZRPluginCenter* center);

private:
    void StartAfterGuide();
    void Stop();

    ComPtr<IZRPluginCenter> m_center;
    ComPtr<IZRPlugin> m_plugin;
    QVListener m_listener;
};
