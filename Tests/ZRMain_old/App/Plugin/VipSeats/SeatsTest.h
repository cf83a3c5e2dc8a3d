#pragma once

#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVImage.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/ZRMain_old/App/ProfileCards.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomMgr.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "ZRMain_old/App/Plugin/Profile/ZRProfilePlugin.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRVipSeatsPlugin.h"

// The seats alone, beside the profiles. The men have the seats from 1 on.
class SeatsTest : public FeatureTest
{
protected:
    using Plugins = std::vector<ZRPluginRow>;

    explicit SeatsTest(int32_t seatsPerRow = 4,
                       const Plugins& plugins = {PluginRow<ZRVipSeatsPlugin>(ZRPluginKey::VipSeats),
                                                 PluginRow<ZRProfilePlugin>(ZRPluginKey::Profile)})
        : FeatureTest({.seatsPerRow = seatsPerRow, .womenFirst = false, .plugins = plugins})
    {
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
};
