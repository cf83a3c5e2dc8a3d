#include "Platform/Gui/IQVButton.h"
#include "Server/Features/Chat/ChatFeature.h"
#include "Server/Features/Gift/GiftFeature.h"
#include "Server/Features/Gift/Shop.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/ContestSteps.h"
#include "Tests/Fixtures/Reach.h"
#include "Tests/ZRMain_old/App/Plugin/TruthActGame/TruthGameTest.h"
#include "Tests/ZRMain_old/App/ProfileCards.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"
#include "VUdod_old/Protocol/host.pb.h"
#include "VUdod_old/Protocol/room.pb.h"
#include "VUdod_old/Protocol/user.pb.h"
#include "VUdod_old/Protocol/user_adore.pb.h"

using namespace mavu::love;

namespace
{
// A full room, and a hand that takes its time: while it is on its way the clock goes on, so it has seen no
// more than a real hand.
class HandTest : public FeatureTest
{
protected:
    using Names = std::vector<std::string>;
    struct Place
    {
        const char* what;
        std::u16string_view tab;
        std::function<ComPtr<IQVElement>()> find;
        uint32_t button = QVMessage::LeftButton;
    };

    void SetUp() override
    {
        FillRoom();
        for (uint64_t uid = 2000; uid < 5000; ++uid)
            if (Server::User* const user = roomServer.FindUser(uid))
                user->profile.set_name(NameOf(uid));
        roomServer.Get<Server::WalletFeature>().Credit(me, 100'000);
    }
    void EnterAsHost()
    {
        server.Hold(Command::AddUserAdore); // its bubble would keep the hand for seconds
        FeatureTest::EnterAsHost();
        Turn(5000);
        person.pause = 0;
    }

    static std::string NameOf(uint64_t uid) { return "P" + std::to_string(uid); }
    // The name that stands nearest to the element.
    static std::string NameBeside(ComPtr<IQVElement> element)
    {
        for (; element; element = element->GetParent())
            if (const auto name = element->FindByName<IQVLabel>(u"name"))
                return Util::Convert::Utf8FromWS(name->GetText());
        return "";
    }
    // The row of the list that is shown, from the top.
    ComPtr<IQVElement> Row(std::u16string_view list, size_t index = 0)
    {
        std::map<int32_t, ComPtr<IQVElement>> rows;
        for (const auto& view : Reach::Elements(*hostWindow))
            if (view->GetName() == list && IsSeen(view))
                for (const auto& row : view->GetChildren())
                    if (!row->IsHidden() && row->FindByName(u"name"))
                        rows[row->GetPos().y] = row;
        return std::next(rows.begin(), ptrdiff_t(index))->second;
    }

    // Everybody moves on by one place, and the one on the third seat comes and goes.
    void Stir()
    {
        serverRoom.SeatOf(2003) ? void(serverRoom.StandUp(2003)) : void(serverRoom.Sit(2003, 3));
        // Each gift is a little greater than those before it, and takes the first place.
        roomServer.Get<Server::GiftFeature>().Treat(*roomServer.FindUser(4001),
                                                    *roomServer.FindUser(2007 + m_stirs % 2),
                                                    Server::Shop::balloon, uint32_t(++m_gifts));
        const uint64_t first = serverRoom.Waiting(GENDER_MALE)[0].uid();
        serverRoom.StopWaiting(first);
        serverRoom.Wait(first, 0);
        for (const int32_t seat : {1, 5})
        {
            const uint64_t left = serverRoom.Dating().vip_users(seat).uid();
            const uint64_t right = serverRoom.Dating().vip_users(seat + 1).uid();
            serverRoom.Sit(right, seat);
            serverRoom.Sit(left, seat + 1);
        }
        Server::User& visitor = *roomServer.FindUser(4001 + m_stirs++ % 5);
        roomServer.Leave(visitor);
        room->GetVisitorMgr()->RefetchCurPage();
        Turn();
        roomServer.Enter(visitor, serverRoom);
        roomServer.Get<Server::ChatFeature>().Say(visitor, "Hello");
        Turn();
    }

    // What the person does at that point, up to the menu's item that silences somebody.
    void Act(POINT point, uint32_t button)
    {
        person.Move(point);
        person.Press(button);
        person.Release(button);
        if (const auto menu = person.GetPopup(); menu && menu->IsShown() && button == QVMessage::RightButton)
        {
            const auto silence =
                menu->FindByName(Util::Text::FromNumber(uint32_t(ZRUserAction::ForbidSpeak)));
            silence ? GuiDriver(menu).Click(silence) : void(menu->Close());
        }
        Turn();
    }
    // The people whom the room has named since the last call: in its requests, on cards, and as receiver of a
    // gift.
    Names TakeNamed()
    {
        Names named;
        for (const uint64_t uid : TakeCards())
            named.push_back(NameOf(uid));
        const auto take = [&]<class Message>(uint32_t command, uint64_t (Message::*uid)() const)
        {
            if (std::exchange(m_counts[command], server.Count(command)) != server.Count(command))
                named.push_back(NameOf((server.Asked<Message>(command).*uid)()));
        };
        take(Command::AddVip, &EditVipReq::uid);
        take(Command::ForbidSpeak, &AdminOperationReq::uid);
        take(Command::SetMicStatus, &SetMicStatusReq::uid);
        take(Command::AddUserAdore, &AddUserAdoreReq::to_uid);
        take(Command::Love, &LoveReq::love_uid);
        const std::u16string receiver = strip.Selector(u"SendTo")->GetText();
        if (std::exchange(m_receiver, receiver) != receiver)
            named.push_back(Util::Convert::Utf8FromWS(receiver));
        return named;
    }

    void ExpectToMeetWhomItSaw(const Place& place)
    {
        SCOPED_TRACE(place.what);
        if (!place.tab.empty())
            person.Click(place.tab);
        Turn(1000);
        for (const int stirs : {0, 1, 3})
        {
            const auto element = place.find();
            const std::string seen = NameBeside(element);
            const RECT around = element->GetRectInWindow();
            const POINT point{(around.left + around.right) / 2, (around.top + around.bottom) / 2};
            TakeNamed();
            boxAnswers = {{MessageBoxResult::FirstButton}};
            for (int stir = 0; stir < stirs; ++stir)
                Stir(), Turn(50);
            Act(point, place.button);
            const Names named = TakeNamed();
            if (stirs == 0 || !named.empty())
            {
                EXPECT_EQ(named, Names{seen}) << "after " << stirs << " moves";
            }
            TakeBoxes();
            Turn(2000);
        }
    }

    const GiftStrip strip{hostWindow, person};

private:
    std::map<uint32_t, size_t> m_counts;
    std::u16string m_receiver;
    uint64_t m_stirs = 0;
    uint64_t m_gifts = 0;
};

using TruthHandTest = TruthGameTest;
} // namespace

TEST_F(HandTest, WhatIsSentIsAboutWhomItSawWhenItSetOut)
{
    constexpr uint32_t left = QVMessage::LeftButton, right = QVMessage::RightButton;
    EnterAsHost();
    const ContestSteps steps{hostWindow, person};
    const auto inQueue = [this](std::u16string_view name) { return Row(u"WaitingUsers")->FindByName(name); };
    const auto onSeat = [this](std::u16string_view name) { return Find(u"seat_1_0")->FindByName(name); };
    const auto inAudience = [this](std::u16string_view name)
    { return Row(u"VisitorListView", 5)->FindByName(name); }; // below those with a role
    const auto inBrief = [this](std::u16string_view name)
    {
        person.Move(Find(u"RoomID"));
        Turn(1000);
        person.Move(Find(u"seat_1_0")->FindByName(u"head"));
        Turn(1000);
        return Find(u"UserBriefCtrl")->FindByName(name);
    };
    const auto inRanking = [&]() -> ComPtr<IQVElement>
    {
        steps.PointAt(steps.charm);
        Turn(1000);
        return steps.Rows()->GetItemFrame(0)->FindByName(u"name");
    };
    const auto inReceivers = [&]
    {
        if (!strip.Item(u"4号"))
            strip.Push(u"SendTo");
        Turn(1000);
        return strip.Item(u"4号")->FindByName(u"name");
    };
    Stir();
    const Place places[] = {
        {"brings up", u"TB_Male", [&] { return inQueue(u"UptoVip"); }, left},
        {"card of one who waits", u"TB_Male", [&] { return inQueue(u"head"); }, left},
        {"menu of one who waits", u"TB_Male", [&] { return inQueue(u"name"); }, right},
        {"menu of a guest", u"TB_Male", [&] { return onSeat(u"head"); }, right},
        {"voice of a guest", u"TB_Male", [&] { return onSeat(u"micLocker"); }, left},
        {"card from the panel", u"TB_Male", [&] { return inBrief(u"head"); }, left},
        {"menu from the panel", u"TB_Male", [&] { return inBrief(u"head"); }, right},
        {"super like", u"TB_Male", [&] { return inBrief(u"payAdoreBtn"); }, left},
        {"card of a visitor", u"TB_VisitorList", [&] { return inAudience(u"head"); }, left},
        {"menu of a visitor", u"TB_VisitorList", [&] { return inAudience(u"name"); }, right},
        {"card from the ranking", u"", inRanking, left},
        {"receiver of gifts", u"", inReceivers, left},
    };
    for (const Place& place : places)
        ExpectToMeetWhomItSaw(place);
}

TEST_F(HandTest, TheMenuIsThatOfTheGuestWhomTheHostSawBeforeThePanelCameOrWent)
{
    EnterAsHost();
    const auto opensMenu = [this](const ComPtr<IQVElement>& element)
    {
        person.Move(element);
        person.Press(QVMessage::RightButton);
        Turn(120); // the panel may come up in the middle of the click
        person.Release(QVMessage::RightButton);
        const auto menu = person.GetPopup();
        const bool isOpen = menu && menu->IsShown();
        if (isOpen)
            menu->Close();
        return isOpen;
    };
    const auto head = Find(u"seat_2_0")->FindByName(u"head");
    for (const uint64_t rest : {510, 1000, 400, 510, 700}) // the first one builds the panel
    {
        person.Move(Find(u"RoomID"));
        Turn(2000);
        person.Move(head);
        Turn(rest);
        EXPECT_TRUE(opensMenu(head)) << "after a rest of " << rest;
    }

    const auto panel = Find(u"UserBriefCtrl");
    const auto neighbour = Find(u"seat_2_1")->FindByName(u"head");
    person.Move(Find(u"RoomID"));
    Turn(2000);
    person.Move(head);
    Turn(600);
    ASSERT_FALSE(panel->IsHidden());
    QVListener listener;
    bool isHeard = false;
    listener.OnMessage(neighbour, QVMsg::RightClick,
                       [&](QVMessage& click) { isHeard = click.handled = true; });
    opensMenu(neighbour);
    EXPECT_TRUE(isHeard) << "the panel has just covered the neighbour";

    person.Move(Find(u"RoomID"));
    Turn(2000);
    person.Move(head);
    Turn(1000);
    ASSERT_FALSE(panel->IsHidden());
    serverRoom.StandUp(serverRoom.Dating().vip_users(1).uid());
    Turn(100);
    ASSERT_TRUE(panel->IsHidden());
    EXPECT_FALSE(opensMenu(panel->FindByName(u"trend"))) << "it lay over the neighbour";
}

TEST_F(HandTest, WhoeverHasWaitedForAPanelMayUseItAtOnce)
{
    serverRoom.StandUp(2008);
    roomServer.Enter(me, serverRoom);
    serverRoom.Sit(self, 8);
    Enter();
    Turn(5000);
    AwaitDownloads();
    person.pause = 0;
    QVListener listener;
    const std::pair<ComPtr<IQVElement>, std::u16string_view> panels[] = {
        {Find(u"myMic"), u"audioVolume"},
        {Find(u"myAudioPlayer"), u"audioVolume"},
        {Find(u"seat_1_3")->FindByName(u"head"), u"EmotonFacePanel"}};
    for (const auto& [element, name] : panels)
    {
        SCOPED_TRACE(Reach::PathOf(*element));
        person.Move(Find(u"RoomID"));
        Turn(2000);
        person.Move(element);
        Turn(600);
        const auto part = Find(name);
        ASSERT_TRUE(IsSeen(part));
        bool isHeard = false;
        listener.OnMessage(part, QVMsg::LeftClick, [&](QVMessage& click) { isHeard = click.handled = true; });
        person.Click(part);
        EXPECT_TRUE(isHeard);
    }
}

TEST_F(HandTest, TheHeartOfAGuestGoesToWhomTheGuestSaw)
{
    roomServer.Enter(me, serverRoom);
    serverRoom.StandUp(2008);
    serverRoom.Sit(self, 8);
    serverRoom.SetStage(STAGE_SELECT);
    Enter();
    Turn(5000);
    person.pause = 0;
    ExpectToMeetWhomItSaw({"heart", u"", [this] { return Find(u"seat_2_0")->FindByName(u"chooseLover"); }});
}

TEST_F(TruthHandTest, TheHostEndsTheAuctionAndTheGameThatWereSeen)
{
    EnterAsHost();
    const auto offer = [this](uint64_t guest)
    {
        Start(guest);
        Bid(rival, 10);
    };
    const auto clickAfter = [this](uint64_t milliseconds, std::u16string_view button)
    {
        Turn(milliseconds);
        const size_t before = server.Count(Command::AdminTruthAct);
        person.Click(button);
        Turn();
        return server.Count(Command::AdminTruthAct) == before
                   ? 0
                   : server.Asked<AdminTruthActReq>(Command::AdminTruthAct).uid();
    };
    person.pause = 0;
    offer(2001);
    Turn(1000);
    Operate(2001, TRUTH_ACT_OP_DONE);
    offer(2002);
    EXPECT_EQ(clickAfter(100, u"BtnDone"), 0u);
    Turn(1000);
    Bid(2003, 20);
    EXPECT_EQ(clickAfter(100, u"BtnDone"), 0u) << "it would go to another buyer than the one seen";
    EXPECT_EQ(clickAfter(1000, u"BtnDone"), 2002u);
    Turn(1000);
    Sell(2003, rival, 10);
    EXPECT_EQ(clickAfter(100, u"BtnEnd"), 0u);
    EXPECT_EQ(clickAfter(1000, u"BtnEnd"), 2003u);
}

TEST_F(TruthHandTest, TheWinnerAsksTheGuestWhoWasSeen)
{
    Enter();
    person.pause = 0;
    Sell(2001, self, 10);
    Turn(1000);
    Sell(2002, self, 10);
    person.Click(u"AskGuest");
    EXPECT_FALSE(Questions());
    Turn(1000);
    person.Click(u"AskGuest");
    ASSERT_TRUE(Questions());
    EXPECT_EQ(game->GetCurAnswerUid(), 2002u);
}

TEST_F(HandTest, AButtonThatDoesSomethingElseByNowTakesNoClickOnItsWay)
{
    EnterAsHost();
    serverRoom.SetVoice(2001, true);
    const struct
    {
        ComPtr<IQVElement> button;
        std::function<void()> change;
        uint32_t command; // that the click would send now
    } cases[] = {
        {Find(u"seat_2_0")->FindByName(u"micLocker"), [&] { serverRoom.SetVoice(2001, false); },
         Command::SetMicStatus},
        {Find(u"hostInOut"), [&] { serverRoom.StandUp(self); }, Command::JoinHost},
        {Find(u"UpDownSeat"), [&] { serverRoom.StandUp(self); }, Command::JoinWaiting},
    };
    for (const auto& [button, change, command] : cases)
    {
        SCOPED_TRACE(command);
        if (command == Command::JoinWaiting)
            serverRoom.StandUp(2008), serverRoom.Sit(self, 8);
        Turn(1000);
        const size_t before = server.Count(command);
        change();
        for (const bool isSeen : {false, true})
        {
            Turn(isSeen ? 1000 : 100);
            person.Click(button);
            Turn();
            EXPECT_EQ(server.Count(command) - before, isSeen);
        }
    }
}

TEST_F(HandTest, WhoGivesByHeartGivesWhatWasChosenToWhomeverWasChosen)
{
    Enter();
    Turn(5000);
    person.pause = 0;
    for (const auto& [selector, item, chosen] :
         {std::tuple(u"Gift", u"14", u"桃花"), {u"SendTo", u"2号", u"2号"}, {u"Count", u"10", u"10个"}})
    {
        strip.Push(selector);
        Turn(150);
        person.Click(strip.Item(item));
        EXPECT_EQ(strip.Selector(selector)->GetText(), chosen);
        Turn(150);
    }

    strip.Push(u"SendTo");
    Turn(1000);
    serverRoom.StandUp(2007);
    Turn(100);
    person.Click(strip.Item(u"5号"));
    EXPECT_EQ(strip.Selector(u"SendTo")->GetText(), u"5号") << "who stays, while another leaves";
}

TEST_F(HandTest, LosesNoClickOnWhatStandsStill)
{
    EnterAsHost();
    constexpr uint64_t ordinary = 450;
    QVListener listener;
    size_t tried = 0;
    for (const auto tab : {u"TB_Chat", u"TB_VisitorList", u"TB_Female"})
    {
        person.Click(tab);
        Turn(5000);
        for (const auto& element : Reach::Elements(*hostWindow))
        {
            const auto point = Reach::PointOf(*element);
            if (!point || !Query<IQVButton>(element))
                continue;
            int heard = 0;
            listener.OnMessage(element, QVMsg::LeftClick,
                               [&](QVMessage& click)
                               {
                                   ++heard;
                                   click.handled = true; // so that the click changes nothing in the room
                               });
            for (int click = 1; click <= 4; ++click)
            {
                // News of others changes nothing here.
                Turn(ordinary - 100);
                serverRoom.SetLover(2008, uint64_t(click % 2));
                roomServer.Get<Server::ChatFeature>().Say(*roomServer.FindUser(4001), "Hello");
                Turn(100);
                person.Move(*point);
                person.Press();
                person.Release();
                EXPECT_EQ(heard, click) << Reach::PathOf(*element);
            }
            listener.LeaveAll();
            ++tried;
        }
    }
    EXPECT_GT(tried, 50u);
}

TEST_F(HandTest, BringsUpOneGuestAfterTheOther)
{
    EnterAsHost();
    roomServer.settings.answerTime = 100;
    for (int32_t seat = 1; seat <= 8; ++seat)
        serverRoom.StandUp(serverRoom.Dating().vip_users(seat).uid());
    for (const uint64_t uid : {4001, 4003})
        serverRoom.Wait(uid, 0);
    person.Click(u"TB_Male");
    Turn(1000);
    const POINT top = *Reach::PointOf(*Row(u"WaitingUsers")->FindByName(u"UptoVip"));
    for (int32_t guests = 1; guests <= 4; ++guests)
    {
        Act(top, QVMessage::LeftButton);
        Turn(480);
        EXPECT_EQ(std::ranges::count_if(serverRoom.Dating().vip_users(),
                                        [](const VipUser& seat) { return seat.seat_no() && seat.uid(); }),
                  guests);
    }
}
