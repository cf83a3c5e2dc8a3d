#pragma once

#include "Host/HostAudio.h"
#include "Host/HostChannel.h"
#include "Host/HostCore.h"
#include "Host/HostFollows.h"
#include "Host/HostSettings.h"
#include "Platform/Core/MessageLoop.h"
#include "Platform/Core/PlatformCore.h"

// A running host: the loop, the platform core with the host's services and those of the module, and one
// signed-in user. There is one at a time.
class HostClient
{
public:
    // The module's classes come from its `DllGetClassObject`; null does without a module. The server outlives
    // the host.
    HostClient(HostSettings settings, ClassObjectSource module, IRoomServer& server);
    // Announces the exit, waits until the module lets go of the exit lock, and ends everything.
    ~HostClient();
    HostClient(const HostClient&) = delete;
    HostClient& operator=(const HostClient&) = delete;

    // Tells the module, once, that the process is going to end.
    void AnnounceExit();

    HostSettings settings;
    AsyncTask::MessageLoop loop;
    const ComPtr<KZCore> platform;
    const ComPtr<HostChannel> channel;
    const ComPtr<HostAudio> audio;
    const ComPtr<HostFollows> follows;
    const ComPtr<HostCore> core;

private:
    template <class Interface>
    void AddService(const ComPtr<Interface>& service);

    bool m_exits = false;
};
