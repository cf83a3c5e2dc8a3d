#include "Platform/Core/EventSource.h"
#include "Tests/VUdod_old/RoomMgr/RoomTest.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Protocol/host.pb.h"
#include "VUdod_old/Protocol/push.pb.h"

#include <gmock/gmock.h>

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
class DatingListTest : public InRoomTest
{
protected:
    DatingListTest() : InRoomTest(WithSeats(1))
    {
        m_events->OnDatingListChange = [this](IZRDatingList*) { m_seen.push_back("list"); };
        m_events->OnDatingStageNoChange = [this](IZRDatingList*, ZRDatingStage stage)
        { m_seen.push_back("stage " + std::to_string(uint32_t(stage))); };
        m_events.SetEvtSrc(seats);
    }

    // A host seat and two seats in each row, all of them empty.
    static EnterRoomRsp WithSeats(uint32_t seq)
    {
        auto welcome = Welcome();
        *welcome.mutable_dating_info() = Seats(seq);
        return welcome;
    }
    static EssentialDatingInfo Seats(uint32_t seq)
    {
        EssentialDatingInfo info;
        info.set_seq(seq);
        for (int32_t no = 0; no <= 4; ++no)
        {
            VipUser& seat = *info.add_vip_users();
            seat.set_seat_type(no == 0   ? SEAT_TYPE_HOST
                               : no <= 2 ? SEAT_TYPE_MALE_VIP
                                         : SEAT_TYPE_FEMALE_VIP);
            seat.set_seat_no(no);
        }
        return info;
    }

    void Push(const EssentialDatingInfo& info, uint32_t room = roomId)
    {
        DatingInfoPush push;
        push.set_room_id(room);
        *push.mutable_dating_info() = info;
        server.Push(Push::DatingInfo, push);
        Clock::Advance(0);
    }

    void Listen(IZRSeat* seat)
    {
        m_seatEvents->OnUserChange = [this](IZRSeat*, IZRUser* user)
        { m_seen.push_back("user " + std::to_string(user ? user->GetUid() : 0)); };
        m_seatEvents->OnLoverChange = [this](IZRSeat*, uint64_t uid)
        { m_seen.push_back("lover " + std::to_string(uid)); };
        m_seatEvents->OnDatingLevelChange = [this](IZRSeat*, uint32_t level, const ZRHatContribInfos& hats)
        { m_seen.push_back("level " + std::to_string(level) + " of " + std::to_string(hats.size())); };
        m_seatEvents->OnFourLevelHatShow = [this](bool show)
        { m_seen.push_back(show ? "hat on" : "hat off"); };
        m_seatEvents.SetEvtSrc(seat, true);
    }
    std::vector<std::string> Take() { return std::exchange(m_seen, {}); }

    const ComPtr<IZRDatingList> seats = room->GetDatingList();

private:
    std::vector<std::string> m_seen;
    EventSink<IZRDatingListEvt> m_events;
    EventSink<IZRSeatEvt> m_seatEvents;
};
} // namespace

TEST_F(DatingListTest, CountsMenFirst)
{
    EXPECT_EQ(seats->GetSeatCount(ZRSeatType::Female), 2u);
    EXPECT_EQ(seats->GetVipSeatCount(), 4u);
    EXPECT_EQ(seats->GetVipSeat(2)->GetId(), 3u);
    EXPECT_EQ(seats->GetVipSeat(4), nullptr);
    EXPECT_EQ(seats->GetSeat(ZRSeatType::Male, 2), nullptr);
    EXPECT_EQ(seats->GetSeat(ZRSeatType(0), 0), nullptr);
    EXPECT_EQ(seats->GetHostSeat()->GetSeatType(), ZRSeatType::Host);
    EXPECT_EQ(seats->GetAllSeats().size(), 5u);
    EXPECT_EQ(seats->GetAllSeats()[4].Get(), seats->GetHostSeat().Get());
}

TEST_F(DatingListTest, TellsWhatHasChangedOnASeat)
{
    const auto seat = seats->GetVipSeat(0);
    Listen(seat);
    auto info = Seats(2);
    VipUser& guest = *info.mutable_vip_users(1);
    guest.set_uid(50);
    guest.set_love_uid(60);
    guest.set_mic_status(true);
    guest.set_dating_level_new(400);
    info.add_male_contributors()->set_name("甲");
    info.set_dating_stage(STAGE_SELECT);
    Push(info);
    EXPECT_THAT(Take(), ElementsAre("user 50", "lover 60", "level 400 of 1", "list", "stage 2"));
    EXPECT_EQ(seat->GetHatContribInfos()[0]->GetName(), u"甲");
    EXPECT_TRUE(seats->IsUserOnAudioSeat(50));

    // Old news, and news of another room, changes nothing.
    Push(Seats(2));
    Push(Seats(9), roomId + 1);
    EXPECT_THAT(Take(), IsEmpty());

    // Somebody else with the same choice; the contributors stay when none are named.
    info.set_seq(3);
    info.clear_male_contributors();
    guest.set_uid(51);
    guest.set_mic_status(false);
    Push(info);
    EXPECT_THAT(Take(), ElementsAre("lover 0", "user 51", "lover 60", "level 400 of 1", "list"));
    EXPECT_FALSE(seats->IsUserOnAudioSeat(51));

    // The user now has two seats, and it is enough that one of them may be heard.
    info.set_seq(4);
    info.mutable_vip_users(0)->set_uid(51);
    info.mutable_vip_users(0)->set_mic_status(true);
    Push(info);
    EXPECT_TRUE(seats->IsUserOnAudioSeat(51));
    Take();

    // An empty seat has no user.
    Push(Seats(5));
    EXPECT_THAT(Take(), ElementsAre("lover 0", "user 0", "level 0 of 1", "list"));
    EXPECT_EQ(seat->GetUser(), nullptr);
    EXPECT_FALSE(seats->IsUserOnAudioSeat(0));
}

// A listener that opens a window lets newer news in before the older has been taken over.
TEST_F(DatingListTest, NeverPutsOldNewsOverNew)
{
    EventSink<IZRSeatEvt> events;
    events->OnUserChange = [&](IZRSeat*, IZRUser*)
    {
        events.ResetEvtSrc();
        auto newer = Seats(3);
        newer.mutable_vip_users(4)->set_uid(3);
        newer.set_dating_stage(STAGE_RESULT);
        Query<IZRDatingListModify>(seats)->ApplyEssentialDatingInfo(newer);
    };
    events.SetEvtSrc(seats->GetHostSeat());
    auto older = Seats(2);
    older.mutable_vip_users(0)->set_uid(1);
    older.mutable_vip_users(4)->set_uid(2);
    older.set_dating_stage(STAGE_SELECT);
    Push(older);
    EXPECT_EQ(seats->GetHostSeat()->GetUser(), nullptr);
    EXPECT_EQ(seats->GetVipSeat(3)->GetUser()->GetUid(), 3u);
    EXPECT_EQ(seats->GetDatingStageNo(), ZRDatingStage::ShowResult);
}

TEST_F(DatingListTest, OpensAndClosesTheVoicesOfThoseOnSeats)
{
    const auto isOpen = [](uint64_t uid)
    { return ZRUtil::AV::GetUserAudioLogic(roomId, uid)->IsMultiTypeStateOn(AudioState::VoiceOpen); };
    auto info = Seats(2);
    for (const int i : {1, 2})
        info.mutable_vip_users(i)->set_mic_status(true);
    info.mutable_vip_users(1)->set_uid(50);
    info.mutable_vip_users(2)->set_uid(self);
    Push(info);
    EXPECT_TRUE(isOpen(50));
    EXPECT_TRUE(isOpen(self));
    const auto former = ZRUtil::AV::GetUserAudioLogic(roomId, 50);
    info.set_seq(3);
    info.mutable_vip_users(1)->set_uid(51);
    info.mutable_vip_users(2)->set_mic_status(false);
    Push(info);
    EXPECT_FALSE(former->IsMultiTypeStateOn(AudioState::VoiceOpen));
    EXPECT_TRUE(isOpen(51));
    EXPECT_FALSE(isOpen(self));

    const auto moving = ZRUtil::AV::GetUserAudioLogic(roomId, 51);
    info.set_seq(4);
    info.mutable_vip_users(0)->set_uid(51);
    info.mutable_vip_users(0)->set_mic_status(true);
    info.mutable_vip_users(1)->set_uid(0);
    info.mutable_vip_users(1)->set_mic_status(false);
    Push(info);
    EXPECT_TRUE(moving->IsMultiTypeStateOn(AudioState::VoiceOpen)) << "another seat keeps the voice";
}

TEST_F(DatingListTest, FetchesWhatAHeartbeatSaysIsNew)
{
    const auto countAfter = [&](uint32_t seq)
    {
        auto news = NoNews();
        news.set_dating_seq(seq);
        Beat(news);
        return server.Count(Command::GetEssentialDatingInfo);
    };
    EXPECT_EQ(countAfter(1), 0u);
    EXPECT_EQ(countAfter(2), 1u);
    EXPECT_EQ(countAfter(3), 1u);
    server.Reply(Command::GetEssentialDatingInfo, {}, 5);
    EXPECT_EQ(countAfter(3), 1u) << "not at once after a refusal";
    Clock::Advance(1000);
    EXPECT_EQ(countAfter(3), 2u);
    GetEssentialDatingInfoRsp reply;
    *reply.mutable_dating_info() = Seats(3);
    server.Reply(Command::GetEssentialDatingInfo, reply);
    EXPECT_EQ(countAfter(3), 2u);
}

// The game serves all rooms, and the user may be in another one by now.
TEST_F(DatingListTest, DoesNotTouchTheScreenOnceTheRoomIsLeft)
{
    const auto game = Util::Core::GetService<IZRTruthActGameMgr>();
    auto news = NoNews();
    news.set_dating_seq(2);
    Beat(news);
    room->Exit();
    server.Reply(Command::ExitRoom);
    Clock::Advance(0);
    GetEssentialDatingInfoRsp late;
    *late.mutable_dating_info() = Seats(2);
    late.mutable_dating_info()->set_game_model(MODEL_TRUTH);
    server.Reply(Command::GetEssentialDatingInfo, late);
    Clock::Advance(0);
    EXPECT_EQ(game->GetScreenMode(), ZRTruthScreenMode::Dating);

    Enter(WithSeats(2));
    EXPECT_EQ(game->GetScreenMode(), ZRTruthScreenMode::Truth);
}

TEST_F(DatingListTest, ShowsTheLeadingHatsInTurn)
{
    Listen(seats->GetVipSeat(1));
    EventSink<IZRSeatEvt> woman;
    std::vector<bool> shown;
    woman->OnFourLevelHatShow = [&](bool show) { shown.push_back(show); };
    woman.SetEvtSrc(seats->GetVipSeat(2));
    auto info = Seats(2);
    info.mutable_vip_users(2)->set_dating_level_new(100);
    info.mutable_vip_users(3)->set_dating_level_new(400);
    Push(info);
    Take();
    Clock::Advance(7500);
    EXPECT_THAT(Take(), ElementsAre("hat on", "hat off", "hat on"));
    EXPECT_THAT(shown, ElementsAre(false, true, false));
}
