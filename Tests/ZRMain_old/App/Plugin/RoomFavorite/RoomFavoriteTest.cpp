#include "Platform/Windows/Clipboard.h"
#include "Tests/Fixtures/AskWeb.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/TakenClipboard.h"

using namespace testing;
using Util::Convert::Utf8FromWS;

namespace
{
class RoomFavoriteTest : public FeatureTest
{
protected:
    bool IsStarLit() { return Find(u"FavorRoom")->GetStyle() == u"ZR_UnFavor_Button"; }
    void ClickStar()
    {
        Turn(500); // a click right after an answer does not count
        person.Click(u"FavorRoom");
        Turn();
    }
};
} // namespace

TEST_F(RoomFavoriteTest, TheStarFollowsTheServer)
{
    std::vector<std::string> said;
    host.messageBoxes->answer = [&](IQVStandardWin& box)
    {
        const bool isGoodNews = box.FindByName(u"FavorMsgBox") && box.GetSize() == SIZE{460, 280};
        said.push_back(isGoodNews ? "added" : Utf8FromWS(GuiDriver(&box).GetText(u"ID_StaticText")));
        GuiDriver(&box).LeavePicture(isGoodNews ? "Favourite-added" : "Favourite-failed");
        return HostMessageBoxes::Answer{MessageBoxResult::FirstButton};
    };
    Enter();
    server.Refuse();
    ClickStar();
    server.Refuse(false);
    Turn(5000); // the server's list makes up for the click that was not sent

    log.Clear();
    roomServer.Refuse(Command::FavorRoom, 5);
    ClickStar();
    EXPECT_FALSE(IsStarLit());
    EXPECT_THAT(log.Take("HostReports"), ElementsAre("click collect 10888 1 0 "));

    roomServer.Refuse(Command::FavorRoom, 0);
    server.Delay(Command::FavorRoom, 2000);
    Turn(500);
    person.DoubleClick(Find(u"FavorRoom")); // counts once
    for (int click = 0; click < 3; ++click)
        person.Click(u"FavorRoom");
    Turn();
    EXPECT_FALSE(IsStarLit()) << "before the answer";
    Turn(5000);
    EXPECT_TRUE(IsStarLit());

    Leave();
    server.Delay(Command::GetFavoriteRooms, 600);
    Enter();
    ClickStar();
    Turn(300);
    EXPECT_TRUE(IsStarLit()) << "nothing was known yet";
    roomServer.Refuse(Command::UnfavorRoom, 5);
    ClickStar();
    EXPECT_TRUE(IsStarLit());
    roomServer.Refuse(Command::UnfavorRoom, 0);
    ClickStar();
    EXPECT_FALSE(IsStarLit());
    EXPECT_THAT(said, ElementsAre("收藏失败，请稍后再试", "added"));
}

TEST_F(RoomFavoriteTest, TheTicketCopiesAnInvitationWhoseLinkIsAnswered)
{
    roomServer.AddRoom({.id = 10007, .showNo = 77, .name = "<a> 100%s & 夜"});
    Enter(77);
    log.Clear();
    person.Click(u"FlyTicket");
    const std::string path = "/room?roomid=77&roomname=%3Ca%3E%20100%25s%20%26%20%E5%A4%9C";
    EXPECT_EQ(Utf8FromWS(GetClipboardText()),
              "我在“<a> 100%s & 夜”等你，快来一起玩吧：\n" + roomServer.web.Url(path));
    EXPECT_THAT(log.Take("HostReports"), ElementsAre("click share 10007 1 0 "));

    const auto tip = person.GetPopup();
    ASSERT_TRUE(tip);
    const RECT button = Find(u"FlyTicket")->GetScreenRect();
    EXPECT_EQ(tip->GetScreenRect().left, button.left);
    EXPECT_EQ(tip->GetScreenRect().top, button.bottom - 6);
    EXPECT_GT(tip->GetSize().cx, 200) << "its text needs that much";
    LeavePicture("Favourite-invitation");
    Turn(2990);
    EXPECT_FALSE(tip->IsDestroyed());
    Turn();
    EXPECT_TRUE(tip->IsDestroyed());

    EXPECT_THAT(AskWeb(roomServer.web, "GET " + path),
                AllOf(HasSubstr("<h2>&lt;a&gt; 100%s &amp; 夜"), HasSubstr("roomId=10007")));
    EXPECT_THAT(AskWeb(roomServer.web, "GET /room?roomid=x"), HasSubstr(" 404 "));
}

TEST_F(RoomFavoriteTest, WhenTheClipboardFailsThereIsNoTipAndNoReport)
{
    Enter();
    log.Clear();
    TakeClipboardAwayOnce();
    person.Click(u"FlyTicket");
    EXPECT_FALSE(person.GetPopup());
    EXPECT_THAT(log.Take("HostReports"), IsEmpty());
}
