#include "Tests/ZRMain_old/App/Plugin/WaitingList/WaitingListTest.h"

#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(WaitingListTest, MenAndWomenWaitInOrder)
{
    Wait(2002, "Carl", GENDER_MALE, true);
    Wait(2001, "Adam", GENDER_MALE);
    Enter();
    EXPECT_EQ(TextOf(u"TB_Male"), "男生排队（2）");
    EXPECT_EQ(TextOf(u"TB_Female"), "女生排队");
    EXPECT_THAT(Names(), ElementsAre("Carl", "Adam"));
    EXPECT_TRUE(Shows("Carl", u"MicFlag"));
    EXPECT_FALSE(Shows("Adam", u"MicFlag"));
    EXPECT_FALSE(Shows("Carl", u"UptoVip"));

    log.Take("HostReports");
    person.Click(u"TB_Female");
    EXPECT_THAT(log.Take("HostReports"), ElementsAre("click waiting_girls 10888 1 0 "));
    EXPECT_THAT(Names(), IsEmpty());
    EXPECT_EQ(TextOf(u"BlankTip"), "还没有女生排队，再等等吧");
    LeavePicture("WaitingList-empty");

    Wait(2005, "Eve", GENDER_FEMALE);
    serverRoom.StopWaiting(2002);
    Turn();
    EXPECT_THAT(Names(), ElementsAre("Eve"));
    person.Click(u"TB_Male");
    EXPECT_THAT(Names(), ElementsAre("Adam"));
}

TEST_F(WaitingListTest, SaysThatNobodyWaitsOnceThatIsKnown)
{
    server.Hold(Command::GetWaitingList);
    Enter();
    person.Click(u"TB_Female");
    EXPECT_EQ(TextOf(u"BlankTip"), "正在加载…");
    // A server may leave out lists that are empty.
    server.Reply(Command::GetWaitingList);
    Turn();
    EXPECT_EQ(TextOf(u"BlankTip"), "还没有女生排队，再等等吧");
}

TEST_F(WaitingListTest, TurnsToTheOwnSideOnceTheUserWaits)
{
    Enter();
    for (int round = 0; round < 2; ++round)
    {
        person.Click(u"TB_Female");
        serverRoom.Wait(self, 0);
        Turn();
        EXPECT_THAT(Names(), ElementsAre("Self"));
        person.Click(u"TB_Female");
        Wait(2005, "Eve", GENDER_FEMALE);
        Turn();
        EXPECT_THAT(Names(), ElementsAre("Eve")) << "the user's own choice of the tab holds";
        serverRoom.StopWaiting(self);
        serverRoom.StopWaiting(2005);
        Turn();
    }
}

TEST_F(WaitingListTest, TurnsToTheOwnSideOnlyWhenThatBecomesKnown)
{
    Wait(2001, "Adam", GENDER_MALE);
    me.profile.set_gender(GENDER_NONE);
    Enter();
    const auto changeProfile = [this](GENDER gender)
    {
        me.profile.set_gender(gender);
        me.profile.set_popularity(me.profile.popularity() + 1);
        me.Touch();
        Util::Core::GetService<IZRUserMgr>()->RequestUpdate(self, ZRUserLevel::Full);
        Turn(2000);
    };
    person.Click(u"TB_Male");
    changeProfile(GENDER_NONE);
    EXPECT_THAT(Names(), ElementsAre("Adam"));
    changeProfile(GENDER_FEMALE);
    EXPECT_THAT(Names(), IsEmpty());
}

TEST_F(WaitingListTest, TheHostBringsPeopleUp)
{
    Wait(2001, "Adam", GENDER_MALE);
    Wait(2002, "Carl", GENDER_MALE);
    EnterAsHost();
    person.Click(Rows().at("Carl")->FindByName(u"UptoVip"));
    Turn();
    EXPECT_TRUE(serverRoom.IsGuest(2002));
    EXPECT_THAT(Names(), ElementsAre("Adam"));

    const struct
    {
        uint32_t code;
        std::vector<std::string> boxes;
    } refusals[] = {{ErrorCode::VipSeatsFull, {"TA那一排的嘉宾席已经坐满了"}},
                    {ErrorCode::NoHost, {"主持人不在，暂时不能上台"}},
                    {ErrorCode::NoAuth, {"你没有权限进行这个操作"}},
                    {ErrorCode::TimeOut, {}}};
    for (const auto& [code, boxes] : refusals)
    {
        roomServer.Refuse(Command::AddVip, code);
        Turn(500);
        person.Click(Rows().at("Adam")->FindByName(u"UptoVip"));
        Turn();
        EXPECT_EQ(TakeBoxes(), boxes);
    }
}

TEST_F(WaitingListTest, AClickRepeatedForWantOfAnAnswerBringsUpNobodyElse)
{
    Wait(2001, "Adam", GENDER_MALE);
    Wait(2002, "Carl", GENDER_MALE);
    EnterAsHost();
    roomServer.settings.answerTime = 1000;
    person.pause = 0; // the test itself moves the clock
    const auto button = Rows().at("Adam")->FindByName(u"UptoVip");
    for (int click = 0; click < 3; ++click)
    {
        person.Click(button);
        Turn(520);
    }
    Turn(1000);
    EXPECT_TRUE(serverRoom.IsGuest(2001));
    EXPECT_FALSE(serverRoom.IsGuest(2002));
}

TEST_F(WaitingListTest, WhoeverMovesUpInTheQueueDoesNotWaitForTheAnswerAboutAnother)
{
    Wait(2001, "Adam", GENDER_MALE);
    Wait(2002, "Carl", GENDER_MALE);
    EnterAsHost();
    server.Delay(Command::AddVip, 9000);
    for (const auto name : {"Adam", "Carl"})
    {
        person.Click(Rows().at(name)->FindByName(u"UptoVip"));
        Turn(500);
    }
    EXPECT_TRUE(serverRoom.IsGuest(2002));
}

TEST_F(WaitingListTest, WhoeverTakesTheHostsSeatCanBringUpThoseWhoWaitAlready)
{
    Wait(2001, "Adam", GENDER_MALE);
    serverRoom.SetRole(me, USER_TYPE_ADMIN);
    Enter();
    EXPECT_FALSE(Shows("Adam", u"UptoVip"));
    person.Click(u"hostInOut");
    Turn();
    EXPECT_TRUE(Shows("Adam", u"UptoVip"));
    person.Click(u"hostInOut");
    Turn();
    EXPECT_FALSE(Shows("Adam", u"UptoVip"));
}

TEST_F(WaitingListTest, RowsOpenProfileCardAndMenu)
{
    Wait(2001, "Adam", GENDER_MALE);
    Enter();
    person.Click(Rows().at("Adam")->FindByName(u"head"));
    EXPECT_THAT(TakeCards(), ElementsAre(2001u));
    person.RightClick(Rows().at("Adam"));
    const auto menu = person.GetPopup();
    ASSERT_TRUE(menu);
    EXPECT_TRUE(menu->FindByName(Util::Text::FromNumber(uint32_t(ZRUserAction::ViewProfile))));
    LeavePicture("WaitingList-menu");
}

TEST_F(WaitingListTest, ALongListScrolls)
{
    for (int i = 0; i < 100; ++i)
        Wait(3000 + i, Util::Convert::Utf8FromWS(Format(u"Man %02d", i)), GENDER_MALE);
    Enter();
    EXPECT_EQ(Names().front(), "Man 00");
    EXPECT_LT(Names().size(), 20u) << "only what is seen has rows";
    person.Wheel(Rows().at("Man 00"), -1000);
    Turn(2000);
    EXPECT_EQ(Names().back(), "Man 99");
    LeavePicture("WaitingList-long");
    serverRoom.StopWaiting(3099);
    Turn();
    EXPECT_EQ(Names().back(), "Man 98");
}
