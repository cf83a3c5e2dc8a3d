#include "Tests/ZRMain_old/App/Plugin/TruthActGame/TruthGameTest.h"

#include "Platform/Gui/IQVRichEdit.h"
#include "Server/Features/TruthActGame/Library.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsEmpty;

// All that is seen of the game is as the server has it, and the guest on that seat is in that state.
#define EXPECT_GAME(seatNo, state)                                                                           \
    do                                                                                                       \
    {                                                                                                        \
        SCOPED_TRACE("after this step");                                                                     \
        Compare(seatNo, state);                                                                              \
    } while (false)

namespace
{
class WholeGameTest : public TruthGameTest
{
protected:
    void Compare(uint32_t seatNo, TruthActUserState state)
    {
        EXPECT_EQ(GuestOf(2000 + seatNo).state(), state);
        CompareScreen(GuestOf(rules.StateOf(serverRoom).cur_uid()));
        CompareSeats();
        if (Questions())
            CompareList();
        EXPECT_EQ(TextOf(u"financeText"), std::to_string(wallets.Of(me).balance));
    }

    void ChooseInMenu(uint32_t seatNo, ZRUserAction action)
    {
        person.RightClick(OnSeat(seatNo, u"head"));
        ASSERT_TRUE(person.GetPopup());
        GuiDriver(person.GetPopup()).Click(Util::Text::FromNumber(uint32_t(action)));
        Turn();
    }

private:
    const TruthActUser& GuestOf(uint64_t uid)
    {
        const auto& guests = rules.StateOf(serverRoom).user_list();
        const auto found = std::ranges::find(guests, uid, &TruthActUser::uid);
        return found == guests.end() ? TruthActUser::default_instance() : *found;
    }

    void CompareScreen(const TruthActUser& guest)
    {
        ASSERT_EQ(IsSeen(Screen()), serverRoom.Dating().game_model() == MODEL_TRUTH);
        if (!IsSeen(Screen()))
            return;
        const auto seen = [this](std::u16string_view name)
        { return IsSeen(Screen()->FindByName(name)) ? TextIn(Screen(), name) : "-"; };
        const bool isOnSale = guest.state() == TRUTH_ACT_STATE_SELLING;
        const bool isAsking = guest.state() == TRUTH_ACT_STATE_ASKING;
        const bool isAsked = guest.state() >= TRUTH_ACT_STATE_ASKED;
        const auto bid = guest.auction_list().empty() ? TruthActAuctionUser() : guest.auction_list(0);
        EXPECT_EQ(seen(u"UserName"), std::to_string(guest.uid() - 2000) + "号嘉宾");
        EXPECT_EQ(seen(u"SellingPrice"), isOnSale ? std::to_string(bid.price()) : "-");
        EXPECT_EQ(seen(u"BiddingUser"), isOnSale && bid.price() ? bid.name() : "-");
        EXPECT_EQ(seen(u"txt_second"), isOnSale ? "秒" : "");
        EXPECT_EQ(seen(u"PriceOfAsking"), isAsking ? std::to_string(bid.price()) : "-");
        EXPECT_EQ(seen(u"AskingUser"), isAsking ? bid.name() : "-");
        EXPECT_EQ(IsSeen(Find(u"AskGuest")), isAsking && bid.uid() == self);
        EXPECT_EQ(seen(u"AskedUser"), isAsked ? bid.name() : "-");
        EXPECT_EQ(seen(u"question"), isAsked ? guest.ask_list(0).question() : "-");
        EXPECT_EQ(IsSeen(Find(u"BtnEnd")), serverRoom.Host() == self);
        EXPECT_EQ(IsSeen(Find(u"BtnDone")), serverRoom.Host() == self);
        EXPECT_EQ(Find(u"BtnDone")->IsEnabled(), isOnSale && bid.price());
    }

    void CompareSeats()
    {
        constexpr uint32_t gold = 0xFFE9BD6F;
        bool mayAsk = false;
        for (uint32_t seatNo = 1; seatNo <= 8; ++seatNo)
        {
            const TruthActUser& guest = GuestOf(2000 + seatNo);
            EXPECT_EQ(CountPixels(OnSeat(seatNo, u"truthGameState"), gold) > 50, guest.ask_list_size() > 0)
                << seatNo;
            mayAsk |= guest.state() == TRUTH_ACT_STATE_ASKING && guest.ask_list(0).uid() == self;
        }
        EXPECT_EQ(IsSeen(Find(u"BtnAsk")), mayAsk);
    }

    void CompareList()
    {
        int32_t rows = 0;
        for (const TruthActUser& guest : rules.StateOf(serverRoom).user_list())
        {
            if (guest.ask_list().empty())
                continue;
            const auto row = Row(rows++);
            ASSERT_TRUE(row);
            EXPECT_EQ(TextIn(row, u"AnswerName"), roomServer.FindUser(guest.uid())->profile.name());
            EXPECT_EQ(TextIn(row, u"AskingName"), guest.ask_list(0).name());
            EXPECT_EQ(TextIn(row, u"price"), std::to_string(guest.auction_list(0).price()));
            EXPECT_EQ(TextIn(row, u"question"), guest.state() == TRUTH_ACT_STATE_ASKING
                                                    ? "问题尚未提交"
                                                    : guest.ask_list(0).question());
            EXPECT_EQ(IsSeen(row->FindByName(u"MarkQuesBtn")), serverRoom.Host() == self);
            EXPECT_EQ(row->FindByName(u"MarkQuesBtn")->IsEnabled(), guest.state() == TRUTH_ACT_STATE_ASKED);
        }
        EXPECT_FALSE(Row(rows));
    }
};
} // namespace

TEST_F(WholeGameTest, ABidderWinsPicksFromTheLibraryAndAsks)
{
    wallets.Of(me).balance = 45;
    Sell(2006, rival, 10);
    Start(2003);
    Enter();
    Turn(2900);
    EXPECT_FALSE(IsSeen(Screen()));
    Turn(100);
    EXPECT_GAME(3, TRUTH_ACT_STATE_SELLING);

    // The button is dead until the answer, whatever else comes meanwhile.
    server.Hold(Command::AddTruthActPrice);
    Click(u"AddPrice");
    Bid(rival, 10);
    Click(u"AddPrice");
    EXPECT_EQ(server.Count(Command::AddTruthActPrice), 1u);
    server.LetGo(Command::AddTruthActPrice);
    Turn(500);
    EXPECT_EQ(TextOf(u"BiddingUser"), "Rival");
    Click(u"AddPrice");
    EXPECT_EQ(TextOf(u"BiddingUser"), "Self");
    EXPECT_GAME(3, TRUTH_ACT_STATE_SELLING);

    Bid(rival, 40);
    wallets.Credit(me, 30);
    Turn(500);
    Click(u"AddPrice");
    EXPECT_THAT(TakeBoxes(), ElementsAre("余额不足，无法竞拍，请充值"));
    EXPECT_EQ(server.Count(Command::AddTruthActPrice), 2u);
    Click(u"AddPrice");
    Turn(31'000);
    EXPECT_EQ(server.Count(Command::AdminTruthAct), 0u);
    Operate(2003, TRUTH_ACT_OP_DONE);
    EXPECT_GAME(3, TRUTH_ACT_STATE_ASKING);
    EXPECT_EQ(TextOf(u"financeText"), "25");
    EXPECT_FALSE(Questions());

    Click(u"AskGuest");
    ASSERT_TRUE(Questions());
    EXPECT_GAME(3, TRUTH_ACT_STATE_ASKING);
    EXPECT_EQ(TextIn(InQuestions(u"AnswerFrm"), u"AnswerName"), roomServer.FindUser(2003)->profile.name());
    EXPECT_EQ(TextIn(InQuestions(u"InputQuesFrm"), u"price"), "50");
    EXPECT_EQ(TextIn(Questions(), u"TxtCount"), "0/50");
    EXPECT_TRUE(IsSeen(InQuestions(u"InputTipTxt")));
    GuiDriver(Questions()).Type(std::u16string(60, u'问'));
    EXPECT_EQ(TextIn(Questions(), u"TxtCount"), "50/50");
    EXPECT_FALSE(IsSeen(InQuestions(u"InputTipTxt")));

    // Once around the library, and on to its second page.
    const auto library = Server::Library::Entries();
    ASSERT_GE(library.size(), 23u);
    Click(InQuestions(u"selectQuesLib"));
    for (const size_t first : {0, 5, 10, 15, 20, 0})
    {
        EXPECT_EQ(TextIn(LibraryRow(0), u"question"), library[first].question);
        EXPECT_EQ(bool(LibraryRow(4)), first + 4 < library.size());
        Click(Library()->FindByName(u"BtnNextPage"));
    }
    Click(LibraryRow(2));
    EXPECT_FALSE(Library());
    GuiDriver(Questions()).Type(u"说实话");
    EXPECT_EQ(TextIn(Questions(), u"TxtCount"), "18/50");
    Click(InQuestions(u"BtnCommitQues"));
    EXPECT_GAME(3, TRUTH_ACT_STATE_ASKED);
    EXPECT_EQ(TextIn(Screen(), u"question"), std::string(library[7].question) + "说实话");
    EXPECT_FALSE(IsSeen(InQuestions(u"InputQuesFrm")));

    Operate(2003, TRUTH_ACT_OP_QUESTION_FINISHED);
    EXPECT_GAME(3, TRUTH_ACT_STATE_FINISHED);
    Operate(2003, TRUTH_ACT_OP_END);
    EXPECT_GAME(3, TRUTH_ACT_STATE_NONE);
    Click(InQuestions(u"BtnClose"));
    EXPECT_FALSE(Questions());
    EXPECT_THAT(TakeBoxes(), IsEmpty());
    EXPECT_FALSE(log.Contains(host.settings.Credentials().payOpenKey));
    EXPECT_FALSE(log.Contains(host.settings.Credentials().payOpenId));
}

TEST_F(WholeGameTest, TheHostStartsLetsTimeRunOutMarksAndEnds)
{
    EnterAsHost();
    ChooseInMenu(2, ZRUserAction::StartTruthGame);
    EXPECT_GAME(2, TRUTH_ACT_STATE_SELLING);
    Turn(31'000);
    EXPECT_GAME(2, TRUTH_ACT_STATE_NONE);

    ChooseInMenu(2, ZRUserAction::StartTruthGame);
    Bid(rival, 10);
    EXPECT_GAME(2, TRUTH_ACT_STATE_SELLING);
    Turn(40'000);
    EXPECT_GAME(2, TRUTH_ACT_STATE_ASKING);
    EXPECT_EQ(server.Count(Command::AdminTruthAct), 4u);

    // The screen changes to the date and back. News of the seats changes nothing.
    for (const bool isSeen : {false, true})
    {
        ChooseInMenu(2, ZRUserAction::StartTruthGame);
        serverRoom.SetVoice(2004, isSeen);
        Turn();
        EXPECT_EQ(IsSeen(Screen()), isSeen);
    }

    ChooseInMenu(7, ZRUserAction::StartTruthGame);
    Bid(4002, 20);
    Click(u"BtnEnd");
    EXPECT_THAT(TakeBoxes(), ElementsAre("目前竞拍尚未完成，确定结束？"));
    Click(u"BtnDone");
    EXPECT_GAME(7, TRUTH_ACT_STATE_ASKING);
    Ask(rival, 2002, "为什么？");
    ChooseInMenu(2, ZRUserAction::StartTruthGame);
    EXPECT_EQ(TextIn(Screen(), u"question"), "为什么？");

    // From the brief panel, which knows nothing of the host's seat.
    person.Move(OnSeat(2, u"head"));
    Turn(600);
    Click(Find(u"UserBriefCtrl")->FindByName(u"truthGameState"));
    person.Move(POINT{5, 5});
    Turn(2000);
    ASSERT_TRUE(Questions());
    EXPECT_GAME(2, TRUTH_ACT_STATE_ASKED);
    Click(Row(0)->FindByName(u"MarkQuesBtn"));
    EXPECT_GAME(2, TRUTH_ACT_STATE_FINISHED);
    Click(u"BtnEnd");
    EXPECT_GAME(2, TRUTH_ACT_STATE_NONE);
    EXPECT_GAME(7, TRUTH_ACT_STATE_ASKING);

    ChooseInMenu(1, ZRUserAction::StartTruthGame);
    boxAnswers = {{MessageBoxResult::FirstButton}};
    Click(u"BtnEnd");
    EXPECT_GAME(1, TRUTH_ACT_STATE_NONE);
    ChooseInMenu(1, ZRUserAction::StartTruthGame);
    serverRoom.StandUp(self);
    Turn();
    EXPECT_GAME(1, TRUTH_ACT_STATE_NONE);
}
