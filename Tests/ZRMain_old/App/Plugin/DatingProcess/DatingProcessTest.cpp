#include "ZRMain_old/App/Plugin/DatingProcess/ZRDatingProcess.h"

#include "Tests/Fixtures/HostTest.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "ZRMain_old/Module.h"

#include <gmock/gmock.h>

using namespace mavu::love;
using testing::ElementsAre;

namespace
{
// A date that the server holds, followed by the client of a user in the room.
class DatingProcessTest : public HostTest
{
protected:
    static constexpr uint64_t self = 1001;

    DatingProcessTest() : HostTest(DllGetClassObject)
    {
        server.behind = &roomServer;
        for (const auto& [uid, name, gender] :
             {std::tuple(2001, "Host", GENDER_FEMALE), std::tuple(2002, "Adam", GENDER_MALE),
              std::tuple(2003, "Berta", GENDER_FEMALE), std::tuple(2004, "Carl", GENDER_MALE)})
            roomServer.Enter(roomServer.AddUser(uid, name, gender), room);
        roomServer.AddUser(self, "Self", GENDER_MALE);

        process->SetFireMode(true, false);
        m_events->OnDatingStageChange = [this](IZRDatingProcess*, ZRDatingStage stage, IZRDatingStage* object)
        {
            events.push_back("stage " + std::to_string(int(stage)));
            m_choosing.SetEvtSrc(nullptr, true);
            m_result.SetEvtSrc(nullptr, true);
            m_intro.SetEvtSrc(nullptr, true);
            if (Query<IZRStageChooseLover>(object))
                m_choosing.SetEvtSrc(object);
            else if (Query<IZRStageShowResult>(object))
                m_result.SetEvtSrc(object);
            else if (Query<IZRStageSelfIntro>(object))
                m_intro.SetEvtSrc(object);
        };
        m_events->OnSelfVipSeatChange = [this](IZRSeat* seat, IZRSeat* old)
        { events.push_back("self " + Number(old) + ">" + Number(seat)); };
        m_events->OnHostChanged = [this](IZRDatingProcess*, IZRUser* user)
        { events.push_back("host " + std::to_string(user ? user->GetUid() : 0)); };
        m_choosing->OnLoverChoiceChange = [this](IZRSeat* seat, bool has)
        { events.push_back(Number(seat) + (has ? " has chosen" : " has not")); };
        m_choosing->OnSelfChoiceChange = [this](IZRSeat* now, IZRSeat* old)
        { events.push_back("I choose " + Number(now) + ", not " + Number(old)); };
        m_result->OnLoverChoiceChange = [this](IZRSeat* seat, IZRSeat* chosen, bool isPair)
        { events.push_back(Number(seat) + (isPair ? "=" : ">") + Number(chosen)); };
        m_intro->OnSelfIntroVipChange = [this](ZRSelfIntroState state, IZRSeat* first, IZRSeat* second) {
            events.push_back("speaking " + std::to_string(int(state)) + ": " + Number(first) + " " +
                             Number(second));
        };

        kernelRoom->Enter(0, 0, 0);
        Turn();
    }

    // The client follows the room from here on.
    void Follow()
    {
        Turn();
        m_events.SetEvtSrc(static_cast<IZRDatingProcess*>(process));
        ASSERT_TRUE(process->SetRoom(kernelRoom));
        Turn();
    }

    void FollowAsAdmin()
    {
        room.SetRole(*roomServer.FindUser(self), USER_TYPE_ADMIN);
        kernelRoom->Exit();
        Turn();
        kernelRoom->Enter(0, 0, 0);
        Follow();
    }

    std::vector<std::string> Take()
    {
        Turn();
        return std::exchange(events, {});
    }

    static void Turn() { Clock::Advance(10); }
    static std::string Number(IZRSeat* seat) { return seat ? std::to_string(seat->GetId()) : "-"; }

    Server::Room& room = roomServer.AddRoom({.id = 10888, .showNo = 888, .name = "Room"});
    const ComPtr<IZRRoom> kernelRoom = Util::Core::GetService<IZRRoomMgr>()->GetRoomByShowNo(888);
    ComPtr<ZRDatingProcess> process = Make<ZRDatingProcess>();
    std::vector<std::string> events;

private:
    EventSink<IZRDatingProcessEvt> m_events;
    EventSink<IZRStageChooseLoverEvt> m_choosing;
    EventSink<IZRStageShowResultEvt> m_result;
    EventSink<IZRStageSelfIntroEvt> m_intro;
};
} // namespace

TEST_F(DatingProcessTest, LeadsAGuestThroughADate)
{
    room.Sit(2001, 0);
    room.Sit(2002, 1);
    room.Sit(2003, 5);
    Follow();
    EXPECT_THAT(Take(), ElementsAre("stage 0", "host 2001"));

    room.Sit(self, 2);
    EXPECT_THAT(Take(), ElementsAre("self ->2"));

    room.SetStage(STAGE_INTRO);
    room.SetVoice(2002, true);
    room.SetVoice(2003, true);
    EXPECT_EQ(Take().back(), "speaking 2: 1 5");
    room.SetVoice(2002, false);
    room.SetVoice(self, true);
    EXPECT_EQ(Take().back(), "speaking 2: 2 5");
    room.SetVoice(2003, false);
    EXPECT_EQ(Take().back(), "speaking 1: 2 -") << "the own introduction";

    room.SetStage(STAGE_SELECT);
    room.SetLover(2003, self);
    EXPECT_THAT(Take(), testing::Contains("5 has chosen"));

    std::vector<uint32_t> results;
    SinkPtr<IZRActionEvt> callback;
    callback->OnActionResult = [&](IZRAction*, int32_t, uint32_t code, std::u16string_view)
    { results.push_back(code); };
    EXPECT_EQ(process->GetVipAction()->ChooseLover(2003, callback), S_OK);
    EXPECT_THAT(Take(), ElementsAre("I choose 5, not -", "2 has chosen"));
    EXPECT_THAT(results, ElementsAre(0u));
    EXPECT_EQ(Number(Query<IZRStageChooseLover>(process->GetDatingStage())->GetSelfChoice()), "5");

    room.SetStage(STAGE_RESULT);
    EXPECT_THAT(Take(), ElementsAre("2 has not", "5 has not", "stage 3", "2=5", "2=5", "5=2"));
    EXPECT_EQ(process->GetDatingStage()->GetStageNo(), 2);

    room.StandUp(self);
    EXPECT_THAT(Take(), testing::Contains("self 2>-"));

    room.SetStage(STAGE_SELECT);
    room.Sit(self, 2);
    room.SetLover(self, 2003);
    Take();
    room.StandUp(self);
    EXPECT_THAT(Take(), testing::Contains(testing::StartsWith("I choose -")));
}

TEST_F(DatingProcessTest, HearsAGuestWhoHasChangedSeats)
{
    room.Sit(2002, 2);
    room.SetStage(STAGE_INTRO);
    Follow();
    room.Sit(2002, 1);
    room.SetVoice(2002, true);
    EXPECT_THAT(Take(), testing::Contains("speaking 1: 1 -"));
    EXPECT_TRUE(kernelRoom->GetDatingList()->GetVipSeat(0)->GetAudioLogic()->IsMultiTypeStateOn(
        AudioState::VoiceOpen));
    room.SetVoice(2002, false);
    EXPECT_THAT(Take(), testing::Contains("speaking 0: - -"));
    room.SetVoice(2002, true);
    Take();
    room.StandUp(2002);
    EXPECT_THAT(Take(), testing::Contains("speaking 0: - -"));
}

TEST_F(DatingProcessTest, WhoHasNoMicrophoneSaysSoInTheQueue)
{
    Follow();
    for (const uint32_t micFlag : {1, 0})
    {
        process->GetVipAction()->JoinWaiting(nullptr);
        Turn();
        EXPECT_EQ(server.Asked<EditWaitingReq>(Command::JoinWaiting).mic_flag(), micFlag);
        host.settings.microphones.clear();
        host.audio->TellDevicesChanged();
    }
}

// One message seats the lover and tells the choice, and the chooser's seat comes first in it.
TEST_F(DatingProcessTest, MarksAChoiceWhoseLoverIsSeatedByTheSameNews)
{
    room.Sit(2002, 1);
    room.Sit(2003, 5);
    room.SetStage(STAGE_RESULT);
    Follow();
    Take();
    room.StandUp(2003);
    Take();
    room.Sit(2003, 6);
    room.SetLover(2002, 2003);
    EXPECT_THAT(Take(), ElementsAre("1>6"));
    room.Sit(2003, 7);
    room.SetLover(2002, 2003);
    EXPECT_THAT(Take(), ElementsAre("1>7"));
}

TEST_F(DatingProcessTest, TellsTheRowsApartWhenBothCountFromOne)
{
    // The man on seat 1 and the woman on seat 1; he speaks, and has chosen her.
    room.Sit(2002, 1);
    room.SetVoice(2002, true);
    room.SetLover(2002, 2003);
    Turn();
    DatingInfoPush push;
    push.set_room_id(10888);
    EssentialDatingInfo& info = *push.mutable_dating_info() = room.Dating();
    info.mutable_vip_users(5)->set_seat_no(1);
    info.mutable_vip_users(5)->set_uid(2003);
    const auto begin = [&](DATING_STAGE stage)
    {
        info.set_seq(info.seq() + 1);
        info.set_dating_stage(stage);
        server.Push(Push::DatingInfo, push);
        Turn();
        return process->GetDatingStage();
    };
    begin(STAGE_UNSTARTED);
    Follow();
    const auto man = ZRUtil::Kernel::FindSeatByUid(kernelRoom, 2002);
    const auto woman = ZRUtil::Kernel::FindSeatByUid(kernelRoom, 2003);

    EXPECT_THAT(Query<IZRStageSelfIntro>(begin(STAGE_INTRO))->GetSpeakingSeats(), ElementsAre(man));
    const auto choosing = Query<IZRStageChooseLover>(begin(STAGE_SELECT));
    EXPECT_TRUE(choosing->HasChoice(man));
    EXPECT_FALSE(choosing->HasChoice(woman));
    const auto result = Query<IZRStageShowResult>(begin(STAGE_RESULT));
    EXPECT_EQ(result->GetLoverSeat(man).first.Get(), woman.Get());
    EXPECT_FALSE(result->GetLoverSeat(woman).first);
}

TEST_F(DatingProcessTest, ShowsTheChoicesToTheHostAlone)
{
    FollowAsAdmin();
    Take();

    const auto host = process->GetHostAction();
    ASSERT_TRUE(host);
    const size_t asked = server.Count(Command::GetWaitingList);
    roomServer.Refuse(Command::JoinHost, ErrorCode::NoAuth);
    host->JoinHost(self, nullptr);
    Turn();
    EXPECT_EQ(server.Count(Command::GetWaitingList), asked + 1) << "the refusal may come from a change there";
    roomServer.Refuse(Command::JoinHost, 0);
    EXPECT_EQ(host->JoinHost(self, nullptr), S_OK);
    EXPECT_THAT(Take(), testing::Contains("host 1001"));
    Clock::Advance(1000);
    EXPECT_TRUE(room.SeatOf(self)->mic_status()) << "a host is heard";
    room.Sit(2002, 1);
    room.Sit(2003, 5);
    host->NextDatingStage(nullptr);
    Turn();
    host->NextDatingStage(nullptr);
    Turn();
    EXPECT_TRUE(Query<IZRStageShowResult>(process->GetDatingStage()));
    Take();
    room.SetLover(2002, 2003);
    EXPECT_THAT(Take(), ElementsAre("1>5"));
    room.Sit(2004, 2);
    room.SetLover(2003, 2002);
    EXPECT_THAT(Take(), ElementsAre("1=5", "5=1"));
    room.SetLover(2003, 2004);
    EXPECT_THAT(Take(), ElementsAre("1>5", "5>2")) << "the pair has ended";

    host->QuitHost(self, nullptr);
    EXPECT_THAT(Take(), testing::Contains("host 0"));
}

TEST_F(DatingProcessTest, AHostIsHeardThoughTheFirstRequestsFailAndNotAgainstTheOwnWill)
{
    FollowAsAdmin();
    const auto isHeard = [this] { return room.SeatOf(self)->mic_status(); };
    roomServer.Refuse(Command::SetMicStatus, ErrorCode::NoAuth);
    process->GetHostAction()->JoinHost(self, nullptr);
    Clock::Advance(4000);
    EXPECT_FALSE(isHeard());
    roomServer.Refuse(Command::SetMicStatus, 0);
    for (int second = 0; second < 20 && !isHeard(); ++second)
        Clock::Advance(1000);
    EXPECT_TRUE(isHeard());

    process->GetHostAction()->CloseVoiceByUid(self, nullptr);
    Clock::Advance(60'000);
    EXPECT_FALSE(isHeard());
}

TEST_F(DatingProcessTest, RefusesWhatTheRoleDoesNotAllow)
{
    Follow();
    EXPECT_FALSE(process->GetHostAction());
    const auto guest = process->GetVipAction();
    EXPECT_EQ(guest->ChooseLover(0, nullptr), E_FAIL);

    EventSink<IZRActionEvt> results;
    uint32_t code = 0;
    results->OnActionResult = [&](IZRAction*, int32_t, uint32_t result, std::u16string_view)
    { code = result; };
    results.SetEvtSrc(guest);
    guest->RemoveWaiting(2002, nullptr);
    Turn();
    EXPECT_NE(code, 0u);

    server.Hold(Command::JoinWaiting);
    guest->JoinWaiting(nullptr);
    Clock::Advance(20'000);
    EXPECT_EQ(code, ErrorCode::TimeOut);

    const auto references = [&] { return guest->AddRef(), guest->Release(); };
    const uint32_t idle = references();
    guest->JoinWaiting(nullptr);
    host.AnnounceExit();
    EXPECT_EQ(references(), idle) << "a request that is open at the exit does not keep its action";
}

TEST_F(DatingProcessTest, KeepsTheSoundUpWhileTheUserIsInTheRoom)
{
    Follow();
    const auto sound = ZRUtil::AV::GetRoomAVSession(10888);
    ASSERT_TRUE(sound);
    Clock::Advance(1000);
    EXPECT_EQ(sound->GetState(), ZRRoomAVSession::Up);

    AdminOperationPush removal;
    removal.set_op_type(OP_TYPE_KICK_OUT_ROOM);
    removal.set_room_id(10888);
    removal.set_uid(2002);
    removal.set_value_3(0);
    server.Push(Push::AdminOperation, removal);
    Turn();
    EXPECT_EQ(sound->GetState(), ZRRoomAVSession::Up) << "somebody else was removed";

    sound->Stop();
    Clock::Advance(9'000);
    EXPECT_EQ(sound->GetState(), ZRRoomAVSession::Down);
    Clock::Advance(2'000);
    EXPECT_EQ(sound->GetState(), ZRRoomAVSession::Up);

    kernelRoom->Exit();
    Clock::Advance(20'000);
    EXPECT_EQ(sound->GetState(), ZRRoomAVSession::Down);
}

TEST_F(DatingProcessTest, DiesWithItsLastHolderInEveryStage)
{
    room.Sit(2001, 0);
    room.Sit(2002, 1);
    for (const DATING_STAGE stage : {STAGE_UNSTARTED, STAGE_INTRO, STAGE_SELECT, STAGE_RESULT})
    {
        room.SetStage(stage);
        Turn();
        auto last = Make<ZRDatingProcess>();
        last->SetRoom(kernelRoom);
        EXPECT_EQ(last->Release(), 0u);
        last.Detach();
    }
    room.SetLover(2002, 2003);
    Turn();
}
