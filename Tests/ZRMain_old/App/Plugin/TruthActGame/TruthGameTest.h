#pragma once

#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVListView.h"
#include "Server/Features/TruthActGame/TruthActGameFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/OpenWindows.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"
#include "ZRMain_old/App/Plugin/VipSeats/IZRSeatCtrl.h"

// A full room during the introductions. The guest on seat N has the uid 2000 + N.
class TruthGameTest : public FeatureTest
{
protected:
    static constexpr uint64_t rival = 4001;

    explicit TruthGameTest(FeatureSetup setup = {}) : FeatureTest(std::move(setup))
    {
        FillRoom();
        serverRoom.SetStage(mavu::love::STAGE_INTRO);
        Rename(rival, "Rival");
    }

    void EnterAsHost()
    {
        FeatureTest::EnterAsHost();
        serverRoom.SetStage(mavu::love::STAGE_INTRO);
        Turn();
    }

    // --- What the others do

    void Rename(uint64_t uid, const std::string& name) { roomServer.FindUser(uid)->profile.set_name(name); }
    void Operate(uint64_t guest, mavu::love::TruthActOp operation)
    {
        EXPECT_EQ(rules.Operate(serverRoom, guest, operation), 0u);
        Turn();
    }
    void Start(uint64_t guest) { Operate(guest, mavu::love::TRUTH_ACT_OP_0); }
    void Bid(uint64_t bidder, uint32_t price)
    {
        const Server::User& user = *roomServer.FindUser(bidder);
        wallets.Provide(user, price);
        EXPECT_EQ(rules.Bid(serverRoom, user, rules.StateOf(serverRoom).cur_uid(), price), 0u);
        Turn();
    }
    void Sell(uint64_t guest, uint64_t buyer, uint32_t price)
    {
        Start(guest);
        Bid(buyer, price);
        Operate(guest, mavu::love::TRUTH_ACT_OP_DONE);
    }
    void Ask(uint64_t asker, uint64_t guest, const std::string& question)
    {
        EXPECT_EQ(rules.Ask(serverRoom, *roomServer.FindUser(asker), guest, question), 0u);
        Turn();
    }
    // A state that the simulated server would not send: the first guest is on sale.
    void PushAuction(uint64_t startTime, uint64_t seconds, uint32_t price = 0)
    {
        mavu::love::TruthActPush push;
        mavu::love::TruthActInfo& state = *push.mutable_truth_act_info() = rules.StateOf(serverRoom);
        state.clear_user_list();
        state.set_cur_uid(2001);
        mavu::love::TruthActUser& guest = *state.add_user_list();
        guest.set_uid(2001);
        guest.set_state(mavu::love::TRUTH_ACT_STATE_SELLING);
        guest.set_start_time(startTime);
        guest.set_count_down(seconds);
        if (price)
        {
            guest.add_auction_list()->set_uid(rival);
            guest.mutable_auction_list(0)->set_price(price);
        }
        server.Push(Push::TruthAct, push);
        Turn();
    }

    // --- The user's hands and eyes

    void Click(const ComPtr<IQVElement>& element)
    {
        ASSERT_TRUE(IsSeen(element));
        ComPtr<IQVWin> top = Query<IQVWin>(hostWindow);
        for (const auto& open : {Questions(), Library()})
            if (open && element->GetOwnerWin() == open)
                top = open;
        GuiDriver(top).Click(element);
        Turn();
    }
    void Click(std::u16string_view name) { Click(Find(name)); }
    ComPtr<IQVElement> OnSeat(uint32_t seatNo, std::u16string_view name)
    {
        for (const auto& seat : Find(seatNo <= 4 ? u"femaleVipRow" : u"maleVipRow")->GetChildren())
            if (Query<IZRSeatCtrl>(seat)->GetSeat()->GetId() == seatNo)
                return seat->FindByName(name);
        return nullptr;
    }
    void OpenQuestions(uint32_t seatNo) { Click(OnSeat(seatNo, u"truthGameState")); }
    static ComPtr<IQVWin> Questions() { return FindWindow(u"AskingQuesWindow"); }
    static ComPtr<IQVWin> Library() { return FindWindow(u"QuesLibWindow"); }
    static ComPtr<IQVElement> InQuestions(std::u16string_view name) { return Questions()->FindByName(name); }
    static ComPtr<IQVElement> Row(int32_t index)
    {
        return Questions()->FindByName<IQVListView>(u"QuestionListView")->GetItemFrame(index);
    }
    static ComPtr<IQVElement> LibraryRow(int32_t index)
    {
        return Library()->FindByName<IQVListView>(u"QuestionLibView")->GetItemFrame(index);
    }
    static std::string TextIn(const ComPtr<IQVElement>& part, std::u16string_view name)
    {
        return Util::Convert::Utf8FromWS(part->FindByName<IQVText>(name)->GetText());
    }
    ComPtr<IQVElement> Screen() { return Find(u"TruthGameScreen"); }
    // How many pixels of the element have just that colour.
    size_t CountPixels(const ComPtr<IQVElement>& element, uint32_t colour)
    {
        const RECT place = element->GetRectInWindow();
        size_t count = 0;
        for (int32_t y = place.top; y < place.bottom; ++y)
            for (int32_t x = place.left; x < place.right; ++x)
                count += person.GetPixel({x, y}) == colour;
        return count;
    }

    Server::TruthActGameFeature& rules = roomServer.Get<Server::TruthActGameFeature>();
    Server::WalletFeature& wallets = roomServer.Get<Server::WalletFeature>();
    const ComPtr<IZRTruthActGameMgr> game = Util::Core::GetService<IZRTruthActGameMgr>();
};
