#pragma once

#include "Host/HostSettings.h"
#include "Host/Services/HostAudio.h"
#include "Host/Services/HostChannel.h"
#include "Host/Services/HostCore.h"
#include "Host/Services/HostFollows.h"
#include "Host/Services/HostMessageBoxes.h"
#include "Platform/Core/PlatformCore.h"

// A running host: the platform core with the host's services and those of the module, for one signed-in user.
// There is one at a time, and it needs a loop:
//
//     RoomServer server;
//     HostClient host(settings, DllGetClassObject, server);
class HostClient
{
public:
    // `module` is the function that makes the module's classes; with null there is no module.
    HostClient(HostSettings settings, ClassObjectSource module, IRoomServer& server);
    // Announces the exit, waits until the module lets go of the exit lock, and ends everything.
    ~HostClient();
    HostClient(const HostClient&) = delete;
    HostClient& operator=(const HostClient&) = delete;

    // Tells the module, once, that the process is going to end.
    void AnnounceExit();
    // Announces the exit, and returns when the module has let go of the exit lock.
    void WaitForExit();

    HostSettings settings;
    AsyncTask::MessageLoop& loop;
    const ComPtr<KZCore> platform;
    const ComPtr<HostChannel> channel;
    const ComPtr<HostAudio> audio;
    const ComPtr<HostFollows> follows;
    const ComPtr<HostMessageBoxes> messageBoxes;
    const ComPtr<HostCore> core;

private:
    template <class Interface>
    void AddService(const ComPtr<Interface>& service);

    bool m_exits = false;
};
