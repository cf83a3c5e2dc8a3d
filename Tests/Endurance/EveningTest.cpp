#include "Tests/Fixtures/EveningTest.h"
#include "Platform/Core/Clock.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/IQVText.h"
#include "Platform/Windows/Clipboard.h"
#include "Server/Features/Adore/AdoreFeature.h"
#include "Server/Features/Gift/Shop.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/PageDriver.h"

#include <gmock/gmock.h>

using namespace mavu::love;
using namespace testing;
using Util::Convert::Utf8FromWS;

TEST_F(EveningTest, ANewcomerLivesThroughIt)
{
    const auto balance = [&] { return program.server.Get<Server::WalletFeature>().Of(me).balance; };
    const auto showsBalance = [&] { return Read(u"financeText") == std::to_string(balance()); };

    // Enter
    for (int picture = 1; picture <= 5; ++picture)
        Click(u"NextClick");
    Click(u"giveUpBtn", u"FirstChargeGiftWindow");
    ASSERT_TRUE(program.ClearTheWay());
    EXPECT_EQ(Read(u"name", u"Profile"), "小林");
    EXPECT_EQ(Read(u"financeText"), "20");

    // Chat
    Click(u"ChatInput");
    person.Commit(u"初次见面，请多关照");
    Click(u"send");
    EXPECT_THAT(ReadChat(), HasSubstr("初次见面，请多关照"));

    // Recharge
    WholeProgram::LeavePagesEmpty(false);
    Click(u"buyfinance");
    {
        ASSERT_TRUE(FindWindow(u"PayWindow"));
        PageDriver page(FindWindow(u"PayWindow"));
        page.Click("#amount100");
        page.Click("#pay");
        ASSERT_TRUE(page.Shows("#paid", "100"));
    }
    WholeProgram::LeavePagesEmpty();
    Click(u"closebutton", u"PayWindow");
    EXPECT_TRUE(Await(showsBalance));
    ASSERT_EQ(balance(), 120u);

    // Give
    const Server::User& darling = GuestOn(1);
    Click(u"Gift", u"GiftCtrl");
    Click(Util::Text::FromNumber(Server::Shop::candy), u"GiftListContainer");
    Click(u"SendTo");
    Click(u"1号", u"SendToList");
    Click(u"GiveAway");
    EXPECT_EQ(balance(), 120 - Server::Shop::Find(Server::Shop::candy)->price);
    EXPECT_TRUE(Await(showsBalance));

    // Like
    const auto& adorations = program.server.Get<Server::AdoreFeature>();
    const uint32_t adored = adorations.ValueOf(me, darling);
    RestOnHead(1, u"UserBriefCtrl");
    Click(u"freeAdoreBtn");
    EXPECT_EQ(adorations.ValueOf(me, darling), adored + 1);

    // Edit the profile
    Click(u"head", u"Profile");
    Click(u"ProfileTabButton", u"ProfileDetailWnd");
    Click(u"EditBtn", u"ProfileDetailWnd");
    const auto nick = Shown(u"ProfileDetailEdit", u"ProfileDetailWnd");
    ASSERT_TRUE(nick && WholeProgram::Click(*nick->FindByName(u"Nick")));
    GuiDriver(nick->GetOwnerWin()).Key('A', QVMessage::Ctrl);
    GuiDriver(nick->GetOwnerWin()).Commit(u"林间晚风");
    Click(u"SaveBtn", u"ProfileDetailWnd");
    Click(u"CloseBtn", u"ProfileDetailWnd");
    EXPECT_EQ(me.profile.name(), "林间晚风");
    EXPECT_EQ(Read(u"name", u"Profile"), "林间晚风");

    // Take a seat
    Click(u"UpDownSeat");
    ASSERT_TRUE(Await([&] { return room.IsGuest(me.Uid()); }));
    const int32_t mySeat = room.SeatOf(me.Uid())->seat_no();
    EXPECT_TRUE(Await([&] { return Read(u"name", Seat(mySeat)) == "林间晚风"; }));

    // Send a face
    RestOnHead(mySeat, u"EmotionFaceCtrl");
    Click(u"EmotionFaceButton");
    EXPECT_TRUE(Shown(u"EmotionFace", Seat(mySeat)));
    person.Move(Shown(u"RoomID"));

    // Win an auction: one from its start, and of somebody else
    ASSERT_TRUE(Await([&] { return !Shown(u"AddPrice"); }));
    const std::string myLabel = std::to_string(mySeat) + "号嘉宾";
    ASSERT_TRUE(Await([&] { return Shown(u"AddPrice") && Read(u"UserName", u"TruthGameScreen") != myLabel; },
                      10 * minute));
    const uint32_t beforeAuction = balance();
    ASSERT_TRUE(Await(
        [&]
        {
            if (Read(u"BiddingUser") != "林间晚风")
                program.Click(u"AddPrice");
            return bool(Shown(u"BtnAsk"));
        }));
    EXPECT_EQ(Read(u"PriceOfAsking"), std::to_string(beforeAuction - balance()));
    EXPECT_TRUE(Await(showsBalance));
    Click(u"BtnAsk");
    GuiDriver(FindWindow(u"AskingQuesWindow")).Commit(u"你相信一见钟情吗？");
    Click(u"BtnCommitQues", u"AskingQuesWindow");
    Click(u"BtnClose", u"AskingQuesWindow");
    EXPECT_EQ(Read(u"question", u"TruthGameScreen"), "你相信一见钟情吗？");
    person.LeavePicture("Evening-question");

    // Become a couple. Her heart is the one thing that is not left to the dice.
    ASSERT_TRUE(Await([&] { return room.Stage() == STAGE_SELECT; }));
    const Server::User& bride = GuestOn(1);
    Click(u"chooseLover", Seat(1));
    ASSERT_TRUE(Await(
        [&]
        {
            room.SetLover(bride.Uid(), me.Uid());
            return room.Stage() == STAGE_RESULT;
        }));
    EXPECT_TRUE(Await([&] { return Read(u"name", u"MaleLoverItem") == "林间晚风"; }));
    EXPECT_EQ(Read(u"name", u"FemaleLoverItem"), bride.profile.name());
    EXPECT_EQ(Read(u"loverSeatNo", Seat(1)), std::to_string(mySeat));
    person.LeavePicture("Evening-couple");
    EXPECT_THAT(ReadChat(), HasSubstr("恭喜1号和" + std::to_string(mySeat) + "号"));

    // Change the room, with name and beans
    Click(u"TB_Hall");
    const auto sideRoom = Shown(u"HallRooms")->GetChildren().front();
    ASSERT_TRUE(WholeProgram::Click(*sideRoom->FindByName(u"HallRoomEnter")));
    ASSERT_TRUE(program.ClearTheWay());
    ASSERT_EQ(program.Room()->ShowNo(), Server::Demo::sideRoom);
    EXPECT_FALSE(room.SeatOf(me.Uid()));
    EXPECT_THAT(Read(u"RoomID"), StartsWith(program.Room()->Name()));
    EXPECT_EQ(Read(u"name", u"Profile"), "林间晚风");
    EXPECT_TRUE(showsBalance());
    EXPECT_THAT(ReadChat(), Not(HasSubstr("恭喜1号和" + std::to_string(mySeat) + "号")));

    // Leave
    Click(u"closebutton", u"TitleBar");
    EXPECT_TRUE(program.loop.HasEnded());
    EXPECT_FALSE(program.Room());
    EXPECT_THAT(ListWindows(), IsEmpty());
}

TEST_F(EveningTest, WhoeverHasNoRoomReadsWhyAndMayTryAgain)
{
    ASSERT_TRUE(program.ClearTheWay());
    program.host.Leave(u"再见");
    program.Pass(glance);
    EXPECT_FALSE(program.Room());
    EXPECT_EQ(Read(u"Status"), "再见");
    EXPECT_EQ(program.window->GetCaption(), u"再见") << "in the desktop's list";
    Click(u"TryAgain");
    EXPECT_TRUE(Await([&] { return program.Room() == &room; }));
}

TEST_F(EveningTest, OnASlowLineTheRoomThatWasChosenLastIsEntered)
{
    ASSERT_TRUE(program.ClearTheWay());
    program.server.settings.answerTime = 1000;
    const auto choose = [&](size_t place)
    {
        Click(u"TB_Hall");
        const auto rooms = Shown(u"HallRooms")->GetChildren();
        ASSERT_TRUE(WholeProgram::Click(*rooms[place]->FindByName(u"HallRoomEnter")));
        program.Pass(glance);
        EXPECT_EQ(Read(u"Status"), "正在进入房间…");
    };
    choose(0);
    choose(1);
    program.server.settings.answerTime = 0;
    EXPECT_TRUE(Await([&] { return !Read(u"RoomID").empty(); }));
    EXPECT_EQ(program.Room(), &room);
    EXPECT_THAT(Read(u"RoomID"), StartsWith(room.Name()));
}

TEST_F(EveningTest, HasARhythmForSomebodyWhoOnlyWatches)
{
    constexpr int64_t firstMinutes = 5 * minute;
    constexpr int64_t whole = 12 * minute; // all of Rhythm.h has had its turn
    const std::pair<const char*, std::u16string_view> sights[] = {{"an introduction", u"VipInfoSubPage"},
                                                                  {"a gift with its movie", u"GiftAnmFrame"},
                                                                  {"a couple", u"MaleLoverItem"},
                                                                  {"a game", u"TruthGameScreen"}};
    constexpr std::u16string_view movies[] = {u"GiftAnmFrame", u"HandAnmFrame", u"PeeragesEntranceAnmFrame",
                                              u"PeeragesUpgradeAnmFrame"};
    const uint64_t start = Clock::Now64();
    const auto now = [&] { return int64_t(Clock::Now64() - start); };
    ASSERT_TRUE(program.ClearTheWay());

    std::set<std::string> seen;
    std::set<std::string> unasked;
    int64_t underMovies = 0;
    const auto watchUntil = [&](int64_t end)
    {
        const auto look = [&]
        {
            for (const auto& [sight, element] : sights)
                if (Shown(element))
                    seen.insert(sight);
            for (const auto& window : Reach::Windows())
                if (window.Get() != program.window.Get())
                    unasked.insert(Utf8FromWS(window->GetName()));
            if (std::ranges::any_of(movies, [](auto frame) { return bool(Shown(frame)); }))
                underMovies += glance;
            else if (!program.IsRoomFree())
                unasked.insert("a shade");
            return now() >= end;
        };
        EXPECT_TRUE(Await(look, whole));
        EXPECT_THAT(unasked, IsEmpty());
        EXPECT_LT(underMovies, now() / 5) << "in " << now() / minute << " minutes";
    };
    watchUntil(firstMinutes);
    for (const auto& [sight, element] : sights)
        EXPECT_THAT(seen, Contains(sight));
    watchUntil(whole);
}
