#pragma once

#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVImage.h"
#include "Platform/Gui/IQVLabel.h"
#include "Tests/Fixtures/GuiDriver.h"
#include "Tests/Fixtures/HostTest.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomMgr.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "ZRMain_old/App/Include/IZRProfilePlugin.h"
#include "ZRMain_old/App/MainWnd/ZRMainWnd.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRVipSeatsPlugin.h"
#include "ZRMain_old/App/ZRPluginCenter.h"
#include "ZRMain_old/Module.h"

#include <gmock/gmock.h>

// The seats of a room at the simulated server, in the room window, with a person before it.
class SeatsTest : public HostTest
{
protected:
    static constexpr uint64_t self = 1001;
    static constexpr uint64_t hostUid = 2000;

    using Plugins = std::vector<ZRPluginRow>;

    explicit SeatsTest(int32_t seatsPerRow = 4,
                       const Plugins& plugins = {PluginRow<ZRVipSeatsPlugin>(ZRPluginKey::VipSeats),
                                                 PluginRow<Profiles>(ZRPluginKey::Profile)})
        : HostTest(DllGetClassObject),
          m_seatsPerRow(seatsPerRow),
          center(Make<ZRPluginCenter>(plugins))
    {
        server.behind = &roomServer;
    }
    ~SeatsTest() override { Leave(); }

    // The own user enters, and the seats come up.
    void Enter()
    {
        room->Enter(0, 0, 0);
        Turn();
        ASSERT_EQ(room->GetRoomState(), ZRRoomState::In);
        window->Create(nullptr, nullptr);
        center->Init(room, window, nullptr);
        window->Show();
        Turn();
    }
    void Leave()
    {
        center->Uninit();
        window->Destroy();
    }

    // Somebody new sits there: the host on seat 0, men on the first half of the others.
    Server::User& Seat(uint64_t uid, const std::string& name, int32_t seatNo)
    {
        const bool isMan = seatNo > 0 && seatNo <= m_seatsPerRow;
        Server::User& user =
            roomServer.AddUser(uid, name, isMan ? mavu::love::GENDER_MALE : mavu::love::GENDER_FEMALE);
        if (seatNo == 0)
            serverRoom.SetRole(user, mavu::love::USER_TYPE_ADMIN);
        roomServer.Enter(user, serverRoom);
        serverRoom.Sit(uid, seatNo);
        return user;
    }

    // News of the seats that the simulated server would not send by itself.
    void PushSeats(const std::function<void(mavu::love::EssentialDatingInfo&)>& change)
    {
        mavu::love::DatingInfoPush push;
        push.set_room_id(10888);
        *push.mutable_dating_info() = serverRoom.Dating();
        push.mutable_dating_info()->set_seq(serverRoom.Dating().seq() + 1);
        change(*push.mutable_dating_info());
        server.Push(Push::DatingInfo, push);
        Turn();
    }

    // What the server did and the client asked for has arrived.
    static void Turn(uint64_t milliseconds = 20) { Clock::Advance(milliseconds); }

    template <class I = IQVElement>
    ComPtr<I> Find(std::u16string_view name)
    {
        return window->FindByName<I>(name);
    }

private:
    const int32_t m_seatsPerRow;

protected:
    struct Profiles final : ComClass<IZRPluginImpl<IZRProfilePlugin>>
    {
        void OnInit() override {}
        void ShowProfileCard(uint64_t uid, bool) override { shown.push_back(uid); }
        static inline std::vector<uint64_t> shown;
    };

    Server::Room& serverRoom =
        roomServer.AddRoom({.id = 10888, .showNo = 888, .name = "Room", .seatsPerRow = m_seatsPerRow});
    Server::User& me = roomServer.AddUser(self, "Self", mavu::love::GENDER_MALE);
    const ComPtr<IZRRoom> room = Util::Core::GetService<IZRRoomMgr>()->GetRoomByShowNo(888);
    const ComPtr<ZRMainWnd> window = Make<ZRMainWnd>();
    const ComPtr<ZRPluginCenter> center;
    GuiDriver person{window};
};
