#include "Tests/ZRMain_old/App/Plugin/VipSeats/SeatsTest.h"

#include "Platform/Core/StringTable.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRAdoreMgr.h"

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
// Likes that the test answers.
struct Adores final : ComClass<IZRAdoreMgr, IEventSrcImpl<IZRAdoreMgrEvt>>
{
    Adores() { last = this; }
    void AddAdore(ZRAdoreType type, uint64_t uid) override
    {
        sent.push_back(std::to_string(int(type)) + " to " + std::to_string(uid));
    }
    void CheckMakeFriendsPermission(uint64_t) override {}
    void Allow(uint64_t uid)
    {
        Fire(&IZRAdoreMgrEvt::OnCheckMakeFriendsPermissionResult, this,
             ZRMakeFriendsPermissionInfo{.uid = uid, .canLike = true, .canSuperLike = true});
    }
    void Answer(ZRAdoreType type, uint64_t uid, uint32_t code)
    {
        Fire(&IZRAdoreMgrEvt::OnSendAdoreResult, this, type, uid, code);
    }

    static inline Adores* last = nullptr;
    std::vector<std::string> sent;
};

class UserBriefTest : public SeatsTest
{
protected:
    UserBriefTest()
    {
        Seat(2001, "Adam", 1);
        Seat(2005, "Eve", 5);
    }

    void OfferLikes()
    {
        host.platform->AddClass(IZRAdoreMgr::clsid,
                                [] { return Query<IUnknown>(static_cast<IZRAdoreMgr*>(Make<Adores>())); });
    }
    ComPtr<IQVElement> HeadOf(std::u16string_view seat) { return Find(seat)->FindByName(u"head"); }
    void RestOn(std::u16string_view seat)
    {
        person.Move(POINT{600, 20});
        Turn(1000);
        person.Move(HeadOf(seat));
        Turn(1000);
    }
    // Whom the panel shows; "" while it is hidden.
    std::string Shown()
    {
        const auto panel = Find(u"UserBriefCtrl");
        return panel && !panel->IsHidden()
                   ? Util::Convert::Utf8FromWS(panel->FindByName<IQVLabel>(u"name")->GetText())
                   : "";
    }
};
} // namespace

TEST_F(UserBriefTest, ComesUpOverTheHeadThatThePointerRestsOn)
{
    Enter();
    RestOn(u"seat_1_1");
    EXPECT_EQ(Shown(), "") << "nobody sits there";
    RestOn(u"seat_1_0");
    EXPECT_EQ(Shown(), "Adam");
    const RECT head = HeadOf(u"UserBriefCtrl")->GetScreenRect();
    const RECT covered = HeadOf(u"seat_1_0")->GetScreenRect();
    EXPECT_EQ(head.left + head.right, covered.left + covered.right);
    EXPECT_EQ(head.top + head.bottom, covered.top + covered.bottom);
    LeavePicture("Seats-brief-panel");

    person.Click(HeadOf(u"UserBriefCtrl"));
    EXPECT_THAT(std::exchange(Profiles::shown, {}), ElementsAre(2001));
    person.Move(POINT{600, 20});
    Turn(200);
    EXPECT_EQ(Shown(), "");
    RestOn(u"seat_2_0");
    EXPECT_EQ(Shown(), "Eve");
    serverRoom.StandUp(2005);
    Turn();
    EXPECT_EQ(Shown(), "");

    RestOn(u"seat_1_0");
    person.RightClick(HeadOf(u"UserBriefCtrl"));
    EXPECT_EQ(Shown(), "");
    EXPECT_TRUE(person.GetPopup()) << "the menu";
    LeavePicture("Seats-menu");
}

TEST_F(UserBriefTest, GuestsWhoAreChoosingSeeNobodys)
{
    roomServer.Enter(me, serverRoom);
    serverRoom.Sit(self, 2);
    serverRoom.SetStage(STAGE_INTRO);
    Enter();
    RestOn(u"seat_1_1");
    EXPECT_EQ(Shown(), "") << "the own seat";
    RestOn(u"seat_2_0");
    EXPECT_EQ(Shown(), "Eve");
    serverRoom.SetStage(STAGE_SELECT);
    Turn();
    EXPECT_EQ(Shown(), "");
    RestOn(u"seat_2_0");
    EXPECT_EQ(Shown(), "");
}

TEST_F(UserBriefTest, TheAudienceSeesThemWhileTheGuestsChoose)
{
    serverRoom.SetStage(STAGE_SELECT);
    Enter();
    RestOn(u"seat_2_0");
    EXPECT_EQ(Shown(), "Eve");
}

TEST_F(UserBriefTest, TheHostSwitchesTheVoiceWhereThePanelCoversTheSeatsSwitch)
{
    serverRoom.SetRole(me, USER_TYPE_ADMIN);
    roomServer.Enter(me, serverRoom);
    serverRoom.Sit(self, 0);
    Enter();
    RestOn(u"seat_1_0");
    const auto mark = Find(u"UserBriefCtrl")->FindByName(u"micAuth");
    ASSERT_TRUE(mark);
    EXPECT_TRUE(mark->IsHidden());
    person.Click(Find(u"seat_1_0")->FindByName(u"micLocker"));
    Turn();
    EXPECT_TRUE(serverRoom.SeatOf(2001)->mic_status());
    EXPECT_EQ(Shown(), "Adam");
    EXPECT_FALSE(mark->IsHidden());
    EXPECT_THAT(std::exchange(Profiles::shown, {}), IsEmpty());
}

TEST_F(UserBriefTest, FollowsTheHostsSeatAfterAGuests)
{
    Seat(hostUid, "Ann", 0);
    Enter();
    RestOn(u"seat_1_0");
    RestOn(u"HostSeat");
    Seat(2009, "Fay", 0);
    serverRoom.SetVoice(2009, true);
    Turn();
    EXPECT_FALSE(Find(u"UserBriefCtrl")->FindByName(u"micAuth")->IsHidden());
}

TEST_F(UserBriefTest, ShowsWhoGaveTheHat)
{
    HttpReceiver pictures;
    KZSetString(u"URL_UserHead", u"platform", pictures.Url("/"));
    Enter();
    PushSeats(
        [](EssentialDatingInfo& seats)
        {
            seats.mutable_vip_users(1)->set_dating_level_new(101);
            ContributionInfo& giver = *seats.add_male_contributors();
            giver.set_uid(3003);
            giver.set_contribution(5);
            giver.set_name("giver");
        });
    RestOn(u"seat_1_0");
    person.Move(Find(u"hat_head0"));
    Turn(1000);
    EXPECT_EQ(person.GetTooltip(), u"贡献值：5星豆");
    EXPECT_TRUE(Find(u"hat_head1")->IsHidden());
    LeavePicture("Seats-brief-panel-givers");
    const auto isForGiver = [](const auto& request) { return request.head.starts_with("GET /giver/40 "); };
    EXPECT_TRUE(TurnUntil(loop, [&] { return std::ranges::any_of(pictures.Requests(), isForGiver); }));
    person.Click(u"hat_head0");
    EXPECT_THAT(std::exchange(Profiles::shown, {}), ElementsAre(3003));
}

TEST_F(UserBriefTest, ALikeGoesToTheOneWhoWasShown)
{
    OfferLikes();
    Enter();
    RestOn(u"seat_2_0");
    const auto free = Find(u"freeAdoreBtn");
    const auto paid = Find(u"payAdoreBtn");
    Adores& adores = *Adores::last;
    EXPECT_FALSE(free->IsHidden());
    adores.Allow(2001);
    EXPECT_FALSE(free->IsEnabled()) << "an answer about somebody else";
    adores.Allow(2005);
    EXPECT_TRUE(free->IsEnabled());

    person.Click(paid);
    EXPECT_EQ(TakeBoxes().size(), 1u);
    EXPECT_THAT(adores.sent, IsEmpty()) << "not confirmed";
    boxAnswers = {{MessageBoxResult::FirstButton, true}};
    person.Click(paid);
    person.Click(free);
    EXPECT_THAT(std::exchange(adores.sent, {}), ElementsAre("2 to 2005", "1 to 2005"));
    EXPECT_FALSE(paid->IsEnabled());
    TakeBoxes();
    adores.Answer(ZRAdoreType::Free, 2005, ErrorCode::AdoreLimit);
    EXPECT_FALSE(free->IsEnabled());
    adores.Answer(ZRAdoreType::Paid, 2005, ErrorCode::BalanceTooLow);
    EXPECT_TRUE(paid->IsEnabled());
    EXPECT_EQ(TakeBoxes().size(), 2u);

    RestOn(u"seat_1_0");
    adores.Answer(ZRAdoreType::Paid, 2005, ErrorCode::TimeOut);
    EXPECT_FALSE(paid->IsEnabled()) << "a late answer about somebody else";
    adores.Allow(2001);
    TakeBoxes();
    person.Click(paid);
    EXPECT_THAT(TakeBoxes(), IsEmpty()) << "the user did not want to be asked again";
    EXPECT_THAT(adores.sent, ElementsAre("2 to 2001"));
}

TEST_F(UserBriefTest, WhatIsPaidGoesToTheOneWhoWasShownWhenTheQuestionCame)
{
    OfferLikes();
    Enter();
    RestOn(u"seat_2_0");
    Adores::last->Allow(2005);
    host.messageBoxes->answer = [this](IQVStandardWin&)
    {
        serverRoom.StandUp(2005);
        Seat(2006, "Ida", 5);
        Turn();
        return HostMessageBoxes::Answer{MessageBoxResult::FirstButton};
    };
    person.Click(u"payAdoreBtn");
    EXPECT_THAT(Adores::last->sent, ElementsAre("2 to 2005"));
}

TEST_F(UserBriefTest, HidesWhatTheRoomDoesNotOffer)
{
    Enter();
    RestOn(u"seat_2_0");
    EXPECT_EQ(Shown(), "Eve");
    for (const auto name : {u"freeAdoreBtn", u"payAdoreBtn", u"LiveOnFlickBtn", u"hatPanel"})
        EXPECT_TRUE(Find(name)->IsHidden()) << Util::Convert::Utf8FromWS(name);
}
