#include "Server/Features/Gift/Shop.h"
#include "Tests/ZRMain_old/App/Plugin/Gift/PayTest.h"
#include "VUdod/Include/ZR/Core/IZRKeyValueDB.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Include/ZRPayment.h"
#include "ZRMain_old/App/Plugin/FirstCharge/ZRFirstChargeGiftPlugin.h"
#include "ZRMain_old/App/Plugin/Gift/PayWindow/ZRPayWindow.h"
#include "ZRMain_old/App/Plugin/Gift/ZRGiftPlugin.h"
#include "ZRMain_old/App/Plugin/PaySwitch/ZRPaySwitchPlugin.h"
#include "ZRMain_old/App/Plugin/Profile/ZRProfilePlugin.h"
#include "ZRMain_old/App/Plugin/SignInActivity/SignInActivityCtrl.h"

using namespace testing;

namespace
{
// All that a user may do around the first-charge pack, and what has to hold whatever the order.
struct PackOrdersTest : PayTest
{
    // A step gives false when it cannot be done now, or would change nothing.
    using Step = bool (PackOrdersTest::*)();

    PackOrdersTest()
        : PayTest({.plugins = {PluginRow<ZRProfilePlugin>(ZRPluginKey::Profile),
                               PluginRow<ZRFirstChargeGiftPlugin>(ZRPluginKey::FirstChargeGift),
                               PluginRow<ZRPaySwitchPlugin>(ZRPluginKey::PaySwitch),
                               PluginRow<ZRGiftPlugin>(ZRPluginKey::Gift)}})
    {
        SetEnv("WebViewMode=1\nAutoTest=1");
        roomServer.settings.giftSwitch = true;
        ConnectPaySwitch();
        Seat(2001, "Eve", 1);
        Enter();
    }

    // Each order begins with 20 beans, with the right to the pack, and with no window open.
    void Begin()
    {
        wallet = {.balance = 20, .hasFirstChargeRight = true};
        page = {};
        mayBuy = mayGiveUp = false;
        DelayAnswers(0);
        sheet->Close();
        pack->ForgetPayPage();
        for (const auto name : {payWindow, offerWindow})
            if (const auto window = FindWindow(name))
                window->Close();
        pack->RequestGiftRight();
        gifts->RequestBalance();
        Turn();
    }

    // --- The steps

    bool OpenOffer()
    {
        if (FindWindow(offerWindow) || !IsSeen(Find(u"firstChargeGift")))
            return false;
        Click(u"firstChargeGift");
        return true;
    }
    bool Buy()
    {
        if (!FindWindow(offerWindow) && !OpenOffer())
            return false;
        const bool lacksBeans = gifts->GetBalance() < packPrice || wallet.balance < packPrice;
        mayBuy = true;
        page = {.sellsPack = lacksBeans, .isPaidOn = page.sellsPack && page.isPaidOn};
        Click(offerWindow, u"buyBtn");
        return true;
    }
    bool GiveUp()
    {
        if (!FindWindow(offerWindow) && !OpenOffer())
            return false;
        mayGiveUp = true;
        page = {};
        Click(offerWindow, u"giveUpBtn");
        return true;
    }
    bool ClickBanner()
    {
        OpenPlainPage();
        if (!page.hasBanner)
            return false;
        page = {};
        const auto window = FindWindow(payWindow);
        dynamic_cast<ZRPayWindow&>(*window).onFirstChargeWanted();
        return window->Close();
    }
    bool RechargePlainly()
    {
        if (!FindWindow(payWindow) || page.sellsPack)
            OpenPlainPage();
        return page.isPaidOn = wallets.Credit(me, 100);
    }
    bool RechargeForPack()
    {
        return FindWindow(payWindow) && page.sellsPack && (page.isPaidOn = wallets.Credit(me, packPrice));
    }
    // The sign-in window stays open until the room is left.
    bool SignIn()
    {
        sheet->Create(hostWindow, u"platformxtml:SignInActivity\\SignInActivity.xml|ActivityWindow");
        GuiDriver(FindWindow(u"ActivityWindow")).Click(u"PageFrame");
        return wallets.Credit(me, 5);
    }
    bool Transfer()
    {
        if (wallet.isOldBalanceMoved)
            return false;
        wallet.oldBalance = 40;
        ZRUtil::Core::OpenStore(ZRGift::GetAccountDomain(u"ZRPaySwitch"))->SetInt("IsBalanceTransfered", 0);
        LeaveRoom();
        AwaitTransfer();
        return true;
    }
    bool HaveGiftRefused()
    {
        constexpr uint32_t lipstick = 4;
        if (wallet.balance >= Server::Shop::Find(lipstick)->price)
            return false;
        gifts->SendGift({serverRoom.Id(), 2001, lipstick, 1, u"", u""});
        boxAnswers = {{MessageBoxResult::SecondButton}};
        TurnToPlainPage();
        return true;
    }
    bool ClosePayWindow()
    {
        if (!FindWindow(payWindow))
            return false;
        mayBuy |= page.sellsPack;
        mayGiveUp |= page.hasBanner && page.isPaidOn;
        page = {};
        Click(payWindow, u"closebutton");
        return true;
    }
    bool LeaveRoom()
    {
        page = {};
        sheet->Close();
        Reenter();
        return true;
    }
    // From now on the answers come when nobody waits for them any more.
    bool LoseAnswers()
    {
        if (delay)
            return false;
        DelayAnswers(host.settings.channelTimeOut + 1);
        return true;
    }

    // --- After each step

    void Check()
    {
        // A question may follow from an answer, and one more from that.
        for (int question = 0; question < 3; ++question)
            Turn(delay + 20);

        const bool isBought = wallet.stock[Server::Shop::teddy] != 0;
        EXPECT_TRUE(mayBuy || !isBought) << "nobody had offered it";
        EXPECT_TRUE(mayGiveUp || isBought || wallet.hasFirstChargeRight) << "it was not given up";
        EXPECT_EQ(IsSeen(Find(u"firstChargeGift")), wallet.hasFirstChargeRight);
        EXPECT_THAT(TakeBoxes(), Not(Contains("购买失败，请稍后重试")));
        mayBuy = isBought;
        mayGiveUp = !wallet.hasFirstChargeRight;
    }

private:
    static constexpr uint32_t packPrice = 30;

    void DelayAnswers(uint32_t milliseconds)
    {
        delay = milliseconds;
        for (const uint32_t command : {Command::GetBalance.number, Command::FirstChargeGift.number})
            server.Delay(command, delay);
    }
    void OpenPlainPage()
    {
        // The offer's shade covers the button.
        if (FindWindow(offerWindow))
            Click(offerWindow, u"closeBtn");
        person.Click(u"buyfinance");
        TurnToPlainPage();
    }
    void TurnToPlainPage()
    {
        mayBuy |= page.sellsPack && page.isPaidOn;
        if (!page.hasBanner)
            page = {.hasBanner = !page.sellsPack && wallet.hasFirstChargeRight};
        Turn();
    }

    // What the recharge page in front of the user says of the pack.
    struct Page
    {
        bool sellsPack = false;
        bool hasBanner = false;
        bool isPaidOn = false;
    };
    Page page;
    uint32_t delay = 0;
    // What the user has agreed to.
    bool mayBuy = false;
    bool mayGiveUp = false;

    const ComPtr<IZRFirstChargeMgr> pack = Util::Core::GetService<IZRFirstChargeMgr>();
    const ComPtr<IZRGift> gifts = Util::Core::GetService<IZRGift>();
    const ComPtr<SignInActivityCtrl> sheet = Make<SignInActivityCtrl>();
    Server::WalletFeature& wallets = roomServer.Get<Server::WalletFeature>();
};
} // namespace

TEST_F(PackOrdersTest, WhoeverPaysWasOfferedItAndNobodyLosesItUnasked)
{
    using Test = PackOrdersTest;
    constexpr std::pair<const char*, Step> steps[] = {{"offer", &Test::OpenOffer},
                                                      {"立即购买", &Test::Buy},
                                                      {"放弃礼包", &Test::GiveUp},
                                                      {"banner", &Test::ClickBanner},
                                                      {"plain recharge", &Test::RechargePlainly},
                                                      {"recharge for the pack", &Test::RechargeForPack},
                                                      {"reward", &Test::SignIn},
                                                      {"transfer", &Test::Transfer},
                                                      {"gift refused", &Test::HaveGiftRefused},
                                                      {"window closed", &Test::ClosePayWindow},
                                                      {"room left", &Test::LeaveRoom},
                                                      {"answers lost", &Test::LoseAnswers}};
    constexpr size_t count = std::size(steps);
    for (size_t order = 0, ways = 1; order < count * count * count && !HasFailure(); order += ways)
    {
        Begin();
        std::string trace;
        ways = 1;
        for (const size_t rest : {count * count, count, size_t(1)})
        {
            const auto& [name, step] = steps[order / rest % count];
            SCOPED_TRACE(trace += std::string(", ") + name);
            if (!(this->*step)())
            {
                // No order that begins with these steps can be done, so all of them are left out.
                ways = rest - order % rest;
                break;
            }
            Check();
        }
    }
}
