#pragma once

#include "Host/HostWindow.h"
#include "Tests/Fixtures/HostTest.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Include/IZRPluginCenter.h"
#include "ZRMain_old/App/Include/IZRSession.h"
#include "ZRMain_old/Module.h"

#include <gmock/gmock.h>

// A session in a host with a window, at the simulated room server.
class SessionTest : public HostTest
{
protected:
    static constexpr uint64_t self = 1001;
    static constexpr uint32_t showNo = 888;
    static constexpr uint32_t roomId = 10888;

    SessionTest() : HostTest(DllGetClassObject)
    {
        server.behind = &roomServer;
        roomServer.AddRoom({.id = roomId, .showNo = showNo, .name = "Room"});
        roomServer.AddRoom({.id = 10520, .showNo = 520, .name = "Other"});
        roomServer.AddUser(self, "Me", mavu::love::GENDER_MALE);
        startValues->Set("channelId", 7);
    }

    static ComPtr<IZRSession> CreateSession()
    {
        return Util::Core::CreateObject<IZRSession>("{C7DB093B-462D-40F6-B776-B9A0FA9178D3}"_guid);
    }
    HRESULT Start(uint64_t number = showNo)
    {
        session->SetParentElement(hostWindow);
        return session->Start(number, hostWindow, startValues);
    }
    // What the host's shell has heard since the last call, without what every entry says.
    std::vector<std::string> TakeShellCalls()
    {
        auto calls = log.Take("HostShell");
        std::erase_if(calls, [](const std::string& call) { return call.starts_with("OnRoom"); });
        return calls;
    }
    int32_t& ExitLock() { return host.core->GetXShell()->m_nCount; }

    ComPtr<HostWindow> hostWindow = Make<HostWindow>();
    ComPtr<IKZData> startValues = Make<IKZData>();
    ComPtr<IZRSession> session = CreateSession();
};
