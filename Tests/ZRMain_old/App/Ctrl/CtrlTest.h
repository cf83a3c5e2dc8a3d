#pragma once

#include "Platform/Gui/IQVWin.h"
#include "Tests/Fixtures/GuiDriver.h"
#include "Tests/Fixtures/HostTest.h"
#include "VUdod/Include/ZR/Core/IZRAppContext.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Include/IZRPluginCenter.h"
#include "ZRMain_old/App/Include/IZRProfilePlugin.h"
#include "ZRMain_old/App/Include/IZRVipSeatsPlugin.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRDatingProcess.h"
#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"
#include "ZRMain_old/Module.h"

#include <gmock/gmock.h>

// What a control needs around it: a room at the simulated server with the user in it, a window, and the
// plugins for profiles and seats.
class CtrlTest : public HostTest
{
protected:
    static constexpr uint64_t self = 1001;

    CtrlTest() : HostTest(DllGetClassObject)
    {
        server.behind = &roomServer;
        roomServer.AddUser(self, "Self", mavu::love::GENDER_MALE);
        center->room = room;
        center->plugins = {{ZRPluginKey::Profile, profiles}, {ZRPluginKey::VipSeats, seats}};
        seats->date = date;
        profiles->Init(center);
        seats->Init(center);
        window->Create(nullptr);
        window->SetSize(400, 300);
        window->SetBackgroundColor(0xFF000000);
        window->Show();
    }
    ~CtrlTest() override
    {
        window->Destroy();
        loop.RunPending();
        profiles->Uninit();
        seats->Uninit();
    }

    void Enter()
    {
        room->Enter(0, 0, 0);
        Clock::Advance(10);
        ASSERT_EQ(room->GetRoomState(), ZRRoomState::In);
        date->SetRoom(room);
        room->GetVisitorMgr(); // asks for the rights of each role
        Clock::Advance(10);
    }

    struct Profiles final : ComClass<IZRPluginImpl<IZRProfilePlugin>>
    {
        void OnInit() override {}
        void ShowProfileCard(uint64_t uid, bool) override { shown = uid; }
        uint64_t shown = 0;
    };
    struct Seats final : ComClass<IZRPluginImpl<IZRVipSeatsPlugin>>
    {
        void OnInit() override {}
        ComPtr<IZRDatingProcess> GetDatingProcess() override { return date; }
        ComPtr<IZRDatingProcess> date;
    };
    struct Center final : ComClass<IZRPluginCenter>
    {
        void Init(IZRRoom*, IZRMainWnd*, IZRAppContext*) override {}
        void Uninit() override {}
        ComPtr<IZRRoom> GetRoom() override { return room; }
        ComPtr<IZRMainWnd> GetMainWnd() override { return nullptr; }
        ComPtr<IZRAppContext> GetAppContext() override { return nullptr; }
        ComPtr<IZRPlugin> GetPlugin(ZRPluginKey key) override
        {
            const auto found = plugins.find(key);
            return found == plugins.end() ? nullptr : found->second;
        }
        ComPtr<IQVFrame> GetRegion(ZRRegion) override { return nullptr; }
        void SetEntranceState(ZRPluginKey, int32_t) override {}
        int32_t GetEntranceOffset(ZRPluginKey) override { return 0; }
        void ShowSpeakerListTab(bool) override {}

        ComPtr<IZRRoom> room;
        std::map<ZRPluginKey, ComPtr<IZRPlugin>> plugins;
    };

    Server::Room& serverRoom = roomServer.AddRoom({.id = 10888, .showNo = 888, .name = "Room"});
    const ComPtr<IZRRoom> room = Util::Core::GetService<IZRRoomMgr>()->GetRoomByShowNo(888);
    const ComPtr<ZRDatingProcess> date = Make<ZRDatingProcess>();
    const ComPtr<Profiles> profiles = Make<Profiles>();
    const ComPtr<Seats> seats = Make<Seats>();
    const ComPtr<Center> center = Make<Center>();
    const ComPtr<IQVStandardWin> window = Make<IQVStandardWin>();
    GuiDriver person{window};
};
