#include "Platform/Core/Clock.h"
#include "Platform/Core/MessageLoop.h"
#include "Platform/Core/Text.h"
#include "Server/Demo.h"
#include "Server/Features/TruthActGame/Library.h"
#include "Server/Features/TruthActGame/TruthActGameFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Server/RoomChat.h"
#include "Tests/Server/TestClient.h"

#include <gmock/gmock.h>

using namespace mavu::love;
using namespace Server;
using testing::ElementsAre;

namespace
{
class TruthServerTest : public testing::Test
{
protected:
    TruthServerTest()
    {
        Clock::DriveByHand();
        server.Register(1001, {.payAppId = "7", .payOpenId = "id", .payOpenKey = "secret"});
    }

    // The record of the guest on the screen.
    const TruthActUser& Current()
    {
        const auto found = std::ranges::find(state.user_list(), state.cur_uid(), &TruthActUser::uid);
        return found == state.user_list().end() ? TruthActUser::default_instance() : *found;
    }

    AsyncTask::MessageLoop loop;
    RoomServer server;
    Room& room = server.AddRoom({.id = 10888, .showNo = 888, .name = "Room", .womenFirst = true});
    User& me = server.AddUser(1001, "Self", GENDER_MALE);
    TestClient client{server, 1001};
    TruthActGameFeature& rules = server.Get<TruthActGameFeature>();
    WalletFeature& wallets = server.Get<WalletFeature>();
    const TruthActInfo& state = rules.StateOf(room);
};

class TruthRulesTest : public TruthServerTest
{
protected:
    TruthRulesTest()
    {
        for (User* user : {&me, &rival})
        {
            server.Enter(*user, room);
            wallets.Credit(*user, 50);
        }
        for (int32_t seatNo = 0; seatNo <= 2; ++seatNo)
        {
            server.Enter(server.AddUser(50 + uint64_t(seatNo), "Seated", GENDER_FEMALE), room);
            room.Sit(50 + uint64_t(seatNo), seatNo);
        }
        room.SetStage(STAGE_INTRO);
    }

    template <class Request>
    Request About(uint64_t guest)
    {
        Request request;
        request.set_room_id(room.Id());
        request.set_uid(guest);
        return request;
    }
    uint32_t Operate(uint64_t guest, TruthActOp operation, TestClient* asker = nullptr)
    {
        auto request = About<AdminTruthActReq>(guest);
        request.set_op(operation);
        return (asker ? *asker : host).Ask(Command::AdminTruthAct, request);
    }
    uint32_t Bid(uint32_t price, const char* key = "secret")
    {
        auto request = About<AddTruthActPriceReq>(51);
        request.set_price(price);
        request.set_auth_app_id(7);
        request.set_auth_id("id");
        request.set_auth_key(key);
        return client.Ask(Command::AddTruthActPrice, request);
    }
    uint32_t Ask(TestClient& asker, const std::string& question)
    {
        auto request = About<SubmitQuestionReq>(51);
        request.set_question(question);
        return asker.Ask(Command::SubmitQuestion, request);
    }
    uint32_t SetMode(TestClient& asker, DATING_GAME_MODEL mode)
    {
        SetGameModelReq request;
        request.set_room_id(room.Id());
        request.set_game_model(mode);
        return asker.Ask(Command::SetGameModel, request);
    }

    User& rival = server.AddUser(60, "Rival", GENDER_MALE);
    TestClient host{server, 50};
};

class TruthPlayTest : public TruthServerTest
{
protected:
    // The seconds until it holds; a failure after ten minutes.
    int Until(const std::function<bool()>& condition)
    {
        int seconds = 0;
        for (; !condition() && seconds < 600; ++seconds)
            Clock::Advance(1000);
        EXPECT_LT(seconds, 600);
        return seconds;
    }
    int Until(TruthActUserState wanted)
    {
        return Until([&] { return Current().state() == wanted; });
    }
    bool HasSpoken(uint64_t uid)
    {
        return std::ranges::any_of(client.TakeRaw(RoomChat::Said),
                                   [=](const auto& line) { return RoomChat::Read(*line)->sender == uid; });
    }
};
} // namespace

TEST_F(TruthRulesTest, RefusesWhatIsNotSomebodysMoveNow)
{
    EXPECT_EQ(Operate(51, TRUTH_ACT_OP_0, &client), ErrorCode::NoAuth);
    EXPECT_EQ(SetMode(client, MODEL_TRUTH), ErrorCode::NoAuth);
    EXPECT_EQ(Operate(60, TRUTH_ACT_OP_0), Refusal::NotNow);
    EXPECT_EQ(Bid(10), Refusal::NotNow);
    EXPECT_EQ(SetMode(host, MODEL_TRUTH), 0u);
    EXPECT_EQ(room.Dating().game_model(), MODEL_DEFAULT) << "nobody is on the screen";

    ASSERT_EQ(Operate(51, TRUTH_ACT_OP_0), 0u);
    EXPECT_EQ(room.Dating().game_model(), MODEL_TRUTH);
    EXPECT_EQ(Operate(52, TRUTH_ACT_OP_0), Refusal::NotNow);
    for (const TruthActOp operation : {TRUTH_ACT_OP_DONE, TRUTH_ACT_OP_QUESTION_FINISHED})
        EXPECT_EQ(Operate(51, operation), Refusal::NotNow);
    EXPECT_EQ(Bid(0), Refusal::NotNow);
    EXPECT_EQ(Bid(10, "guess"), ErrorCode::SignInExpired);
    EXPECT_EQ(Bid(51), ErrorCode::BalanceTooLow);
    ASSERT_EQ(Bid(50), 0u);
    EXPECT_EQ(Bid(50), Refusal::NotNow);
    EXPECT_EQ(Ask(client, "Too soon"), Refusal::NotNow);
    EXPECT_EQ(wallets.Of(me).balance, 50u);

    ASSERT_EQ(Operate(51, TRUTH_ACT_OP_DONE), 0u);
    EXPECT_EQ(Operate(51, TRUTH_ACT_OP_DONE), Refusal::NotNow);
    EXPECT_EQ(wallets.Of(me).balance, 0u);
    wallets.Credit(me, 60);
    EXPECT_EQ(Bid(60), Refusal::NotNow);
    EXPECT_EQ(Ask(host, "Not mine"), ErrorCode::NoAuth);
    EXPECT_EQ(Ask(client, std::string(51, '?')), Refusal::BadRequest);
    EXPECT_EQ(Ask(client, " "), Refusal::BadRequest);
    ASSERT_EQ(Ask(client, "Why?"), 0u);
    EXPECT_EQ(Ask(client, "Again"), Refusal::NotNow);

    const auto pushes = host.Take<TruthActPush>(Push::TruthAct);
    ASSERT_EQ(pushes.size(), 4u) << "one for each change";
    EXPECT_EQ(pushes.back().truth_act_info().user_list(0).ask_list(0).question(), "Why?");
    EXPECT_THAT(pushes.back().SerializeAsString(), testing::Not(testing::HasSubstr("secret")));
}

TEST_F(TruthRulesTest, SellsToTheBestBidderWhoIsThereAndCanStillPay)
{
    Operate(51, TRUTH_ACT_OP_0);
    Bid(10);
    ASSERT_TRUE(wallets.Spend(me, 45));
    EXPECT_EQ(Operate(51, TRUTH_ACT_OP_DONE), ErrorCode::BalanceTooLow);
    EXPECT_EQ(Current().auction_list_size(), 0);

    wallets.Credit(me, 45);
    User& leaver = *server.FindUser(52);
    wallets.Credit(leaver, 50);
    rules.Bid(room, rival, 51, 10);
    Bid(20);
    rules.Bid(room, leaver, 51, 30);
    server.Leave(leaver);
    ASSERT_TRUE(wallets.Spend(me, 45));
    EXPECT_EQ(Operate(51, TRUTH_ACT_OP_DONE), 0u);
    EXPECT_EQ(Current().ask_list(0).name(), "Rival");
    EXPECT_EQ(wallets.Of(rival).balance, 40u);
}

TEST_F(TruthRulesTest, GuestHostAndStageEndTheGameAndItsMode)
{
    const std::function<void()> endings[] = {[&] { room.StandUp(51); }, [&] { room.StandUp(50); },
                                             [&] { room.SetStage(STAGE_SELECT); }};
    for (const auto& end : endings)
    {
        room.Sit(50, 0);
        room.Sit(51, 1);
        room.SetStage(STAGE_INTRO);
        ASSERT_EQ(Operate(51, TRUTH_ACT_OP_0), 0u);
        end();
        Clock::Advance(0);
        const TruthActInfo told = client.Take<TruthActPush>(Push::TruthAct).back().truth_act_info();
        EXPECT_TRUE(told.user_list().empty() && !told.cur_uid());
        EXPECT_EQ(room.Dating().game_model(), MODEL_DEFAULT);
    }
    EXPECT_EQ(Operate(51, TRUTH_ACT_OP_0), Refusal::NotNow) << "only during the introductions";
}

TEST_F(TruthPlayTest, ANewcomerSeesAWholeGameAndThenACoupleWithinFiveMinutes)
{
    const Demo demo(server, 1001, false);
    server.Enter(me, room);
    int seconds = Until(TRUTH_ACT_STATE_SELLING);
    EXPECT_GT(seconds, 20) << "introductions come first";
    seconds += Until(TRUTH_ACT_STATE_SALE_CLOSED);
    EXPECT_GE(Current().auction_list(0).price(), 30u);
    EXPECT_EQ(Until(TRUTH_ACT_STATE_ASKING), 2);
    seconds += 2 + Until(TRUTH_ACT_STATE_ASKED);
    EXPECT_EQ(
        std::ranges::count(Library::Entries(), Current().ask_list(0).question(), &Library::Entry::question),
        1);
    client.TakeRaw(RoomChat::Said);
    seconds += Until(TRUTH_ACT_STATE_FINISHED);
    EXPECT_TRUE(HasSpoken(state.cur_uid()));
    seconds += Until(TRUTH_ACT_STATE_NONE);
    EXPECT_EQ(room.Stage(), STAGE_INTRO);
    seconds += Until([&] { return room.Stage() == STAGE_RESULT; });
    // With a minute to spare, for a user who wins and does not ask.
    EXPECT_LT(seconds, 240);
}

TEST_F(TruthPlayTest, EachRoundHasOneGameAndSomeFindNoBidder)
{
    const Crowd crowd(server, room, {});
    std::vector<bool> sold;
    for (int round = 0; round < 4; ++round)
    {
        Until(TRUTH_ACT_STATE_SELLING);
        Until([&] { return Current().state() != TRUTH_ACT_STATE_SELLING; });
        sold.push_back(state.cur_uid());
        Until(TRUTH_ACT_STATE_NONE);
        EXPECT_LE(Until([&] { return room.Stage() == STAGE_SELECT; }), 1);
    }
    EXPECT_THAT(sold, ElementsAre(true, true, false, true));
}

TEST_F(TruthPlayTest, PeopleOutbidAClientBelowThirtyWhoThenHasAMinuteToAsk)
{
    const Crowd crowd(server, room, {});
    server.Enter(me, room);
    wallets.Credit(me, 50);
    Until(TRUTH_ACT_STATE_SELLING);
    ASSERT_EQ(rules.Bid(room, me, state.cur_uid(), 10), 0u);
    Until([&] { return Current().auction_list_size() == 2; });
    ASSERT_EQ(rules.Bid(room, me, state.cur_uid(), 30), 0u);
    Until(TRUTH_ACT_STATE_ASKING);
    EXPECT_EQ(Current().ask_list(0).uid(), me.Uid());
    EXPECT_EQ(wallets.Of(me).balance, 20u);
    EXPECT_EQ(Until(TRUTH_ACT_STATE_NONE), 60);
}

TEST_F(TruthPlayTest, ASeatedClientIsSoldAndPeoplePlayWithOneWhoLeads)
{
    const Crowd crowd(server, room, {});
    server.Enter(me, room);
    room.Sit(me.Uid(), 5);
    Until(TRUTH_ACT_STATE_SELLING);
    EXPECT_EQ(state.cur_uid(), me.Uid());

    room.SetRole(me, USER_TYPE_ADMIN);
    room.Sit(me.Uid(), 0);
    room.SetStage(STAGE_INTRO);
    const uint64_t guest = crowd.Guests().at(0)->Uid();
    ASSERT_EQ(rules.Operate(room, guest, TRUTH_ACT_OP_0), 0u);
    Clock::Advance(60'000);
    EXPECT_EQ(Current().state(), TRUTH_ACT_STATE_SELLING) << "the client closes";
    ASSERT_EQ(rules.Operate(room, guest, TRUTH_ACT_OP_DONE), 0u);
    Until(TRUTH_ACT_STATE_ASKED);
    client.TakeRaw(RoomChat::Said);
    Clock::Advance(60'000);
    EXPECT_TRUE(HasSpoken(guest));
    EXPECT_EQ(Current().state(), TRUTH_ACT_STATE_ASKED) << "the client marks";
}
