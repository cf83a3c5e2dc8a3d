#include "Host/HostHall.h"
#include "Server/Features/Activity/ActivityFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/ZRMain_old/App/Plugin/ActivityLayer/ActivityTest.h"

using namespace testing;

namespace
{
// The server's own documents and pages.
class ActivityTourTest : public ScaledActivityTest
{
protected:
    void MoveAndSize()
    {
        const RECT now = hostWindow->GetRect();
        hostWindow->SetPos(now.left + 14, now.top + 6);
        hostWindow->SetSize(now.Width() + 20, now.Height() + 10);
        Turn();
    }
    // A rectangle of that size in the middle of the room.
    RECT Centred(int32_t width, int32_t height)
    {
        const auto [across, down] = hostWindow->GetSize();
        return {(across - width) / 2, (down - height) / 2, (across + width) / 2, (down + height) / 2};
    }
    RECT AtTheBottom(int32_t width, int32_t height)
    {
        const RECT room = hostWindow->GetRect();
        const int32_t left = (room.left + room.right - width) / 2;
        return {left, room.bottom - height, left + width, room.bottom};
    }

    Server::ActivityFeature& activities = roomServer.Get<Server::ActivityFeature>();
};
INSTANTIATE_TEST_SUITE_P(At, ActivityTourTest, bothDensities);
} // namespace

TEST_P(ActivityTourTest, GoesByClicksFromTheBannerToTheHall)
{
    const HostHall hall(
        *hostWindow, roomServer, [this](const Server::Room& each) { return each.Has(self); },
        [](uint32_t) { ADD_FAILURE(); });
    FillRoom();
    EnterWithSignIn();
    const std::string parameters = UserParameters();
    MoveAndSize();

    // The banner
    activities.Announce(serverRoom, "Banner.json");
    Turn();
    PageDriver banner(Embeds().at(0));
    EXPECT_EQ(AwaitRequest("/activity/banner?" + parameters), signedIn);
    EXPECT_EQ(banner.GetText("#greeting"), "Self先生，欢迎你");
    EXPECT_EQ(Embeds()[0]->GetRectInWindow().right, hostWindow->GetSize().cx - 16);

    // The layer at the seats
    banner.Click("#showLantern");
    ASSERT_TRUE(Await([&] { return !Layers().empty(); }));
    PageDriver lantern(Layers()[0]);
    EXPECT_TRUE(lantern.Shows("#name", "Self"));
    EXPECT_EQ(AwaitRequest("/web/Activity/Lantern.html?" + parameters), signedIn);
    MoveAndSize();
    const RECT seats = Find(u"VipSeats")->GetRectInWindow();
    const RECT lanternPlace{seats.left, seats.top + 40, seats.left + 56,
                            seats.top + 124}; // below the buttons
    EXPECT_THAT(Places(), ElementsAre(lanternPlace));
    lantern.LeavePicture("Activity-banner");
    banner.Click("#hideLantern");
    EXPECT_TRUE(Await([&] { return Places().empty(); }));
    banner.Click("#showLantern");
    EXPECT_TRUE(Await([&] { return Places() == std::vector{lanternPlace}; }));
    banner.Click("#removeLantern");
    ASSERT_TRUE(Await([&] { return Layers().empty(); }));

    // Three in a queue: a page, a movie, and a page with a time-out
    banner.Click("#fireworks");
    ASSERT_TRUE(Await([&] { return !Layers().empty(); }));
    PageDriver fuse(Layers()[0]);
    EXPECT_TRUE(fuse.Shows("#name", "Self"));
    EXPECT_EQ(AwaitRequest("/web/Activity/Fuse.html?" + parameters), signedIn);
    MoveAndSize();
    EXPECT_THAT(Places(), ElementsAre(Centred(280, 180)));
    fuse.LeavePicture("Activity-queue-page");
    fuse.Click("#light");
    EXPECT_EQ(AwaitRequest("/movies/Fireworks"), "");
    AwaitDownloads();
    Turn(1500);
    EXPECT_THAT(Places(), ElementsAre(hostWindow->GetRectInWindow()));
    LeavePicture("Activity-queue-movie");
    Turn(3000);
    EXPECT_THAT(Places(), ElementsAre(Centred(420, 44)));
    PageDriver note(Layers().at(0));
    EXPECT_TRUE(note.Shows("#text", "愿有情人终成眷属"));
    note.LeavePicture("Activity-queue-note");
    Turn(3000);
    EXPECT_THAT(Places(), IsEmpty());

    // A window, and from there a modal one
    banner.Click("#rules");
    ASSERT_TRUE(Await([&] { return !Windows().empty(); }));
    const auto festival = Windows()[0];
    PageDriver festivalPage(festival);
    EXPECT_EQ(AwaitRequest("/activity/qixi?" + parameters), signedIn);
    EXPECT_EQ(festivalPage.GetText("#greeting"), "Self先生，七夕快乐");
    EXPECT_EQ(festival->GetSize(), (SIZE{456, 400}));
    festivalPage.LeavePicture("Activity-window");
    bool hasWished = false;
    const WhileModal inside(
        [&](IQVWin&)
        {
            const auto modal = Windows().at(1);
            PageDriver wish(modal);
            EXPECT_EQ(AwaitRequest("/activity/wish?" + parameters), signedIn);
            wish.Click("label:nth-of-type(2)");
            EXPECT_TRUE(IsShaded());
            wish.LeavePicture("Activity-modal");
            wish.Click("#send");
            hasWished = Await([&] { return modal->IsDestroyed(); });
        });
    festivalPage.Click("#wish");
    ASSERT_TRUE(Await([&] { return hasWished; }));
    EXPECT_FALSE(IsShaded());
    EXPECT_TRUE(PageDriver(Layers().at(1)).Shows("#text", "愿心动的人也选择了我"));

    // The sign-in
    const uint32_t& balance = roomServer.Get<Server::WalletFeature>().Of(me).balance;
    const uint32_t before = balance;
    roomServer.settings.giftSwitch = true;
    person.Click(u"SignTxt");
    const auto signInWindow = Windows().at(1);
    PageDriver days(signInWindow);
    EXPECT_EQ(AwaitRequest("/activity/signin"), signedIn);
    EXPECT_TRUE(days.Shows("#greeting", "Self，今天还没有签到"));
    EXPECT_EQ(days.Run("document.querySelectorAll('#days > div').length"), "7");
    EXPECT_THAT(days.Run("document.body.textContent"), AllOf(HasSubstr("金豆"), Not(HasSubstr("星豆"))));
    roomServer.settings.giftSwitch = false;
    days.Click("#sign");
    EXPECT_TRUE(days.Shows("#balance", std::to_string(before + 5)));
    EXPECT_EQ(balance, before + 5);
    Turn(1000);
    EXPECT_EQ(person.GetText(u"financeText"), Util::Text::FromNumber(balance));
    EXPECT_EQ(signInWindow->GetRect(), AtTheBottom(560, 264));
    hostWindow->SetPos(60, 40);
    EXPECT_EQ(signInWindow->GetRect(), AtTheBottom(560, 264)) << "a move alone";
    days.Click("#more");
    MoveAndSize();
    EXPECT_EQ(signInWindow->GetRect(), AtTheBottom(560, 328));
    days.LeavePicture("Activity-sign-in");

    // The hall
    PushWindows({Entry("stays", Page())});
    ASSERT_THAT(Places(), SizeIs(1));
    person.Click(u"TB_Hall");
    EXPECT_TRUE(festival->IsDestroyed() && signInWindow->IsDestroyed() && !Find(u"TipsWindow"));
    EXPECT_THAT(Windows(), SizeIs(1));
    EXPECT_FALSE(IsSeen(window) || IsSeen(Layers().at(1)));
    Windows()[0]->Close();
    LeavePicture("Activity-hall");
    person.Click(u"HallRoomEnter");
    EXPECT_THAT(Places(), SizeIs(1));
    EXPECT_EQ(room->GetRoomState(), ZRRoomState::In);
    Turn();
    EXPECT_EQ(person.GetText(u"financeText"), Util::Text::FromNumber(before + 5));
}

TEST_P(ActivityTourTest, OffersComeWithTheEntryAndLeadToTheRechargePage)
{
    activities.Configure(serverRoom, "Banner.json");
    activities.Configure(serverRoom, "Offers.json");
    FillRoom();
    Enter();
    ASSERT_THAT(Embeds(), SizeIs(2));
    EXPECT_FALSE(IsSeen(Embeds()[1]));
    EXPECT_TRUE(Await([&] { return IsSeen(Embeds()[1]); }));
    activities.Announce(serverRoom, "Couple.json", {{"man", "1001"}, {"woman", "2000"}, {"time", "5000"}});
    Turn();
    PageDriver couple(Layers().at(1));
    EXPECT_EQ(couple.GetText("#man"), "Self");
    for (const RECT& place : Places())
        EXPECT_LE(place.bottom, Find(u"TitleBar")->GetRectInWindow().bottom) << "clear of the movies";
    EXPECT_GT(Places().at(0).left, Places().at(1).right) << "clear of the offer";
    couple.LeavePicture("Activity-offers");
    activities.Announce(serverRoom, "CouplesSeen.json");
    Turn();
    EXPECT_THAT(Layers(), SizeIs(1));

    PageDriver(Layers().at(0)).Click("#open");
    ASSERT_TRUE(Await([&] { return !Windows().empty(); }));
    PageDriver recharge(Windows()[0]);
    EXPECT_THAT(recharge.GetText("#greeting"), StartsWith("Self先生"));
    recharge.LeavePicture("Activity-recharge");

    // The own panel has heard of the layer
    Windows()[0]->Close();
    person.Click(u"buyfinance");
    ASSERT_THAT(Windows(), SizeIs(1));
    EXPECT_EQ(AwaitRequest("/lirio_recharge_v2?from=vqpc&" + UserParameters()), signedIn);
}
