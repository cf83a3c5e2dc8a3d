#include "Platform/Core/EventSource.h"
#include "Tests/VUdod_old/RoomMgr/RoomTest.h"
#include "VUdod/Include/ZR/Core/HostEvents.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "VUdod_old/Protocol/push.pb.h"

#include <gmock/gmock.h>

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace
{
constexpr auto Out = ZRRoomState::Out;
constexpr auto Entering = ZRRoomState::Entering;
constexpr auto In = ZRRoomState::In;
constexpr auto Exiting = ZRRoomState::Exiting;

class RoomStateTest : public RoomTest
{
protected:
    using Changes = std::vector<std::pair<ZRRoomState, uint32_t>>;

    RoomStateTest()
    {
        m_events->OnStateChange = [this](IZRRoom*, ZRRoomState state, uint32_t flag)
        { m_changes.emplace_back(state, flag); };
        m_events.SetEvtSrc(room);
    }

    // The changes of state since the last call, with their flags.
    Changes Take() { return std::exchange(m_changes, {}); }

private:
    Changes m_changes;
    EventSink<IZRRoomEvt> m_events;
};
} // namespace

TEST_F(RoomStateTest, EntersFollowsAndLeaves)
{
    EXPECT_EQ(room->Enter(7, 8, 9), S_OK);
    EXPECT_THAT(Take(), ElementsAre(Pair(Entering, 0)));
    const auto request = server.Asked<EnterRoomReq>(Command::EnterRoom);
    EXPECT_EQ(request.uid(), self);
    EXPECT_EQ(request.show_no(), showNo);
    EXPECT_EQ(request.channel_id(), 7u);
    EXPECT_EQ(request.cycle(), 8u);
    EXPECT_EQ(request.day_cycle(), 9u);

    auto welcome = Welcome();
    welcome.mutable_user_info()->set_user_type(USER_TYPE_OWNER);
    welcome.mutable_room_info()->set_av_auth_key("secret");
    welcome.set_need_init_user_info(true);
    server.Reply(Command::EnterRoom, welcome);
    Clock::Advance(0);
    EXPECT_THAT(Take(), ElementsAre(Pair(In, ZRRoomFlag::InitUserInfo)));
    EXPECT_EQ(room->GetName(), u"Room");
    EXPECT_EQ(room->GetUserCount(), 5u);
    EXPECT_EQ(room->GetSelfRole(), ZRRoomRole::Owner);
    EXPECT_THAT(room->GetRoleList(ZRRoomRole::Owner), ElementsAre(self));
    EXPECT_THAT(room->GetRoleList(ZRRoomRole::Host), IsEmpty());
    EXPECT_EQ(room->TakeAuthKey(), "secret");
    EXPECT_EQ(room->TakeAuthKey(), "");
    EXPECT_EQ(rooms->FindRoom(roomId).Get(), room.Get());
    EXPECT_EQ(room->Enter(0, 0, 0), E_FAIL);

    EXPECT_TRUE(server.IsAsked(Command::GetWaitingList));
    EXPECT_TRUE(server.IsAsked(Command::GetProperty));
    EXPECT_FALSE(server.IsAsked(Command::GetRoomMemberUidList));
    Clock::Advance(1000);
    EXPECT_TRUE(server.IsAsked(Command::GetRoomMemberUidList));

    EXPECT_EQ(room->Exit(), S_OK);
    server.Reply(Command::ExitRoom);
    Clock::Advance(0);
    EXPECT_THAT(Take(), ElementsAre(Pair(Exiting, 0), Pair(Out, 0)));
    EXPECT_EQ(room->Exit(), E_FAIL);
}

// However an entry or an exit fails, the room is out of it, says why, and can be entered again.
TEST_F(RoomStateTest, IsOutAfterEveryFailure)
{
    const std::function<void(uint32_t)> failures[] = {
        [this](uint32_t command) { server.Reply(command, {}, ErrorCode::KickedOut, u"No"); },
        [this](uint32_t command)
        {
            Clock::Advance(10000);
            server.Reply(command); // too late
        },
        [this](uint32_t) { server.Close(); },
    };
    const uint32_t codes[] = {ErrorCode::KickedOut, ErrorCode::TimeOut, ErrorCode::TimeOut};
    for (size_t i = 0; i < std::size(failures); ++i)
    {
        room->Enter(0, 0, 0);
        EXPECT_EQ(room->GetRequestResult(ZRRoomRequest::Enter), std::nullopt);
        failures[i](Command::EnterRoom);
        Clock::Advance(0);
        EXPECT_THAT(Take(), ElementsAre(Pair(Entering, 0), Pair(Out, ZRRoomFlag::EnterFailed)));
        EXPECT_EQ(room->GetRequestResult(ZRRoomRequest::Enter), codes[i]);

        Enter();
        Take();
        room->Exit();
        failures[i](Command::ExitRoom);
        Clock::Advance(0);
        EXPECT_THAT(Take(), ElementsAre(Pair(Exiting, 0), Pair(Out, ZRRoomFlag::ExitFailed)));
        EXPECT_EQ(room->GetRequestResult(ZRRoomRequest::Exit), codes[i]);
    }
    EXPECT_TRUE(log.Contains("Enter nErrorCode=30014 sErrorMsg=No"));
    EXPECT_TRUE(log.Contains("Exit room failed, error code = 30014, error msg = No"));

    room->Enter(0, 0, 0);
    server.Reply(Command::EnterRoom, "no message");
    Clock::Advance(0);
    EXPECT_THAT(Take(), ElementsAre(Pair(Entering, 0), Pair(Out, ZRRoomFlag::EnterFailed)));
    EXPECT_EQ(room->GetRequestResult(ZRRoomRequest::Enter), ErrorCode::NoResult);

    server.Refuse();
    Clock::Advance(0);
    EXPECT_EQ(room->Enter(0, 0, 0), E_FAIL);
    EXPECT_THAT(Take(), ElementsAre(Pair(Entering, 0), Pair(Out, ZRRoomFlag::EnterFailed)));
    EXPECT_EQ(room->GetRequestResult(ZRRoomRequest::Enter), std::nullopt);
}

TEST_F(RoomStateTest, MakesUpLaterForWhatCameTooEarly)
{
    room->Enter(1, 0, 0);
    EXPECT_EQ(room->Exit(), S_OK);
    EXPECT_FALSE(server.IsAsked(Command::ExitRoom));
    server.Reply(Command::EnterRoom, Welcome());
    Clock::Advance(0);
    EXPECT_THAT(Take(), ElementsAre(Pair(Entering, 0), Pair(In, 0), Pair(Exiting, 0)));

    EXPECT_EQ(room->Enter(2, 0, 0), S_OK);
    server.Reply(Command::ExitRoom);
    Clock::Advance(0);
    EXPECT_THAT(Take(), ElementsAre(Pair(Out, 0), Pair(Entering, 0)));
    EXPECT_EQ(server.Asked<EnterRoomReq>(Command::EnterRoom).channel_id(), 2u);

    // What was asked for before a failure is forgotten.
    room->Exit();
    server.Reply(Command::EnterRoom, {}, ErrorCode::EntryRefused);
    Clock::Advance(0);
    Take();
    Enter();
    EXPECT_THAT(Take(), ElementsAre(Pair(Entering, 0), Pair(In, 0)));
    Clock::Advance(1000);
    EXPECT_EQ(room->GetRoomState(), In);
}

TEST_F(RoomStateTest, HearsNoAnswerThatComesTooLate)
{
    const auto kickOff = [] { Util::Core::FireExtensions(&IZRLoginEvt::OnKickOff); };
    room->Enter(0, 0, 0);
    kickOff();
    EXPECT_THAT(Take(), ElementsAre(Pair(Entering, 0), Pair(Out, ZRRoomFlag::KickedOff)));
    kickOff();
    EXPECT_THAT(Take(), IsEmpty());

    // The refusal is for the first entry, not for the second.
    room->Enter(0, 0, 0);
    server.Reply(Command::EnterRoom, {}, ErrorCode::EntryRefused);
    Clock::Advance(0);
    EXPECT_EQ(room->GetRoomState(), Entering);
    server.Reply(Command::EnterRoom, Welcome());
    Clock::Advance(0);
    EXPECT_EQ(room->GetRoomState(), In);
}

TEST_F(RoomStateTest, StaysOutWhenTheUserIsThrownOutWhileTheAnswerIsRead)
{
    EventSink<IZRRoomEvt> events;
    events->OnEssentialInfo = [](uint64_t, const EnterRoomRsp&)
    { Util::Core::FireExtensions(&IZRLoginEvt::OnKickOff); };
    events.SetEvtSrc(room);
    room->Enter(0, 0, 0);
    server.Reply(Command::EnterRoom, Welcome());
    Clock::Advance(0);
    EXPECT_THAT(Take(), ElementsAre(Pair(Entering, 0), Pair(Out, ZRRoomFlag::KickedOff)));
}

TEST_F(RoomStateTest, LeavesWhenAnAdministratorRemovesTheUser)
{
    Enter();
    Take();
    AdminOperationPush push;
    const auto send = [&](uint32_t room, uint64_t uid, ADMIN_OP_TYPE type)
    {
        push.set_room_id(room);
        push.set_uid(uid);
        push.set_value_3(1);
        push.set_op_type(type);
        server.Push(Push::AdminOperation, push);
        Clock::Advance(0);
    };
    send(roomId + 1, self, OP_TYPE_KICK_OUT_ROOM);
    send(roomId, self + 1, OP_TYPE_KICK_OUT_ROOM);
    send(roomId, self, OP_TYPE_HOST_OUT);
    EXPECT_THAT(Take(), IsEmpty());
    send(roomId, self, OP_TYPE_KICK_OUT_ROOM);
    EXPECT_THAT(Take(), ElementsAre(Pair(Out, ZRRoomFlag::KickedOut)));
    EXPECT_FALSE(server.IsAsked(Command::ExitRoom));
}

TEST_F(RoomStateTest, TellsHowAnAdministratorsRequestEnded)
{
    Enter();
    std::vector<std::tuple<ZRManageType, uint64_t, uint32_t>> ends;
    EventSink<IZRRoomEvt> events;
    events->OnRoomManageAction = [&](IZRRoom*, ZRManageType type, uint64_t uid, uint32_t code)
    { ends.emplace_back(type, uid, code); };
    events.SetEvtSrc(room);

    room->KickOutRoom(5, "reason");
    EXPECT_EQ(server.Asked<AdminOperationReq>(Command::KickOutRoom).extra_text(), "reason");
    room->ForbidSpeak(6);
    EXPECT_FALSE(server.Asked<AdminOperationReq>(Command::ForbidSpeak).has_extra_text());
    // The answer to a removal also brings the seats up to date, even if the removal was refused.
    AdminOperationRsp reply;
    reply.mutable_dating_info()->set_seq(9);
    reply.mutable_dating_info()->set_dating_stage(STAGE_SELECT);
    server.Reply(Command::KickOutRoom, reply.SerializeAsString(), ErrorCode::AuthTooLow);
    server.Reply(Command::ForbidSpeak);
    Clock::Advance(0);
    EXPECT_THAT(ends, ElementsAre(std::tuple(ZRManageType::KickOutRoom, 5, ErrorCode::AuthTooLow),
                                  std::tuple(ZRManageType::ForbidSpeak, 6, 0)));
    EXPECT_EQ(room->GetDatingList()->GetDatingStageNo(), ZRDatingStage::ChooseLover);

    ends.clear();
    room->KickOutRoom(5, "");
    room->ForbidSpeak(6);
    server.Reply(Command::KickOutRoom, "no message");
    server.Reply(Command::ForbidSpeak, "no message");
    room->KickOutRoom(7, ""); // never answered
    Clock::Advance(10'000);
    EXPECT_THAT(ends, ElementsAre(std::tuple(ZRManageType::KickOutRoom, 5, 0),
                                  std::tuple(ZRManageType::ForbidSpeak, 6, 0)));
}

TEST_F(RoomStateTest, KeepsItsNameWhenTheServerKnowsNone)
{
    Enter();
    room->RequestRoomInfo();
    server.Reply(Command::GetRoomInfo);
    Clock::Advance(0);
    EXPECT_EQ(room->GetName(), u"Room");

    room->RequestRoomInfo();
    GetRoomInfoRsp reply;
    RoomInfo& info = *reply.add_room_infos();
    info.set_room_id(roomId);
    server.Reply(Command::GetRoomInfo, reply);
    Clock::Advance(0);
    EXPECT_EQ(room->GetName(), u"Room");
    EXPECT_EQ(room->GetUserCount(), 5u);

    room->RequestRoomInfo();
    info.mutable_room_info()->set_name("New");
    info.mutable_room_info()->set_value_2(6);
    server.Reply(Command::GetRoomInfo, reply);
    Clock::Advance(0);
    EXPECT_EQ(room->GetName(), u"New");
    EXPECT_EQ(room->GetUserCount(), 6u);
}

TEST_F(RoomStateTest, BeatsAtTheServersPace)
{
    Enter();
    const auto beats = [this](uint64_t milliseconds)
    {
        const size_t before = server.Count(Command::Heartbeat);
        Clock::Advance(milliseconds);
        return server.Count(Command::Heartbeat) - before;
    };
    HeartbeatRsp news;
    news.set_user_count(9);
    news.set_male_waiting_seq(0);
    news.set_female_waiting_seq(0);
    news.set_dating_seq(0);
    news.set_state(HEARTBEAT_STATE_0);
    news.set_heartbeat_time(20);

    EXPECT_EQ(beats(4999), 0u);
    EXPECT_EQ(beats(1), 1u);
    // The answer is late by 300 ms; the next beat is not.
    EXPECT_EQ(beats(300), 0u);
    server.Reply(Command::Heartbeat, news);
    EXPECT_EQ(beats(19699), 0u);
    EXPECT_EQ(room->GetUserCount(), 9u);
    EXPECT_EQ(beats(1), 1u);
    // An interval of 0 means a second, and an error changes nothing.
    news.set_heartbeat_time(0);
    server.Reply(Command::Heartbeat, news);
    EXPECT_EQ(beats(1000), 1u);
    server.Reply(Command::Heartbeat, {}, ErrorCode::NetworkError);
    EXPECT_EQ(beats(1000), 1u);
    // News that comes unasked counts like an answer.
    HeartbeatPush push;
    *push.mutable_heartbeat_rsp() = news;
    push.mutable_heartbeat_rsp()->set_user_count(10);
    server.Push(Push::Heartbeat, push);
    EXPECT_EQ(beats(999), 0u);
    EXPECT_EQ(room->GetUserCount(), 10u);
    EXPECT_EQ(beats(1), 1u);

    room->Exit();
    server.Reply(Command::Heartbeat, news);
    EXPECT_EQ(beats(9000), 0u);
    EXPECT_EQ(room->GetUserCount(), 10u);
}
