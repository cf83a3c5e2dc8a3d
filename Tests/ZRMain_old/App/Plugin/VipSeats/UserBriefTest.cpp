#include "Tests/ZRMain_old/App/Plugin/VipSeats/SeatsTest.h"

#include "Platform/Core/StringTable.h"
#include "Server/Features/Adore/AdoreFeature.h"
#include "Server/Features/LiveApp/LiveAppFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Fixtures/WhileModal.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
checkMakeFriendsPermissionRsq AllowEverything()
{
    checkMakeFriendsPermissionRsq answer;
    answer.set_value_1(0);
    answer.set_value_2(0);
    answer.set_to_love_value(0);
    answer.set_be_love_value(0);
    answer.set_make_friends_enabled(true);
    answer.set_love_enabled(1);
    answer.set_super_love_enabled(1);
    return answer;
}

class UserBriefTest : public SeatsTest
{
protected:
    UserBriefTest()
    {
        Seat(2001, "Adam", 1);
        Seat(2005, "Eve", 5);
    }

    // The likes that have been asked for since the last time.
    std::vector<std::string> TakeLikes()
    {
        Turn();
        std::vector<std::string> likes;
        for (; m_likes < server.Count(Command::AddUserAdore); ++m_likes)
        {
            const auto like = server.Asked<AddUserAdoreReq>(Command::AddUserAdore);
            likes.push_back(std::to_string(like.type()) + " to " + std::to_string(like.to_uid()));
        }
        return likes;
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

    size_t m_likes = 0;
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
    EXPECT_THAT(TakeCards(), ElementsAre(2001));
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
    EXPECT_THAT(TakeCards(), IsEmpty());
}

TEST_F(UserBriefTest, OffersNothingToTheHostsOwnSelfAndReportsWhoIsLookedAt)
{
    roomServer.Get<Server::LiveAppFeature>().Move(me);
    serverRoom.SetRole(me, USER_TYPE_ADMIN);
    roomServer.Enter(me, serverRoom);
    serverRoom.Sit(self, 0);
    Enter();
    log.Clear();
    RestOn(u"HostSeat");
    EXPECT_EQ(Shown(), "Self");
    for (const auto name : {u"LiveOnFlickBtn", u"sendPMButton", u"freeAdoreBtn", u"payAdoreBtn"})
        EXPECT_TRUE(Find(u"UserBriefCtrl")->FindByName(name)->IsHidden()) << Util::Convert::Utf8FromWS(name);
    EXPECT_THAT(log.Take("HostReports"), ElementsAre("click see_info 10888 4 4 "));
    RestOn(u"seat_1_0");
    EXPECT_THAT(log.Take("HostReports"),
                ElementsAre("mini_home_view lirio_migrate 0 0 0 ", "click see_info 10888 4 2 "));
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
    EXPECT_THAT(TakeCards(), ElementsAre(3003));
}

TEST_F(UserBriefTest, ALikeGoesToTheOneWhoWasShown)
{
    Enter();
    server.Hold(Command::AddUserAdore);
    server.Hold(Command::CheckMakeFriendsPermission);
    const auto allow = [&]
    {
        server.Reply(Command::CheckMakeFriendsPermission, AllowEverything());
        Turn();
    };
    const auto refuse = [&](uint32_t code)
    {
        server.Reply(Command::AddUserAdore, "", code);
        Turn();
    };
    RestOn(u"seat_1_0");
    RestOn(u"seat_2_0");
    const auto free = Find(u"freeAdoreBtn");
    const auto paid = Find(u"payAdoreBtn");
    EXPECT_FALSE(free->IsHidden());
    allow();
    EXPECT_FALSE(free->IsEnabled()) << "an answer about somebody else";
    allow();
    EXPECT_TRUE(free->IsEnabled());

    person.Click(paid);
    EXPECT_EQ(TakeBoxes().size(), 1u);
    EXPECT_THAT(TakeLikes(), IsEmpty()) << "not confirmed";
    person.Click(free);
    EXPECT_THAT(TakeLikes(), ElementsAre("1 to 2005"));
    refuse(ErrorCode::AdoreLimit);
    EXPECT_FALSE(free->IsEnabled());
    boxAnswers = {{MessageBoxResult::FirstButton, true}};
    person.Click(paid);
    EXPECT_THAT(TakeLikes(), ElementsAre("2 to 2005"));
    EXPECT_FALSE(paid->IsEnabled());
    refuse(ErrorCode::BalanceTooLow);
    EXPECT_TRUE(paid->IsEnabled());
    const std::string price = std::to_string(Server::AdoreFeature::superLikePrice);
    EXPECT_THAT(TakeBoxes(),
                ElementsAre("送喜欢失败，请稍后再试。", "送出超级喜欢会花费" + price + "星豆，确定送出吗？",
                            "送喜欢失败，您的余额已经不足，请充值之后再试。"));
    EXPECT_EQ(Util::Convert::Utf8FromWS(KZLoadString(u"PayAdoreNotice_GoldBean")),
              "送出超级喜欢会花费" + price + "金豆，确定送出吗？");

    Turn(500);
    person.Click(paid);
    EXPECT_THAT(TakeBoxes(), IsEmpty()) << "the user did not want to be asked again";
    EXPECT_THAT(TakeLikes(), ElementsAre("2 to 2005"));
    RestOn(u"seat_1_0");
    refuse(ErrorCode::TimeOut);
    EXPECT_FALSE(paid->IsEnabled()) << "a late answer about somebody else";
    allow();
    person.Click(paid);
    EXPECT_THAT(TakeLikes(), ElementsAre("2 to 2001"));
    refuse(ErrorCode::TimeOut);
    EXPECT_FALSE(paid->IsEnabled()) << "it may have been paid";
    allow();
    EXPECT_TRUE(paid->IsEnabled());
}

TEST_F(UserBriefTest, WhatIsPaidGoesToTheOneWhoWasShownWhenTheQuestionCame)
{
    Enter();
    RestOn(u"seat_2_0");
    server.Hold(Command::AddUserAdore);
    host.messageBoxes->answer = [this](IQVStandardWin&)
    {
        serverRoom.StandUp(2005);
        Seat(2006, "Ida", 5);
        Turn();
        return HostMessageBoxes::Answer{MessageBoxResult::FirstButton};
    };
    person.Click(u"payAdoreBtn");
    EXPECT_THAT(TakeLikes(), ElementsAre("2 to 2005"));
}

TEST_F(UserBriefTest, ALikeIsToldInABubbleThatFadesAndASuperLikeIsPaid)
{
    auto& wallets = roomServer.Get<Server::WalletFeature>();
    wallets.Credit(me, 25);
    me.profile.set_value_36(1);
    Enter();
    ZRUtil::Kernel::GetSelfUser()->ForceUpdate(ZRUserLevel::Full);
    RestOn(u"seat_2_0");
    {
        const WhileModal inside(
            [&](IQVWin& bubble)
            {
                GuiDriver eye(&bubble);
                const auto alpha = [&] { return eye.GetPixel({30, 6}) >> 24; };
                EXPECT_EQ(eye.GetText(u"multiLine"), u"已告诉她你的喜欢");
                person.LeavePicture("Adore-sent");
                Turn(1500);
                EXPECT_EQ(alpha(), 255u);
                Turn(500);
                EXPECT_NEAR(alpha(), 128, 8);
                Turn(499);
                EXPECT_FALSE(bubble.IsDestroyed());
                Turn(1);
                EXPECT_TRUE(bubble.IsDestroyed());
            });
        person.Click(u"freeAdoreBtn");
        Turn();
    }
    RestOn(u"seat_2_0");
    EXPECT_FALSE(Find(u"freeAdoreBtn")->IsEnabled()) << "once a day";

    const size_t balanceRequests = server.Count(Command::GetBalance);
    const WhileModal inside([&](IQVWin&) { Leave(); });
    boxAnswers = {{MessageBoxResult::FirstButton}};
    person.Click(u"payAdoreBtn");
    Turn();
    EXPECT_EQ(wallets.Of(me).balance, 15u);
    EXPECT_EQ(server.Count(Command::GetBalance), balanceRequests + 1);
    EXPECT_EQ(roomServer.Get<Server::AdoreFeature>().ValueOf(me, *roomServer.FindUser(2005)), 2u);
}

TEST_F(UserBriefTest, OffersTheLiveAppForThoseWhoHaveMoved)
{
    roomServer.Get<Server::LiveAppFeature>().Move(*roomServer.FindUser(2001));
    Enter();
    RestOn(u"seat_2_0");
    EXPECT_EQ(Shown(), "Eve");
    for (const auto name : {u"LiveOnFlickBtn", u"hatPanel"})
        EXPECT_TRUE(Find(name)->IsHidden()) << Util::Convert::Utf8FromWS(name);
    RestOn(u"seat_1_0");
    EXPECT_FALSE(Find(u"LiveOnFlickBtn")->IsHidden());
    LeavePicture("Seats-brief-panel-live-app");
}
