// What the host calls in the module, by name. Any thread may call.
#pragma once

#include "Platform/Com/Types.h"

extern "C"
{
    // Gives a class's factory, the same one at every call.
    HRESULT DllGetClassObject(const GUID& classId, const GUID& interfaceId, void** out);
    // S_OK while nothing that the host made lives and no factory is locked.
    HRESULT DllCanUnloadNow();
    // Hosts find the classes by id; there is no registry to write to.
    HRESULT DllRegisterServer();
    HRESULT DllUnregisterServer();

    // The bridge to the host's shell. Without a shell the process may exit, and messages are dropped.
    int32_t zrCanExit();
    void zrExit();
    void zrOnRecvMessage(const char16_t* text);
    // Kept for hosts that set it; no message leaves the module this way.
    void zrSetSendMessageHandler(void* handler);
}
