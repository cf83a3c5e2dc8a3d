#pragma once

#include "Platform/Gui/IQVWin.h"
#include "Tests/Fixtures/GuiDriver.h"
#include "Tests/Fixtures/HostTest.h"
#include "ZRMain_old/Module.h"

#include <gmock/gmock.h>

// What a control needs that is tested without a room: the module, the simulated server and a window.
class CtrlTest : public HostTest
{
protected:
    static constexpr uint64_t self = 1001;

    CtrlTest() : HostTest(DllGetClassObject)
    {
        server.behind = &roomServer;
        roomServer.AddUser(self, "Self", mavu::love::GENDER_MALE);
        window->Create(nullptr);
        window->SetSize(400, 300);
        window->SetBackgroundColor(0xFF000000);
        window->Show();
    }
    ~CtrlTest() override
    {
        window->Destroy();
        loop.RunPending();
    }

    const ComPtr<IQVStandardWin> window = Make<IQVStandardWin>();
    GuiDriver person{window};
};
