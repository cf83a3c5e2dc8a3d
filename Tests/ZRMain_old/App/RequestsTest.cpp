#include "Server/Features/Gift/Shop.h"
#include "Server/Features/TruthActGame/TruthActGameFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/AllCommands.h"
#include "Tests/Fixtures/GiftStrip.h"
#include "Tests/Fixtures/NoisyServer.h"
#include "Tests/ZRMain_old/App/Plugin/Profile/CardTest.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomNotice.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Include/IZRFirstChargeMgr.h"

using namespace mavu::love;

namespace
{
constexpr uint64_t hour = 3'600'000;

// How often the server is asked by a room in which nobody does anything.
class RequestsTest : public CardTest
{
protected:
    RequestsTest()
    {
        FillRoom();
        line.only = {Command::Heartbeat};
        server.behind = &line;
    }
    ~RequestsTest() override
    {
        Leave();
        server.Close();
        server.behind = &roomServer;
    }

    // How often the room sends each command within an hour.
    std::map<uint32_t, size_t> Listen(const std::function<void()>& eachSecond = [] {})
    {
        std::map<uint32_t, size_t> counts;
        for (const auto& [name, command] : allCommands)
            counts[command] = server.Count(command);
        for (uint64_t passed = 0; passed < hour; passed += 1000, Turn(1000))
            eachSecond();
        EXPECT_EQ(room->GetRoomState(), ZRRoomState::In);
        for (auto& [command, count] : counts)
            count = server.Count(command) - count;
        return counts;
    }

    NoisyServer line{roomServer};
};
} // namespace

TEST_F(RequestsTest, ALineThatLosesHeartbeatsMakesAtMostTwiceAsMany)
{
    Enter();
    Turn(60'000);
    const auto count = [this](uint32_t noise, size_t oneLostIn)
    {
        line.noise = noise;
        line.oneLostIn = oneLostIn;
        size_t sum = 0;
        for (const auto& [command, times] : Listen())
            sum += times;
        return sum;
    };
    const size_t usual = count(NoisyServer::None, 1);
    EXPECT_GT(usual, 600u) << "the heartbeats at least";
    for (const size_t oneLostIn : {10, 3})
        EXPECT_LE(count(NoisyServer::Lost, oneLostIn), 2 * usual) << "one lost in " << oneLostIn;
}

TEST_F(RequestsTest, AnHourInWhichEachSecondHeartbeatIsRefusedBringsFewForEachThing)
{
    // There is a guest on the big screen, whose whole profile is shown.
    serverRoom.SetStage(STAGE_INTRO);
    EXPECT_EQ(roomServer.Get<Server::TruthActGameFeature>().Operate(serverRoom, 2001, TRUTH_ACT_OP_0), 0u);
    Enter();
    Turn(60'000);
    size_t refused = 0;
    auto counts = Listen(
        [&]
        {
            const bool isNext = server.Count(Command::Heartbeat) % 2;
            refused += isNext;
            roomServer.Refuse(Command::Heartbeat, isNext ? 39001 : 0);
        });
    EXPECT_GT(refused, 1000u);
    counts.erase(Command::Heartbeat);
    // Each request for a profile brings two of these: one for the own account, and one for those of others.
    counts[Command::BatchGetUserFlickInfo] /= 2;
    for (const auto& [command, times] : counts)
        EXPECT_LE(times, 15u) << command;
}

// The server does what it is told, but its answer is lost; then the line breaks for a moment.
TEST_F(RequestsTest, OneClickDoesAThingOnceWhateverBecomesOfTheAnswer)
{
    auto& rules = roomServer.Get<Server::TruthActGameFeature>();
    Server::Wallet& wallet = roomServer.Get<Server::WalletFeature>().Of(me);
    const auto game = Util::Core::GetService<IZRTruthActGameMgr>();
    const GiftStrip strip{hostWindow, person};
    host.messageBoxes->answer = [](IQVStandardWin&)
    { return HostMessageBoxes::Answer{MessageBoxResult::FirstButton}; };
    wallet.balance = 1000;
    serverRoom.SetRole(me, USER_TYPE_ADMIN);
    serverRoom.SetStage(STAGE_INTRO);
    Enter();
    Turn(3000);

    const auto click = [&](std::u16string_view name) { return [=, this] { person.Click(name); }; };
    const struct
    {
        uint32_t command;
        std::function<void()> act;
        uint32_t price = 0;
    } deeds[] = {
        {Command::SendGift,
         [&]
         {
             strip.Choose(u"Gift", Util::Text::FromNumber(Server::Shop::kiss));
             strip.Choose(u"SendTo", u"1号");
             person.Click(u"GiveAway");
         },
         Server::Shop::Find(Server::Shop::kiss)->price},
        {Command::AddUserAdore,
         [&]
         {
             OpenCard(2001);
             CardTest::Click(u"SuperLoveBtn");
             card->Close();
         },
         10},
        {Command::FirstChargeGift,
         [&]
         {
             wallet.hasFirstChargeRight = true;
             Util::Core::GetService<IZRFirstChargeMgr>()->BuyFirstChargeGift();
         },
         FirstChargePackPrice},
        {Command::AddTruthActPrice,
         [&]
         {
             EXPECT_EQ(rules.Operate(serverRoom, 2001, TRUTH_ACT_OP_0), 0u);
             Turn();
             person.Click(u"AddPrice");
             EXPECT_EQ(rules.Operate(serverRoom, 2001, TRUTH_ACT_OP_DONE), 0u);
         },
         10},
        {Command::SubmitQuestion, [&] { game->SubmitQuestion(2001, u"Why?"); }},
        {Command::FavorRoom, click(u"FavorRoom")},
        {Command::JoinWaiting, click(u"UpDownSeat")},
        {Command::QuitWaiting, click(u"UpDownSeat")},
        {Command::JoinHost,
         [&]
         {
             serverRoom.StandUp(hostUid);
             Turn();
             person.Click(u"hostInOut");
         }},
        {Command::SetDatingStage, click(u"datingStage")},
        {Command::KickOutRoom, [&] { room->KickOutRoom(2006, ""); }},
        {Command::SetRoomNotice, [&] { room->GetRoomNotice()->SetNotice(u"Welcome"); }},
    };
    for (const auto& [command, act, price] : deeds)
    {
        SCOPED_TRACE(command);
        const size_t before = server.Count(command);
        const uint32_t balance = wallet.balance;
        server.Delay(command, hour);
        act();
        Turn(host.settings.channelTimeOut + 500);
        server.Delay(command, 0);
        server.Refuse();
        Turn(6000);
        server.Refuse(false);
        Turn(120'000);
        EXPECT_EQ(server.Count(command), before + 1);
        EXPECT_EQ(wallet.balance, balance - price);
        EXPECT_EQ(TextOf(u"financeText"), std::to_string(wallet.balance));
    }
}
