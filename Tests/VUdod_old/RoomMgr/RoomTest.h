/*
 * Plays the server of a room for tests: a test hands the client prepared replies and pushes and
 * then looks at what the client made of them. The helpers that send something finish with
 * Clock::Advance(0), so that the client has worked through it before the next check. The first
 * fixture starts outside the room. The second enters in its constructor, so members of fixtures
 * built on it are initialised with the user already inside.
 */
#pragma once

#include "Tests/Fixtures/HostTest.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomMgr.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "VUdod_old/Protocol/room.pb.h"
#include "ZRMain_old/Module.h"

// A room at a server that the test plays.
class RoomTest : public HostTest
{
protected:
    static constexpr uint64_t self = 1001;
    static constexpr uint32_t roomId = 10888;
    static constexpr uint32_t showNo = 888;

    RoomTest() : HostTest(DllGetClassObject) {}

    // What the server says to an entry.
    static mavu::love::EnterRoomRsp Welcome()
    {
        mavu::love::EnterRoomRsp reply;
        reply.mutable_user_info()->set_user_type(mavu::love::USER_TYPE_USER);
        auto& info = *reply.mutable_room_info();
        info.set_name("Room");
        info.set_value_2(5);
        info.set_show_no(showNo);
        info.set_room_id(roomId);
        reply.mutable_dating_info()->set_seq(1);
        return reply;
    }

    // What a heartbeat says while nothing is new.
    static mavu::love::HeartbeatRsp NoNews()
    {
        mavu::love::HeartbeatRsp news;
        news.set_user_count(5);
        news.set_male_waiting_seq(0);
        news.set_female_waiting_seq(0);
        news.set_dating_seq(0);
        news.set_state(mavu::love::HEARTBEAT_STATE_0);
        news.set_heartbeat_time(3600);
        return news;
    }
    // The server pushes a heartbeat with this news.
    void Beat(const mavu::love::HeartbeatRsp& news)
    {
        mavu::love::HeartbeatPush push;
        *push.mutable_heartbeat_rsp() = news;
        server.Push(Push::Heartbeat, push);
        Clock::Advance(0);
    }

    void Enter(const mavu::love::EnterRoomRsp& welcome = Welcome())
    {
        // A reply needs a request to answer, so the entry comes first. The assertion below leaves
        // only this method, but when it fails during a fixture's constructor, GoogleTest skips the
        // test body too.
        room->Enter(0, 0, 0);
        server.Reply(Command::EnterRoom, welcome);
        Clock::Advance(0);
        ASSERT_EQ(room->GetRoomState(), ZRRoomState::In);
    }

    // Must stay above room, whose initializer uses it.
    const ComPtr<IZRRoomMgr> rooms = Util::Core::GetService<IZRRoomMgr>();
    const ComPtr<IZRRoom> room = rooms->GetRoomByShowNo(showNo);
};

// The same, with the user inside.
class InRoomTest : public RoomTest
{
protected:
    explicit InRoomTest(const mavu::love::EnterRoomRsp& welcome = Welcome()) { Enter(welcome); }
};
