#include "Tests/ZRMain_old/App/Plugin/TruthActGame/TruthGameTest.h"

#include "Server/People.h"

using namespace mavu::love;
using Util::Convert::Utf8FromWS;

namespace
{
using TruthManagerTest = TruthGameTest;

// All texts of a guest bear the guest's uid.
std::string Marked(const char* text, uint64_t uid) { return text + std::to_string(uid); }

TruthActPush RandomState(std::mt19937& dice, uint32_t roomId)
{
    const auto roll = [&](size_t count) { return Server::Roll(dice, count); };
    const uint64_t now = Clock::UnixMilliseconds();
    const uint64_t times[] = {0, now, now - 29'000, now + 99'000, UINT64_MAX};
    const uint64_t lengths[] = {0, 1, 30, INT64_MAX, UINT64_MAX};
    const uint32_t prices[] = {0, 10, INT32_MAX, UINT32_MAX};

    TruthActPush push;
    TruthActInfo& state = *push.mutable_truth_act_info();
    state.set_value_1(0);
    state.set_room_id(roomId);
    const size_t count = roll(20) ? roll(9) : roll(201);
    const uint64_t first = 2001 + roll(3);
    state.set_cur_uid(roll(10) ? first + roll(count + 1) : 0);
    for (uint64_t uid = first; uid < first + count; ++uid)
    {
        TruthActUser& guest = *state.add_user_list();
        guest.set_uid(uid);
        guest.set_state(TruthActUserState(roll(6)));
        guest.set_start_time(Server::Pick(dice, times));
        guest.set_count_down(Server::Pick(dice, lengths));
        if (roll(2))
        {
            TruthActAuctionUser& bid = *guest.add_auction_list();
            bid.set_uid(1001 + roll(2));
            bid.set_name(Marked("bidder", uid));
            bid.set_price(Server::Pick(dice, prices));
        }
        if (roll(2))
        {
            TruthActAskUser& asker = *guest.add_ask_list();
            asker.set_uid(1001 + roll(2));
            asker.set_name(Marked("asker", uid));
            asker.set_question(Marked("question", uid));
        }
    }
    return push;
}

auto IsOf(const char* text, uint64_t uid) { return testing::AnyOf("", Marked(text, uid)); }
} // namespace

TEST_F(TruthManagerTest, TheSameGuestKeepsNamesAndAnotherInheritsNone)
{
    Enter();
    Sell(2001, rival, 10);
    Ask(rival, 2001, "One\rline");
    TruthActPush push;
    TruthActInfo& state = *push.mutable_truth_act_info() = rules.StateOf(serverRoom);
    TruthActUser& guest = *state.mutable_user_list(0);
    guest.clear_auction_list();
    guest.clear_ask_list();
    for (const uint64_t uid : {2001, 2002})
    {
        guest.set_uid(uid);
        state.set_cur_uid(uid);
        server.Push(Push::TruthAct, push);
        Turn();
        const bool isSame = uid == 2001;
        EXPECT_EQ(game->GetNowUserInfo().price, 0u);
        EXPECT_EQ(game->GetNowUserInfo().bidderName, isSame ? u"Rival" : u"");
        EXPECT_EQ(game->GetNowUserInfo().question, isSame ? u"One line" : u"");
        EXPECT_EQ(game->GetAskingQuesList().at(0).askerName, isSame ? u"Rival" : u"");
    }
}

TEST_F(TruthManagerTest, WhatCannotBeReadOrIsForAnotherRoomChangesNothing)
{
    wallets.Of(me).balance = 70;
    Enter();
    Start(2001);
    game->QueryQuestionsLib(ZRQuesLibPage::First);
    Turn();
    const uint32_t commands[] = {Command::GetTruthActBalance, Command::SetGameModel,
                                 Command::GetQuestionsList, Command::GetTruthActInfo};
    for (const uint32_t command : commands)
        server.Hold(command);
    game->RequestBalance();
    game->SetTruthGameMode(2);
    game->SetTruthGameMode(ZRTruthScreenMode::Dating);
    game->QueryQuestionsLib(ZRQuesLibPage::Next);
    game->QueryTruthActInfo();
    Turn();
    for (const uint32_t command : commands)
        EXPECT_TRUE(server.Reply(command, "\xFF"));
    TruthActPush foreign;
    *foreign.mutable_truth_act_info() =
        rules.StateOf(roomServer.AddRoom({.id = 7, .showNo = 7, .name = "Other"}));
    server.Push(Push::TruthAct, foreign);
    server.Push(Push::TruthAct, "\xFF");
    Turn();

    EXPECT_EQ(server.Count(Command::SetGameModel), 1u);
    EXPECT_EQ(TextOf(u"financeText"), "70");
    EXPECT_EQ(game->GetQuestionsLib().size(), 5u);
    EXPECT_TRUE(IsSeen(Screen()));
}

TEST_F(TruthManagerTest, KeepsItsRecordsAndNotTheRoomThatWasLeft)
{
    Enter();
    Start(2003);
    EXPECT_EQ(game->GetUserSeatId(2003), 3);
    Leave();
    EXPECT_EQ(game->GetUserState(2003), ZRTruthState::Auction);
    EXPECT_EQ(game->GetUserSeatId(2003), 0);
    EXPECT_EQ(game->GetUserBaseInfo(2003).nick, u"");
    game->AdminTruthAct(2003, ZRTruthOperation::End);
    Turn(5000);
    EXPECT_EQ(server.Count(Command::AdminTruthAct) + server.Count(Command::GetTruthActInfo), 0u);
}

TEST_F(TruthManagerTest, TakesTheModeOfARoomThatIsEnteredAgainUnchanged)
{
    roomServer.AddRoom({.id = 10520, .showNo = 520, .name = "Side room"});
    Enter();
    Start(2003);
    Leave();
    Enter(520);
    EXPECT_EQ(game->GetScreenMode(), ZRTruthScreenMode::Dating);
    Leave();
    Enter();
    EXPECT_EQ(game->GetScreenMode(), ZRTruthScreenMode::Truth);
}

TEST_F(TruthManagerTest, NoGuestGetsAnothersBidderOrQuestionInTenThousandStates)
{
    std::mt19937 dice(23);
    const auto roll = [&](size_t count) { return Server::Roll(dice, count); };
    const google::protobuf::LogSilencer silence;
    size_t rowsSeen = 0;
    const auto step = [&]
    {
        std::string bytes =
            RandomState(dice, roll(10) ? serverRoom.Id() : uint32_t(dice())).SerializeAsString();
        if (roll(20) == 0)
        {
            // What can still be read of this may name anybody, so the server's own state clears it away.
            std::string damaged = bytes;
            damaged[roll(damaged.size())] = char(dice());
            server.Push(Push::TruthAct, damaged);
            TruthActPush sound;
            *sound.mutable_truth_act_info() = rules.StateOf(serverRoom);
            server.Push(Push::TruthAct, sound);
        }
        if (roll(10) == 0)
            bytes.resize(roll(bytes.size()));
        server.Push(Push::TruthAct, bytes);
        if (const uint64_t seatNo = 1 + roll(8); roll(50) == 0)
            roll(2) ? serverRoom.StandUp(2000 + seatNo)
                    : void(serverRoom.Sit(2000 + seatNo, int32_t(seatNo)));
        Turn(roll(100) ? 0 : 1000);

        const ZRTruthActGameInfo now = game->GetNowUserInfo();
        EXPECT_THAT(Utf8FromWS(now.bidderName), IsOf("bidder", now.uid));
        if (IsSeen(Screen()))
        {
            EXPECT_THAT(TextIn(Screen(), u"AskedUser"), IsOf("bidder", now.uid));
            EXPECT_THAT(TextIn(Screen(), u"question"), IsOf("question", now.uid));
        }
        const auto rows = game->GetAskingQuesList();
        for (const ZRAskingQuesInfo& row : rows)
        {
            EXPECT_THAT(Utf8FromWS(row.askerName), IsOf("asker", row.answerUid));
            EXPECT_THAT(Utf8FromWS(row.question), IsOf("question", row.answerUid));
        }
        if (Questions() && !rows.empty())
        {
            EXPECT_THAT(TextIn(Row(0), u"AskingName"), IsOf("asker", rows[0].answerUid));
            ++rowsSeen;
        }
    };
    // Each visit has one message box, and everything happens while that and both windows are open. Before the
    // last hundred states, the user leaves the room.
    host.messageBoxes->answer = [&](IQVStandardWin&)
    {
        // Ends the server's own game, whose names are not marked.
        for (const uint64_t guest : {2001, 2002})
            Operate(guest, TRUTH_ACT_OP_END);
        for (int state = 0; state < 2000 && !HasFailure(); ++state)
        {
            if (state == 1900)
                Leave();
            step();
        }
        return HostMessageBoxes::Answer{MessageBoxResult::FirstButton};
    };
    for (int visit = 0; visit < 5; ++visit)
    {
        const bool isHost = visit >= 3;
        isHost ? EnterAsHost() : Enter();
        for (int32_t seatNo = 1; seatNo <= 2; ++seatNo)
            serverRoom.Sit(2000 + uint64_t(seatNo), seatNo);
        Sell(2001, self, 10);
        Start(2002);
        Click(u"BtnAsk");
        Click(InQuestions(u"selectQuesLib"));
        ASSERT_TRUE(Library());
        // The event is fired directly, since a press would close the library.
        Find(isHost ? u"BtnEnd" : u"AddPrice")->Fire(QVEvent::Click);
        ASSERT_FALSE(Questions() || Library() || Find(u"BtnAsk"));
    }
    EXPECT_GT(rowsSeen, 5000u);
}
