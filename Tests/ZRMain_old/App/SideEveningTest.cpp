#include "Platform/Gui/IQVRichEdit.h"
#include "Platform/Windows/Clipboard.h"
#include "Server/Features/Contest/ContestFeature.h"
#include "Server/Features/LiveApp/LiveAppFeature.h"
#include "Server/Features/Lottery/LotteryFeature.h"
#include "Server/Features/Notice/NoticeFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/AskWeb.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/LotterySteps.h"
#include "Tests/Fixtures/WholeProgram.h"

using namespace mavu::love;
using namespace testing;
using Util::Convert::Utf8FromWS;

namespace
{
// All that a room has beside the date, worked through the window and with real pages.
class SideEveningTest : public FeatureTest
{
protected:
    SideEveningTest()
    {
        FillRoom();
        host.settings.server.hasGuides = true;
        host.settings.sessionKey = u"k3y-0f-the-sessi0n";
        roomServer.Register(self, host.settings.Credentials());
        roomServer.web.onRequest = [](const std::string& address, const auto&)
        { EXPECT_THAT(address, Not(HasSubstr("k3y"))); };
        roomServer.Get<Server::WalletFeature>().Of(me).balance = 20;
        roomServer.FindUser(hostUid + 1)->profile.set_name("Ann");
        liveApp.Move(*roomServer.FindUser(hostUid + 1));
        liveApp.Privilege(me);
    }

    void Click(std::u16string_view name, std::u16string_view within = u"MainFrame")
    {
        person.Click(Find(within)->FindByName(name));
        Turn();
    }
    std::string NoticeIn(std::u16string_view field)
    {
        const auto text = Find(u"RoomNoticeCtrl")->FindByName<IQVRichEdit>(field);
        return IsSeen(text) ? Utf8FromWS(text->GetText()) : "";
    }
    // Gives the name on the page, and closes it by its own button.
    std::string ReadAndClose(const std::string& name, const std::function<bool(IQVWin&)>& isLaidOut)
    {
        const auto popup = FindWindow(Util::Convert::WSFromUtf8("Flick" + name + "Wnd"));
        if (!popup)
            return "no window";
        PageDriver page(popup);
        const std::string greeted = page.GetText("#name");
        EXPECT_TRUE(Await([&] { return isLaidOut(*popup); })) << name;
        // The page learns its new size later than the window.
        EXPECT_TRUE(
            Await([&] { return page.Run("innerHeight") == std::to_string(popup->GetSize().cy - 2); }));
        page.LeavePicture("Evening-" + name);
        page.Click("#close");
        EXPECT_TRUE(Await([&] { return popup->IsDestroyed(); })) << name;
        return greeted;
    }
    void ComeBack()
    {
        Leave();
        EXPECT_THAT(ListWindows(), ElementsAre("HostWnd"));
        Enter();
    }

    Server::LiveAppFeature& liveApp = roomServer.Get<Server::LiveAppFeature>();
    Server::NoticeFeature& notices = roomServer.Get<Server::NoticeFeature>();
};
} // namespace

TEST_F(SideEveningTest, ANewcomerMeetsEverythingAndComesBackAsTheOwner)
{
    notices.Publish(serverRoom, hostUid, "欢迎");
    Enter();
    for (int picture = 1; picture <= 5; ++picture)
    {
        ASSERT_TRUE(IsSeen(Find(u"guidePic"))) << picture;
        Click(u"NextClick");
    }
    EXPECT_FALSE(IsSeen(Find(u"guidePic")));

    Turn(2000);
    EXPECT_EQ(NoticeIn(u"Content"), "欢迎");

    Click(u"FavorRoom");
    EXPECT_THAT(TakeBoxes(), SizeIs(1));
    Click(u"FlyTicket");
    const std::string invitation = Utf8FromWS(GetClipboardText());
    ASSERT_THAT(invitation, StartsWith("我在“Room”等你，快来一起玩吧：\n" + roomServer.web.Url("/room?")));
    EXPECT_THAT(AskWeb(roomServer.web, "GET " + invitation.substr(invitation.find("/room?"))),
                HasSubstr("房间号 888"));

    // A candy costs 2.
    serverRoom.SetStage(STAGE_INTRO);
    roomServer.Get<Server::ContestFeature>().Start(serverRoom);
    Turn();
    AwaitDownloads();
    const ContestSteps screen{hostWindow, person};
    EXPECT_THAT(screen.Contest(), StartsWith("0 "));
    screen.Give(u"1", u"1号");
    EXPECT_THAT(screen.Ranking(screen.charm), ElementsAre("Ann 2"));
    EXPECT_THAT(screen.Ranking(screen.wealth), ElementsAre("Self 2"));
    EXPECT_THAT(screen.Contest(), StartsWith("2 "));

    const LotterySteps lottery{hostWindow, person};
    PageDriver wheel(lottery.Open());
    lottery.Draw(wheel);
    EXPECT_THAT(lottery.Toast(), StartsWith("Self "));
    EXPECT_EQ(TextOf(u"financeText"), std::to_string(18 - Server::LotteryFeature::stake));
    lottery.Close();
    LeavePicture("Evening-room");

    person.Move(Find(u"seat_2_0")->FindByName(u"head"));
    Turn(1000);
    Click(u"LiveOnFlickBtn", u"UserBriefCtrl");
    EXPECT_EQ(ReadAndClose("Anchor", [](IQVWin& popup) { return popup.GetSize().cy < 710; }), "Ann");

    serverRoom.SetRole(me, USER_TYPE_OWNER);
    liveApp.SetCampaign(serverRoom, {.guide = 86400, .privilege = 86400});
    ComeBack();
    EXPECT_FALSE(IsSeen(Find(u"NewbieGuideFrame")));
    EXPECT_EQ(Find(u"FavorRoom")->GetStyle(), u"ZR_UnFavor_Button");
    const auto coversRoom = [this](IQVWin& popup)
    { return popup.GetScreenRect() == window->GetScreenRect(); };
    EXPECT_EQ(ReadAndClose("Guide", coversRoom), "Self");

    Turn(2000);
    Click(u"NoticeButton");
    Click(u"Edit", u"RoomNoticeCtrl");
    person.Type(u"光临");
    Click(u"Send", u"RoomNoticeCtrl");
    EXPECT_TRUE(IsSeen(Find(u"StatusHint")));
    EXPECT_EQ(TextOf(u"StatusHint"), "发布成功");
    Turn(1000);
    EXPECT_EQ(NoticeIn(u"Display"), "欢迎光临");
    EXPECT_EQ(notices.NoticeOf(serverRoom).content(), "欢迎光临");

    ComeBack();
    EXPECT_EQ(ReadAndClose("Privilege", [](IQVWin&) { return true; }), "Self");
    ComeBack();
    EXPECT_THAT(ListWindows(), Not(Contains(StartsWith("Flick")))) << "each comes once a day";
    EXPECT_FALSE(log.Contains("k3y"));
}

TEST(FirstStartTest, TheGuideAloneCoversTheRoomAndASecondStartHasNone)
{
    const OwnFolder folder;
    for (const bool isFirst : {true, false})
    {
        WholeProgram program({.server = {.hasGuides = true}});
        program.Pass(5000);
        program.Settle();
        EXPECT_EQ(program.window->FindByName(u"NewbieGuideFrame")->IsHidden(), !isFirst);
        if (isFirst)
        {
            EXPECT_THAT(ListWindows(), UnorderedElementsAre("HostWnd", "MainWnd"));
            program.Click(u"CloseClick");
            program.Pass(1000);
        }
        EXPECT_EQ(bool(FindWindow(u"FirstChargeGiftWindow")), isFirst) << "the offer follows the guide";
    }
}
