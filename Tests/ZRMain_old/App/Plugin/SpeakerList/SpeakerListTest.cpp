#include "Tests/ZRMain_old/App/Plugin/VisitorList/AudienceTest.h"

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsEmpty;

using SpeakerListTest = AudienceTest;

TEST_F(SpeakerListTest, FollowsTheVoicesForASuperAdministratorWhoeverLeads)
{
    serverRoom.SetRole(me, USER_TYPE_SUPER_ADMIN);
    Seat(2001, "Adam", 1);
    Enter();
    person.Click(u"TB_SpeakerList");
    const auto emptyTip = Find(u"SpeakerListPage")->FindByName(u"EmptyTip");
    EXPECT_TRUE(IsSeen(emptyTip));
    LeavePicture("SpeakerList-empty");

    serverRoom.SetVoice(2001, true);
    Turn();
    Seat(hostUid, "Host", 0);
    serverRoom.SetVoice(hostUid, true);
    Turn(1000);
    EXPECT_THAT(Speakers(), ElementsAre("Adam", "Host"));
    EXPECT_FALSE(IsSeen(emptyTip));
    person.Click(Row(u"SpeakerListView", 1));
    person.Click(Row(u"SpeakerListView", 0)->FindByName(u"name"));
    EXPECT_THAT(TakeCards(), ElementsAre(hostUid, 2001u));

    serverRoom.SetVoice(2001, false);
    Turn();
    EXPECT_THAT(Speakers(), ElementsAre("Host"));
    serverRoom.StandUp(hostUid);
    Turn();
    EXPECT_THAT(Speakers(), IsEmpty());
    EXPECT_TRUE(IsSeen(emptyTip));
}

TEST_F(SpeakerListTest, FindsANameForEverybody)
{
    serverRoom.SetRole(me, USER_TYPE_SUPER_ADMIN);
    Enter();
    // From then on, the room keeps the records of users who enter.
    Turn(1000);
    Bring(1, "On the list");
    Bring(2, "On the list");
    roomServer.AddUser(3, "Elsewhere", GENDER_MALE);
    Turn();
    server.Hold(Command::GetUserInfo);
    host.audio->Room(serverRoom.Id())
        .av->speakers->SetStrayVoices({{u"Own word", 1}, {u"", 2}, {u"", 3}, {u"", 0}});
    person.Click(u"TB_SpeakerList");
    EXPECT_THAT(Speakers(),
                ElementsAre("Own word !可疑用户", "On the list !可疑用户", "3 !可疑用户", "0 !可疑用户"));
    server.LetGo(Command::GetUserInfo);
    Turn(1000);
    EXPECT_EQ(Speakers()[2], "Elsewhere !可疑用户");

    // A user who is heard twice is listed once, and the row loses its mark.
    serverRoom.Sit(1, 1);
    serverRoom.SetVoice(1, true);
    Turn();
    EXPECT_THAT(Speakers(), ElementsAre("On the list", testing::_, testing::_, testing::_));
}
