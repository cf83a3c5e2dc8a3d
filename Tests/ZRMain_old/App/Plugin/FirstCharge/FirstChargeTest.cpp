#include "Server/Features/Gift/Shop.h"
#include "Tests/ZRMain_old/App/Plugin/Gift/PayTest.h"
#include "ZRMain_old/App/Include/IZRFirstChargeGiftPlugin.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Include/ZRPayment.h"

using namespace mavu::love;
using namespace testing;

namespace
{
class FirstChargeTest : public PayTest
{
protected:
    FirstChargeTest()
    {
        wallet.hasFirstChargeRight = true;
        SetEnv("WebViewMode=1");
    }

    // What is seen of the offer.
    std::string Seen()
    {
        return std::string(IsSeen(Find(u"firstChargeGift")) ? "entry" : "") +
               (FindWindow(offerWindow) ? " offer" : "") + (Find(u"FirstChargeGiftFrame") ? " shade" : "") +
               (FindWindow(payWindow) ? " pay" : "");
    }
    // The client still knows the old balance, so it asks the server, which refuses after a while.
    void BuyWithBeansThatAreGone()
    {
        wallet.balance = 100;
        Util::Core::GetService<IZRGift>()->RequestBalance();
        Turn();
        wallet.balance = 10;
        server.Delay(Command::FirstChargeGift, 100);
        Click(u"firstChargeGift");
        Click(offerWindow, u"buyBtn");
    }
    size_t Decisions() const { return server.Count(Command::FirstChargeGift); }
    ComPtr<IZRFirstChargeGiftPlugin> Plugin()
    {
        return Query<IZRFirstChargeGiftPlugin>(center->GetPlugin(ZRPluginKey::FirstChargeGift));
    }
};
} // namespace

TEST_F(FirstChargeTest, OpensByItselfOnceAndLaterFromItsEntry)
{
    SetEnv("AutoTest=1");
    Enter();
    EXPECT_EQ(Seen(), "entry");
    Leave();
    SetEnv("");
    Enter();
    EXPECT_EQ(Seen(), "entry offer shade");
    Click(u"TB_Hall");
    EXPECT_FALSE(FindWindow(offerWindow)->IsShown()) << "it covers the hall";
    Click(u"TB_Room");
    EXPECT_TRUE(FindWindow(offerWindow)->IsShown());
    Plugin()->ShowFirstChargeGift();
    Click(offerWindow, u"closeBtn");
    EXPECT_EQ(Seen(), "entry");

    Reenter();
    EXPECT_EQ(Seen(), "entry");
    Click(u"firstChargeGift");
    EXPECT_EQ(Decisions(), 0u);
    roomServer.Refuse(Command::FirstChargeGift, 5);
    Click(offerWindow, u"giveUpBtn");
    EXPECT_EQ(Seen(), "entry");
    EXPECT_THAT(TakeBoxes(), IsEmpty());

    roomServer.Refuse(Command::FirstChargeGift, 0);
    ++host.settings.uin;
    Reenter();
    EXPECT_EQ(Seen(), "entry offer shade") << "another account has not seen it";
    Click(offerWindow, u"giveUpBtn");
    EXPECT_EQ(Seen(), "");
    EXPECT_FALSE(wallet.hasFirstChargeRight);
    EXPECT_EQ(wallet.balance, 20u);
    Reenter();
    EXPECT_EQ(Seen(), "");
}

TEST_F(FirstChargeTest, ThePriceFollowsASwitchThatAnswersLater)
{
    Enter();
    GuiDriver offer(FindWindow(offerWindow));
    EXPECT_EQ(offer.GetText(u"packPrice"), u"30星豆");
    ZRPaySwitch::SetGiftSwitch(true);
    Util::Core::GetService<IZRGift>()->RequestBalance();
    Turn();
    EXPECT_EQ(offer.GetText(u"packPrice"), u"30金豆");
}

TEST_F(FirstChargeTest, WaitsForTheNewbieGuide)
{
    server.Hold(Command::GetUserLabel);
    Enter();
    const auto guide = center->GetRegion(ZRRegion::NewbieGuide);
    guide->SetHidden(false);
    server.LetGo(Command::GetUserLabel);
    Turn();
    EXPECT_EQ(Seen(), "entry");
    guide->SetHidden(true);
    EXPECT_TRUE(Plugin()->ResumeAfterNewbieGuide());
    EXPECT_EQ(Seen(), "entry offer shade");
    EXPECT_FALSE(Plugin()->ResumeAfterNewbieGuide());
}

TEST_F(FirstChargeTest, BelowThePriceThePayWindowOpensAndClosingItBuys)
{
    wallet.balance = 29;
    Enter();
    Click(offerWindow, u"buyBtn");
    EXPECT_EQ(Seen(), "entry pay");
    EXPECT_EQ(Decisions(), 0u);
    Click(payWindow, u"closebutton");
    EXPECT_EQ(Decisions(), 1u);
    EXPECT_EQ(Seen(), "entry") << "who has not recharged is not asked again";

    Click(u"firstChargeGift");
    Click(offerWindow, u"buyBtn");
    PayOrder(PlaceOrder("?list=30"), "30");
    Click(u"buyfinance");
    Click(payWindow, u"closebutton");
    EXPECT_EQ(Seen(), "");
    EXPECT_EQ(TextOf(u"financeText"), "29");
    EXPECT_EQ(wallet.stock[Server::Shop::teddy], 1u);
    const auto tip = FindWindow(u"VipSeatAdoreSuccWnd");
    ASSERT_TRUE(tip && tip->IsShown());
    EXPECT_EQ(GuiDriver(tip).GetText(u"multiLine"), u"礼包购买成功");
    GuiDriver(tip).LeavePicture("Pay-pack-bought");
    Turn(4100);
    EXPECT_TRUE(tip->IsDestroyed());
    EXPECT_THAT(TakeBoxes(), IsEmpty());
}

TEST_F(FirstChargeTest, ARefusedPurchaseSaysSoOrLeadsToThePayWindow)
{
    wallet.balance = 30;
    Enter();
    host.settings.payAccount.openKey = u"wrong";
    Click(offerWindow, u"buyBtn");
    EXPECT_THAT(TakeBoxes(), ElementsAre("购买失败，请稍后重试"));
    EXPECT_EQ(wallet.balance, 30u);

    // The client does not know yet that the balance is lower.
    host.settings.payAccount.openKey = u"test";
    wallet.balance = 10;
    Click(u"firstChargeGift");
    Click(offerWindow, u"buyBtn");
    EXPECT_EQ(Decisions(), 2u);
    EXPECT_EQ(Seen(), "entry pay");

    BuyWithBeansThatAreGone();
    EXPECT_EQ(Seen(), "") << "the page does not sell what is being bought";
    ZRGift::OnReward();
    Turn(100);
    EXPECT_EQ(Seen(), "entry pay") << "a reward is no answer to the click";
}

TEST_F(FirstChargeTest, APlainRechargeUnderTheBannerGivesTheOfferUp)
{
    Enter();
    Click(offerWindow, u"closeBtn");
    Click(u"buyfinance");
    Click(payWindow, u"closebutton");
    // Only the first balance after the window counts.
    wallet.balance = 25;
    Util::Core::GetService<IZRGift>()->RequestBalance();
    Turn();
    EXPECT_EQ(Seen(), "entry");

    Click(u"buyfinance");
    PayOrder(PlaceOrder(), "100");
    Click(payWindow, u"closebutton");
    EXPECT_EQ(Seen(), "");
    EXPECT_FALSE(wallet.hasFirstChargeRight);
    EXPECT_EQ(TextOf(u"financeText"), "125");
}

TEST_F(FirstChargeTest, WhateverTheUserTurnsToLaterEndsTheWishToBuy)
{
    Enter();
    Click(offerWindow, u"buyBtn");
    roomServer.Refuse(Command::FirstChargeGift, 5);
    Click(u"firstChargeGift");
    Click(offerWindow, u"giveUpBtn");
    EXPECT_EQ(Seen(), "entry") << "the page would go on selling what was given up";
    EXPECT_EQ(Decisions(), 1u) << "it was given up, although the server did not take that";
    roomServer.Refuse(Command::FirstChargeGift, 0);

    BuyWithBeansThatAreGone();
    Click(u"buyfinance");
    Turn(100);
    wallet.balance += 100;
    Click(payWindow, u"closebutton");
    EXPECT_EQ(Decisions(), 2u) << "the page that the user had opened has said nothing of the pack";
    EXPECT_THAT(TakeBoxes(), IsEmpty());
}

TEST_F(FirstChargeTest, WhoClicksBuyIsNotHeldToAnEarlierPageNorAskedForBeansTwice)
{
    Enter();
    Click(offerWindow, u"closeBtn");
    Click(u"buyfinance");
    wallet.balance = 25;
    server.Delay(Command::GetBalance, 1000);
    Click(payWindow, u"closebutton");
    Click(u"firstChargeGift");
    Click(offerWindow, u"buyBtn");
    Turn(1000);
    EXPECT_EQ(Seen(), "entry pay") << "the recharge on the page before is no longer an answer to the offer";

    server.Delay(Command::GetBalance, 0);
    Click(u"buyfinance");
    Click(payWindow, u"closebutton");
    Click(u"buyfinance");
    wallet.balance = 55;
    Click(u"firstChargeGift");
    Click(payWindow, u"closebutton");
    EXPECT_EQ(Seen(), "entry offer shade") << "nor is that on one that is closed while the offer is read";
    Click(offerWindow, u"closeBtn");
    Click(u"firstChargeGift");
    Click(offerWindow, u"buyBtn");
    EXPECT_EQ(Seen(), "");
    EXPECT_EQ(wallet.stock[Server::Shop::teddy], 1u);
    EXPECT_EQ(wallet.balance, 25u);
}

TEST_F(FirstChargeTest, AfterALostAnswerItFindsOutWhatHappened)
{
    wallet.balance = 100;
    Enter();
    server.Hold(Command::FirstChargeGift);
    server.Hold(Command::GetUserLabel);
    Click(offerWindow, u"buyBtn");
    for (int question = 0; question < 2; ++question)
        Turn(host.settings.channelTimeOut);
    server.LetGo(Command::GetUserLabel);
    Turn(2000);
    EXPECT_EQ(Seen(), "entry") << "the request was lost, and so was the question what became of it";

    server.Refuse();
    Click(u"firstChargeGift");
    Click(offerWindow, u"buyBtn");
    server.Refuse(false);
    EXPECT_THAT(TakeBoxes(), ElementsAre("购买失败，请稍后重试")) << "there is no line";

    server.Reply(Command::FirstChargeGift);
    server.LetGo(Command::FirstChargeGift);
    server.Refuse();
    Click(u"firstChargeGift");
    Click(offerWindow, u"buyBtn");
    EXPECT_THAT(TakeBoxes(), ElementsAre("购买失败，请稍后重试")) << "there is no line";
    server.Refuse(false);

    server.Delay(Command::FirstChargeGift, 60'000);
    Click(u"firstChargeGift");
    Click(offerWindow, u"buyBtn");
    const size_t lists = server.Count(Command::GetGiftList);
    Turn(host.settings.channelTimeOut);
    Turn();
    EXPECT_EQ(Seen(), "");
    EXPECT_EQ(TextOf(u"financeText"), "70");
    EXPECT_GT(server.Count(Command::GetGiftList), lists);
    EXPECT_EQ(Decisions(), 2u);
}

TEST_F(FirstChargeTest, TheManagerKeepsTheLastGoodAnswerAndNoLateOneBringsTheRightBack)
{
    Enter();
    const auto offer = Plugin()->GetFirstChargeMgr();
    const auto answer = [&](std::string_view body, uint32_t code)
    {
        offer->RequestGiftRight();
        server.Reply(Command::GetUserLabel, body, code);
        Turn();
        return IsSeen(Find(u"firstChargeGift"));
    };
    server.Hold(Command::GetUserLabel);
    EXPECT_TRUE(answer("", 5));
    EXPECT_TRUE(offer->GetGiftRight());
    EXPECT_EQ(Seen(), "entry offer shade") << "a refusal is no news";
    EXPECT_TRUE(answer("\xFF", 0));

    server.LetGo(Command::GetUserLabel);
    server.Delay(Command::GetUserLabel, 1000);
    offer->RequestGiftRight();
    offer->GiveUpFirstCharge();
    Turn(2000);
    EXPECT_FALSE(offer->GetGiftRight());
    EXPECT_EQ(Seen(), "");
}
