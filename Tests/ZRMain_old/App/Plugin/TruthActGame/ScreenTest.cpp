#include "Tests/ZRMain_old/App/Plugin/TruthActGame/TruthGameTest.h"

#include "Platform/Core/Private/Waiting.h"
#include "Platform/Gui/Listener.h"
#include "Tests/Server/TestClient.h"

using namespace mavu::love;
using testing::ElementsAre;

namespace
{
class TruthScreenTest : public TruthGameTest
{
protected:
    // 0 leaves the seat empty. The simulated server would end the game.
    void PushHost(uint64_t uid)
    {
        DatingInfoPush push;
        push.set_room_id(serverRoom.Id());
        EssentialDatingInfo& dating = *push.mutable_dating_info() = serverRoom.Dating();
        dating.set_seq(dating.seq() + ++m_pushes);
        dating.set_game_model(MODEL_TRUTH);
        dating.mutable_vip_users(0)->set_uid(uid);
        server.Push(Push::DatingInfo, push);
        Turn();
    }

private:
    uint32_t m_pushes = 0;
};

class TruthClockTest : public testing::WithParamInterface<int64_t>, public TruthGameTest
{
};
} // namespace

INSTANTIATE_TEST_SUITE_P(ServerAhead, TruthClockTest, testing::Values(3'600'400, -3'600'700));

TEST_P(TruthClockTest, CountsByTheServersClockAndClosesOnce)
{
    const auto serverTime = [] { return Clock::UnixMilliseconds() + uint64_t(GetParam()); };
    EnterRoomRsp welcome;
    TestClient(roomServer, self).Enter(serverRoom, &welcome);
    welcome.set_server_time(serverTime());
    server.Hold(Command::EnterRoom);
    loop.PostDelayedTask([&] { server.Reply(Command::EnterRoom, welcome); }, 5);
    server.Hold(Command::GetTruthActInfo);
    server.Hold(Command::AdminTruthAct);
    EnterAsHost();

    const uint64_t start = serverTime() - 10'000;
    PushAuction(start, 30, 10);
    for (int32_t left = 20; left > 1; --left, Turn(1000))
        EXPECT_NEAR(std::stoi(TextOf(u"CountDownTime")), left, 1);
    EXPECT_EQ(server.Count(Command::AdminTruthAct), 0u);
    Turn(2000);
    EXPECT_EQ(server.Asked<AdminTruthActReq>(Command::AdminTruthAct).op(), TRUTH_ACT_OP_DONE);
    // A last bid arrives before the answer.
    PushAuction(start, 30, 20);
    Turn(4000);
    EXPECT_EQ(server.Count(Command::AdminTruthAct), 1u);
}

TEST_F(TruthScreenTest, TheRingTurnsGreyWhateverTheLength)
{
    constexpr uint32_t red = 0xFFED5565;
    constexpr uint32_t grey = 0xFF808080;
    Enter();
    Turn(3000);
    const auto ring = [&](int64_t secondsAgo, uint64_t length)
    {
        PushAuction(Clock::UnixMilliseconds() - uint64_t(secondsAgo * 1000), length);
        return std::pair(CountPixels(Find(u"HeadImageFrame"), red),
                         CountPixels(Find(u"HeadImageFrame"), grey));
    };
    const auto whole = ring(0, 1000);
    EXPECT_GT(whole.first, 100u);
    const auto late = ring(750, 1000);
    EXPECT_NEAR(double(late.second) / double(late.first + late.second), 0.75, 0.1);
    const auto early = ring(-500, 1000);
    EXPECT_EQ(early.second, 0u);
    EXPECT_NEAR(double(early.first), double(whole.first), 10);
    EXPECT_EQ(ring(-500, 0), (std::pair<size_t, size_t>()));
}

TEST_F(TruthScreenTest, ATickRepaintsTheRingAlone)
{
    Enter();
    Turn(20'000);
    Start(2001);
    AwaitDownloads();
    person.GetPixel({});

    std::set<std::u16string> painted;
    QVListener listener;
    for (const auto name : {u"HeadImageFrame", u"CountDownTime", u"SellingPrice", u"AddPrice", u"NoBidTip"})
        listener.OnMessage(Find(name), QVMsg::Paint, [&, name](QVMessage&) { painted.insert(name); });
    Turn(20'000);
    person.GetPixel({});
    EXPECT_THAT(painted, ElementsAre(u"CountDownTime", u"HeadImageFrame"));
}

TEST_F(TruthScreenTest, HasOneTimerDuringAnAuctionAndNoneOtherwise)
{
    // Counts the timers when everything that is under way has ended.
    const auto countTimers = [this](uint64_t after = 15'000)
    {
        AwaitDownloads();
        Turn(after);
        AwaitDownloads();
        return AsyncTask::CountWaiting(3'600'000);
    };
    Enter();
    const size_t idle = countTimers();
    const std::function<void()> endings[] = {[&] { Operate(2001, TRUTH_ACT_OP_END); }, [&] { Turn(16'000); },
                                             [&] { serverRoom.StandUp(2001); }};
    for (const auto& end : endings)
    {
        SCOPED_TRACE(&end - endings);
        rules.Operate(serverRoom, 2001, TRUTH_ACT_OP_END);
        Start(2001);
        EXPECT_EQ(countTimers(), idle + 1);
        end();
        EXPECT_EQ(countTimers(10), idle);
    }

    Sell(2003, self, 10);
    Click(u"BtnAsk");
    Click(InQuestions(u"selectQuesLib"));
    Click(InQuestions(u"BtnClose"));
    EXPECT_EQ(countTimers(), idle);
    // The plugin has no timer in a quiet room either: without the plugin, there are as many.
    center->GetPlugin(ZRPluginKey::TruthActGame)->Uninit();
    EXPECT_EQ(countTimers(), idle);
}

TEST_F(TruthScreenTest, TheBidButtonComesBackHoweverABidEnds)
{
    wallets.Of(me).balance = 100;
    Enter();
    Turn(3000);
    Start(2001);
    server.Hold(Command::AddTruthActPrice);
    const struct
    {
        std::function<void()> end;
        size_t queries;
        std::vector<std::string> boxes;
    } cases[] = {{[&] { server.Reply(Command::AddTruthActPrice, {}, ErrorCode::BalanceTooLow); },
                  1,
                  {"余额不足，竞拍失败"}},
                 {[&] { server.Reply(Command::AddTruthActPrice, "\xFF"); }, 1, {}},
                 {[&] { Turn(11'000); }, 1, {}}};
    for (const auto& test : cases)
    {
        SCOPED_TRACE(&test - cases);
        const size_t queries = server.Count(Command::GetTruthActInfo);
        Click(u"AddPrice");
        EXPECT_FALSE(Find(u"AddPrice")->IsEnabled());
        test.end();
        Turn(500);
        EXPECT_TRUE(Find(u"AddPrice")->IsEnabled());
        EXPECT_EQ(server.Count(Command::GetTruthActInfo) - queries, test.queries);
        EXPECT_EQ(TakeBoxes(), test.boxes);
    }

    // The highest price plus ten must not become 9.
    PushAuction(Clock::UnixMilliseconds(), 30, UINT32_MAX);
    Click(u"AddPrice");
    EXPECT_THAT(TakeBoxes(), ElementsAre("余额不足，无法竞拍，请充值"));

    PushAuction(Clock::UnixMilliseconds(), 30);
    server.Refuse();
    Click(u"AddPrice");
    EXPECT_TRUE(Find(u"AddPrice")->IsEnabled());
    server.Refuse(false);
}

TEST_F(TruthScreenTest, ABalanceThatIsOnItsWayStopsNoBid)
{
    wallets.Of(me).balance = 500;
    server.Delay(Command::GetBalance, 9000);
    server.Delay(Command::GetTruthActBalance, 9000);
    Enter();
    Turn(3000);
    Start(2001);
    Click(u"AddPrice");
    EXPECT_THAT(TakeBoxes(), testing::IsEmpty());
    EXPECT_EQ(TextOf(u"SellingPrice"), "10");
}

TEST_F(TruthScreenTest, TheGuestOnSaleCannotBuyAQuestionToOneself)
{
    Enter();
    serverRoom.Sit(me.Uid(), 5);
    Start(me.Uid());
    EXPECT_TRUE(IsSeen(Find(u"AddPrice")));
    EXPECT_FALSE(Find(u"AddPrice")->IsEnabled());
}

TEST_F(TruthScreenTest, ADoubleClickBidsOnceAndABidWithoutAnAnswerIsSeenToBePaid)
{
    wallets.Of(me).balance = 100;
    Enter();
    Turn(3000);
    Start(2001);
    server.Delay(Command::AddTruthActPrice, host.settings.channelTimeOut + 1);
    QVListener listener;
    listener.On(Find(u"AddPrice"), QVEvent::Click, [this] { Turn(host.settings.channelTimeOut); });
    person.DoubleClick(Find(u"AddPrice"));
    EXPECT_EQ(server.Count(Command::AddTruthActPrice), 1u);
    Operate(2001, TRUTH_ACT_OP_DONE);
    EXPECT_EQ(TextOf(u"financeText"), "90");
}

TEST_F(TruthScreenTest, EndsNothingWhenTheGameHasGoneOnBehindTheQuestion)
{
    EnterAsHost();
    Start(2001);
    Bid(rival, 10);
    host.messageBoxes->answer = [this](IQVStandardWin&)
    {
        Operate(2001, TRUTH_ACT_OP_DONE);
        Start(2002);
        return HostMessageBoxes::Answer{MessageBoxResult::FirstButton};
    };
    Click(u"BtnEnd");
    EXPECT_EQ(TextOf(u"UserName"), "2号嘉宾");
    EXPECT_EQ(server.Count(Command::AdminTruthAct), 0u);
}

TEST_F(TruthScreenTest, GoesWithTheHostAlsoWhenTheServerLetsTheGameRun)
{
    Enter();
    Turn(3000);
    PushAuction(Clock::UnixMilliseconds(), 30);
    ASSERT_TRUE(IsSeen(Screen()));
    const size_t balances = server.Count(Command::GetTruthActBalance);
    PushHost(0);
    EXPECT_TRUE(Screen()->IsHidden());
    EXPECT_EQ(server.Count(Command::GetTruthActBalance), balances + 1);
    PushAuction(Clock::UnixMilliseconds(), 30);
    EXPECT_TRUE(Screen()->IsHidden());
}

TEST_F(TruthScreenTest, AHostWhoComesBackFindsTheAuctionAndClosesIt)
{
    EnterAsHost();
    Turn(3000); // by then the client has asked for the game
    server.Hold(Command::AdminTruthAct);
    PushAuction(Clock::UnixMilliseconds(), 30, 10);
    PushHost(0);
    Turn(5000);
    PushHost(self);
    ASSERT_TRUE(IsSeen(Screen()));
    EXPECT_NEAR(std::stoi(TextOf(u"CountDownTime")), 25, 1);
    Turn(26'000);
    EXPECT_EQ(server.Count(Command::AdminTruthAct), 1u);
}

TEST_F(TruthScreenTest, AsksAServerThatRefusesToCloseForAnHourAFewTimes)
{
    EnterAsHost();
    Start(2001);
    roomServer.Refuse(Command::AdminTruthAct, 5);
    Turn(3'600'000);
    EXPECT_LT(server.Count(Command::AdminTruthAct), 9u);
}
