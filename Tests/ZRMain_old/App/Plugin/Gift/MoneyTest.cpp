/*
 * Gives gifts and pays for them through the client's own windows, against a test room server, and
 * compares the beans on the screen with those in the server's wallet. One test walks through the
 * ways of paying in a fixed order; another takes random steps on a bad line and keeps its own
 * accounts. There the requests pass a counter of payments first, then the noisy line, then the
 * room server. The others leave the room with windows open or answers outstanding, and check that
 * the contents of the payment windows fit.
 */
#include "Host/Services/HostLog.h"
#include "Server/Features/Gift/Shop.h"
#include "Tests/Fixtures/GiftStrip.h"
#include "Tests/Fixtures/NoisyServer.h"
#include "Tests/ZRMain_old/App/Plugin/Gift/PayTest.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Include/ZR/Core/IZRKeyValueDB.h"
#include "ZRMain_old/App/Include/IZRFirstChargeMgr.h"
#include "ZRMain_old/App/Include/ZRPayment.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftCtrlLogic.h"

#include <filesystem>

using namespace testing;
using Util::Convert::Utf8FromWS;
using Util::Convert::WSFromUtf8;
using Util::Text::FromNumber;
namespace Shop = Server::Shop;

// Giving and paying together, as the user does them.
namespace
{
class MoneyTest : public PayTest
{
protected:
    explicit MoneyTest(FeatureSetup setup = {}) : PayTest(std::move(setup)) {}

    // Sits on seat 1, which the tests choose as "1号" when they give something.
    Server::User& guest = Seat(2001, "Eve", 1);
    const GiftStrip strip{hostWindow, person};
};

class ShoppingTest : public MoneyTest
{
protected:
    // The items of the strip are named by gift id. The count is not touched, so it stays as the
    // strip has it.
    void Give(uint32_t giftId)
    {
        strip.Choose(u"Gift", FromNumber(giftId));
        strip.Choose(u"SendTo", u"1号");
        Click(u"GiveAway");
    }

    // The expected balance is checked against the wallet and the screen, so an error that both
    // share is found too. Stock and profile are compared between server and screen.
    void ExpectTheServersNumbers(uint32_t balance)
    {
        SCOPED_TRACE(balance);
        EXPECT_EQ(wallet.balance, balance);
        EXPECT_EQ(TextOf(u"financeText"), std::to_string(balance));

        // Opening the page asks for the list again. That answer is held back, because the page has to be
        // right before it.
        server.Hold(Command::GetGiftList);
        strip.Push(u"Gift");
        for (const Shop::Article& article : Shop::Articles())
        {
            // Flowers are counted in a bed of their own, the other articles in the stock. With
            // none held, the label has to be empty and not show a 0.
            const uint32_t held =
                article.id == Shop::flower ? wallet.flowers.Count() : wallet.stock[article.id];
            EXPECT_EQ(strip.Item(FromNumber(article.id))->FindByName<IQVLabel>(u"stock")->GetText(),
                      held ? Format(u"已获得%u个", held) : u"")
                << article.name;
        }
        // The second push closes the list again. The held answer is let go after that, so it
        // cannot have helped the labels above.
        strip.Push(u"Gift");
        server.LetGo(Command::GetGiftList);
        // The guest's card can be opened only from the same room.
        if (me.room != guest.room)
            return;

        person.Move(Find(u"seat_2_0")->FindByName(u"head"));
        Turn(1000);
        const auto brief = Find(u"UserBriefCtrl");
        ASSERT_TRUE(IsSeen(brief));
        EXPECT_EQ(brief->FindByName<IQVLabel>(u"giftCount")->GetText(),
                  FromNumber(guest.profile.gift_amount()));
        EXPECT_EQ(brief->FindByName<IQVLabel>(u"popularity")->GetText(),
                  FromNumber(guest.profile.popularity()));
        // Moves off the seat and waits, so that the card has time to go before the next step
        // clicks somewhere.
        person.Move(Find(u"RoomID"));
        Turn(1000);
    }

    // Searches the log, and the path and content of whatever lies below the test folder. An entry
    // that cannot be read, such as a directory, is judged by its path alone.
    void ExpectKeptSecret(const std::string& secret)
    {
        EXPECT_FALSE(log.Contains(secret));
        const std::u16string wide = WSFromUtf8(secret);
        // The key may also be written as UTF-16, so its two-byte units are searched for as plain
        // bytes.
        const std::string_view wideBytes(reinterpret_cast<const char*>(wide.data()), 2 * wide.size());
        for (const auto& file : std::filesystem::recursive_directory_iterator(Utf8FromWS(folder.path)))
        {
            const std::string content = FS::ReadFile(WSFromUtf8(file.path().string())).value_or("");
            const std::string all = file.path().string() + content;
            EXPECT_TRUE(all.find(secret) == all.npos && all.find(wideBytes) == all.npos) << file;
        }
    }
};

// Counts the requests that pay, on their way to the server.
class Till final : public IRoomServer
{
public:
    explicit Till(IRoomServer& behind) : m_behind(behind) {}

    // Since the last call.
    size_t TakeCount() { return std::exchange(m_count, 0); }

    std::unique_ptr<ServerConnection> Connect(uint64_t uid, IServerClient& client) override
    {
        // The connection counts into a member of this object, which therefore has to outlive it.
        return std::make_unique<Line>(m_behind.Connect(uid, client), m_count);
    }

private:
    template <class Message>
    static Message Read(const IKZBuffer& body)
    {
        Message message;
        // A payment that cannot be read fails the test, because it could not be counted properly.
        EXPECT_TRUE(ParseMessage(message, body.GetData(), body.GetSize()));
        return message;
    }

    struct Line final : ServerConnection
    {
        Line(std::unique_ptr<ServerConnection> behind, size_t& count)
            : behind(std::move(behind)),
              count(count)
        {
        }

        void Request(uint32_t number, uint32_t command, IKZBuffer* body) override
        {
            // A gift of number 0 and an offer that is given up do not pay. The count goes up
            // before the request is passed on, so a payment that gets lost further down is counted
            // as well.
            count += (command == Command::SendGift && Read<mavu::love::SendGiftReq>(*body).number()) ||
                     (command == Command::FirstChargeGift &&
                      !Read<mavu::love::FirstChargeGiftReq>(*body).give_up());
            behind->Request(number, command, body);
        }

        const std::unique_ptr<ServerConnection> behind;
        size_t& count;
    };

    IRoomServer& m_behind;
    size_t m_count = 0;
};

// Takes random steps, and keeps books of its own.
class RandomMoneyTest : public MoneyTest
{
protected:
    static constexpr uint32_t comboGift = 992;

    RandomMoneyTest() { server.behind = &till; }
    // The counter and the line are members of this class and are destroyed before the base class
    // with its server. So the connection is closed first, and the pointer then goes back to the
    // room server.
    ~RandomMoneyTest() override
    {
        Leave();
        server.Close();
        server.behind = &roomServer;
    }

    // Gives 0 to limit - 1; the limit must not be 0.
    uint32_t Below(uint32_t limit) { return uint32_t(m_random() % limit); }

    // Clicks something that may pay. It must not pay more than once.
    template <class... Names>
    void ClickToPay(Names... names)
    {
        Click(names...);
        EXPECT_LE(till.TakeCount(), 1u);
    }
    // With its list lost, the page has no items.
    void TryToChoose(std::u16string_view selector, std::u16string_view name)
    {
        strip.Push(selector);
        // Without the item the opened list would stay open and could cover the next click, so it
        // is closed again.
        if (const auto item = strip.Item(name))
            person.Click(item);
        else if (strip.Selector(selector)->IsPushed())
            strip.Push(selector);
    }

    void Give()
    {
        // Candy stands here twice and is drawn twice as often as the others.
        constexpr uint32_t gifts[] = {Shop::candy, Shop::candy, Shop::balloon, Shop::kiss, Shop::flower, 3};
        // Nine times out of ten the last choice is kept, so the same gift is given repeatedly. A
        // disabled button forces a new choice.
        if (!Below(10) || !Find(u"GiveAway")->IsEnabled())
        {
            TryToChoose(u"Gift", FromNumber(gifts[Below(std::size(gifts))]));
            TryToChoose(u"Count", Below(3) ? u"1" : u"10");
            TryToChoose(u"SendTo", u"1号");
        }
        // Asked again, because the choice may have failed with a lost list.
        if (Find(u"GiveAway")->IsEnabled())
            ClickToPay(u"GiveAway");
    }
    void GiveCombo()
    {
        const auto logic = Query<ZRGiftCtrlLogic>(Find<IZRBaseCtrl>(u"GiftCtrl")->GetLogic());
        const uint32_t giftsBefore = guest.profile.gift_amount();
        const uint32_t clicks = 1 + Below(5);
        for (uint32_t click = 0; click < clicks; ++click)
        {
            logic->AddComboClick({serverRoom.Id(), guest.Uid(), comboGift, 1});
            Turn(Below(600));
        }
        logic->EndCombo();
        Turn();
        // These are upper limits, since the bad line may lose gifts: after three clicks the guest
        // may have got none to three, but not four, and no more than three requests may have paid.
        EXPECT_LE(guest.profile.gift_amount(), giftsBefore + clicks);
        EXPECT_LE(till.TakeCount(), clicks);
    }
    // A page that is reloaded sends its order again, or leaves it unpaid.
    void TopUp()
    {
        Click(u"buyfinance");
        const std::string order = PlaceOrder();
        const uint32_t amount = 30 + Below(120);
        const uint32_t times = Below(3);
        for (uint32_t time = 0; time < times; ++time)
            PayOrder(order, std::to_string(amount));
        // The order may be paid for twice but counts once: 50 beans paid two times add 50.
        credits += times ? amount : 0;
        // Closing the page may send the gift that was waiting for the beans, so one payment is
        // allowed.
        ClickToPay(payWindow, u"closebutton");
    }
    void TakeOffer()
    {
        if (!IsSeen(Find(u"firstChargeGift")))
        {
            // Without the offer on the screen this step grants the right to it and asks for it. A
            // later step can then click on it.
            wallet.hasFirstChargeRight = true;
            return Util::Core::GetService<IZRFirstChargeMgr>()->RequestGiftRight();
        }
        Click(u"firstChargeGift");
        // On a bad line either window may fail to open, so each is looked for first. Three times
        // out of four the pack is bought.
        if (FindWindow(offerWindow))
            ClickToPay(offerWindow, Below(4) ? u"buyBtn" : u"giveUpBtn");
        if (FindWindow(payWindow))
            ClickToPay(payWindow, u"closebutton");
    }
    // The first visit may end before the transfer, or before its answer.
    void Transfer()
    {
        // Sets an old balance of 1 to 200 beans and books it once, although both visits may ask
        // for the transfer.
        credits += wallet.oldBalance = 1 + Below(200);
        wallet.isOldBalanceMoved = false;
        // Clears the mark that the client stores after a transfer; otherwise it would take the
        // matter as done.
        ZRUtil::Core::OpenStore(ZRGift::GetAccountDomain(u"ZRPaySwitch"))->SetInt("IsBalanceTransfered", 0);
        Reenter();
        if (Below(2))
        {
            EXPECT_TRUE(Await([&] { return wallet.isOldBalanceMoved; }));
        }
        Reenter();
        AwaitTransfer();
    }

    // The number of packs that were bought: each brings one teddy, and the test gives none away.
    uint64_t Packs() { return wallet.stock[Shop::teddy]; }
    // Beans that were paid for gifts, by what the guest has got and what lies in the stock.
    uint64_t Spent()
    {
        // A pack costs 30 beans and brings articles worth 20 + 40 + 66 = 126. So 96 are taken off
        // for each pack: one pack with nothing given away counts as 126 - 96 = 30. A gift out of
        // the stock moves its worth to the guest and leaves the sum as it was.
        constexpr uint64_t packPrice = 30, packWorth = 10 * 2 + 5 * 8 + 66;
        uint64_t worth = given.worth;
        for (const auto& [giftId, count] : wallet.stock)
            worth += uint64_t(count) * Shop::Find(giftId)->price;
        return worth - Packs() * (packWorth - packPrice);
    }

    struct Given final : Server::Feature
    {
        using Feature::Feature;
        // Listens on the server, so a push that is lost on the line is still counted.
        void OnGift(Server::Room&, const Server::Present& gift) override
        {
            worth += uint64_t(gift.count) * Shop::Find(gift.giftId)->price;
        }
        uint64_t worth = 0;
    };
    const Given& given = roomServer.Add<Given>();
    uint64_t credits = 0;
    // Has to stand before the counter, which refers to it.
    NoisyServer line{roomServer};
    Till till{line};

private:
    // The fixed seed makes each run draw the same numbers. The standard defines this generator
    // exactly, but not the distributions, which is a reason to use the plain remainder.
    std::mt19937 m_random{14};
};

struct PayLookTest : WithParamInterface<int32_t>, MoneyTest
{
    PayLookTest() : MoneyTest({.percent = GetParam()}) {}
};
INSTANTIATE_TEST_SUITE_P(At, PayLookTest, bothDensities);
} // namespace

TEST_F(ShoppingTest, TheScreenFollowsTheServerThroughEveryWayOfPayingAndNoKeyIsWrittenDown)
{
    const HostLog logFile;
    host.settings.sessionKey = u"SessionKey4711";
    host.settings.payAccount.openKey = u"OpenKey0815";
    roomServer.Register(self, host.settings.Credentials());
    // Time enough for two flowers. Giving them later raises the guest's gifts from 1 to 3 and
    // leaves the balance at 21.
    wallet.flowers.SetTime(2 * Server::FlowerBed::timeOfOne);
    ConnectPaySwitch();
    Enter();
    AwaitTransfer();
    ExpectTheServersNumbers(20);

    constexpr uint32_t rose = 998;
    // The second button leads on to paying, so the recharge below needs no click on the balance.
    // The rose is not sent by itself afterwards: the balance is 20 + 100 = 120 until it is given
    // again, and then 120 - 99 = 21.
    boxAnswers = {{MessageBoxResult::SecondButton}};
    Give(rose);
    EXPECT_THAT(TakeBoxes(), ElementsAre("余额不足，充值后就能送出"));
    ExpectTheServersNumbers(20);
    Recharge(100);
    Click(payWindow, u"closebutton");
    ExpectTheServersNumbers(120);

    Give(rose);
    Turn(500);
    EXPECT_TRUE(IsSeen(Find(u"GiftAnmFrame"))) << "the movie does not play";
    EXPECT_EQ(guest.profile.gift_amount(), 1u);
    Turn(20'000);
    ExpectTheServersNumbers(21);

    // The right to the offer is given only now, because the recharge would have ended it. The banner of the
    // pay page leads to the offer.
    wallet.hasFirstChargeRight = true;
    Reenter();
    Click(offerWindow, u"closeBtn");
    Click(u"buyfinance");
    PageDriver(FindWindow(payWindow)).Click("#banner");
    ASSERT_TRUE(Await([] { return !FindWindow(payWindow); }));
    Click(offerWindow, u"buyBtn");
    // The 21 beans do not pay for the pack of 30. With 30 more it is bought, and 21 are left.
    Recharge(30);
    Click(payWindow, u"closebutton");
    EXPECT_EQ(wallet.stock[Shop::candy], 10u);
    ExpectTheServersNumbers(21);

    Give(Shop::flower);
    EXPECT_EQ(guest.profile.gift_amount(), 3u);
    ExpectTheServersNumbers(21);

    Reenter(520);
    Click(u"ShowChargeActivityImg");
    PageDriver(FindWindow(activityWindow)).Click("#charge");
    ASSERT_TRUE(Await([] { return !FindWindow(activityWindow); }));
    Turn();
    Recharge(520);
    Click(payWindow, u"closebutton");
    ExpectTheServersNumbers(541);

    roomServer.settings.giftSwitch = roomServer.settings.hasIPhone = true;
    wallet.oldBalance = 500;
    boxAnswers = {{MessageBoxResult::FirstButton}};
    Reenter();
    AwaitTransfer();
    EXPECT_THAT(TakeBoxes(), ElementsAre(HasSubstr("常用的客户端"), "余额500已转到电脑客户端。"));
    ExpectTheServersNumbers(1041);

    Leave();
    // Without this the search for the keys would also pass if nothing had been logged at all.
    EXPECT_TRUE(log.Contains("sendgift") && log.Contains(".Begin")) << "reports and details are heard";
    ExpectKeptSecret("SessionKey4711");
    ExpectKeptSecret("OpenKey0815");
}

TEST_F(RandomMoneyTest, NoBeanIsMadeOrLostOnABadLine)
{
    line.only = {Command::SendGift,     Command::GetBalance,      Command::GetGiftList, Command::GetUinSkey,
                 Command::GetUserLabel, Command::FirstChargeGift, Push::SendGift};
    SetEnv("WebViewMode=1\nAutoTest=1");
    roomServer.settings.giftSwitch = true;
    ConnectPaySwitch();
    Enter();
    AwaitTransfer();
    // Taken after the transfer, so that the beans moved by it belong to the start.
    const uint64_t start = wallet.balance;

    // Ends at the first failure, so the trace names the step that broke the accounts and not the
    // ones after it.
    for (int step = 1; step <= 2000 && !HasFailure(); ++step)
    {
        SCOPED_TRACE(step);
        // Set in each step, because the comparison after every 50th turns the noise off.
        line.noise = NoisyServer::Bad;
        if (const uint32_t dice = Below(100); dice < 68)
            Give();
        else if (dice < 78)
            GiveCombo();
        else if (dice < 90)
            TopUp();
        else if (dice < 99)
            TakeOffer();
        else
            Transfer();
        Turn(Below(300));
        // What came in is either still there or spent: 20 at the start and 50 paid in, with a pack
        // bought for 30, gives 70 = 40 + 30.
        EXPECT_EQ(start + credits, wallet.balance + Spent());
        // The numbers are unsigned. With 80 in the wallet out of 70, a spending of -10 would wrap
        // round and the sum above would still hold; this line finds it.
        EXPECT_LE(Spent(), start + credits);
        EXPECT_EQ(till.TakeCount(), 0u) << "paid without a click";

        if (step % 50)
            continue;
        // Older answers are still on their way.
        line.noise = NoisyServer::None;
        // The screen may lag behind while answers get lost. It is compared after a question on a
        // quiet line, and after the longest delay has passed.
        Util::Core::GetService<IZRGift>()->RequestBalance();
        Turn(NoisyServer::longestDelay);
        EXPECT_EQ(TextOf(u"financeText"), std::to_string(wallet.balance));
    }
    // A run in which hardly anything was bought or given would keep its accounts without proving
    // much, so these lines ask for enough of both.
    EXPECT_GT(Packs(), 10u);
    EXPECT_GT(given.worth, 5000u);
    EXPECT_THAT(TakeBoxes(), Contains("余额不足，充值后就能送出"));
}

TEST_F(MoneyTest, TheRoomIsLeftWithAnythingOpenOrOutstandingAndTheNextWorks)
{
    const auto openPage = [&](std::u16string_view entrance, std::u16string_view name)
    {
        Click(entrance);
        PageDriver(FindWindow(name)).WaitUntilLoaded();
    };
    const auto buy = [&]
    {
        Click(u"firstChargeGift");
        Click(offerWindow, u"buyBtn");
    };
    // The refusal brings up a message box, and the session is stopped from within its answer,
    // while the box is still being handled. The refusal is taken back afterwards for the cases
    // that follow.
    const auto leaveInTheBox = [&]
    {
        roomServer.Refuse(Command::FirstChargeGift, 5);
        host.messageBoxes->answer = [&](auto&) { return session->Stop(), HostMessageBoxes::Answer{}; };
        buy();
        EXPECT_FALSE(session->GetMainWnd());
        roomServer.Refuse(Command::FirstChargeGift, 0);
    };
    const struct
    {
        // The command whose answer is held back until the room has been left; 0 stands for none.
        uint32_t outstanding;
        std::function<void()> act;
    } cases[] = {
        {0, [&] { Click(u"firstChargeGift"); }},
        {0, [&] { openPage(u"buyfinance", payWindow); }},
        {0, [&] { openPage(u"ShowChargeActivityImg", activityWindow); }},
        {0, [&] { person.Click(u"ShowChargeActivityImg"); }},
        {0, buy},
        {0, leaveInTheBox},
        {Command::GetUinSkey, [&] { Click(u"buyfinance"); }},
        {Command::FirstChargeGift, buy},
        {Command::GetUserLabel, [] {}},
        {Command::GetActInfo, [] {}},
        {Command::GetBalance, [] {}},
    };
    wallet.hasFirstChargeRight = true;
    // One visit comes before the windows are listed, so that those which stay after the first
    // visit do not count as left behind.
    Enter();
    Leave();
    const auto windowsBefore = ListWindows();
    for (const auto& [outstanding, act] : cases)
    {
        wallet.hasFirstChargeRight = true;
        // Pays for the pack of 30 in the cases that buy it, and changes the balance, so that a
        // number kept from an earlier visit shows.
        wallet.balance += 40;
        server.Hold(outstanding);
        Enter(520);
        act();
        Leave();
        // The late answer now arrives for a room that is gone. It must not open a window or
        // disturb the next visit.
        server.LetGo(outstanding);
        Turn();
        EXPECT_EQ(ListWindows(), windowsBefore) << outstanding;

        Enter();
        EXPECT_EQ(TextOf(u"financeText"), std::to_string(wallet.balance));
        EXPECT_FALSE(Find(u"FirstChargeGiftFrame") || Find(u"ShowChargeActivityImg"));
        Leave();
    }
}

TEST_P(PayLookTest, TheThreeWindowsShowAllTheyHave)
{
    const auto look = [&](std::u16string_view name, std::string_view picture)
    {
        PageDriver page(FindWindow(name));
        // The page must not be larger than its window in either direction, or it would need
        // scrolling.
        EXPECT_EQ(
            page.Run(
                "{ const all = document.documentElement; "
                "all.scrollWidth <= innerWidth && all.scrollHeight <= innerHeight ? 'fits' : 'scrolls' }"),
            "fits");
        EXPECT_THAT(page.GetText("footer"), HasSubstr("不花真钱"));
        page.LeavePicture(picture);
    };
    wallet.hasFirstChargeRight = true;
    Enter(520);
    LeavePicture("Pay-offer");
    Click(offerWindow, u"buyBtn");
    look(payWindow, "Pay-for-the-pack");
    Click(payWindow, u"closebutton");

    // Does not fit in a signed 32-bit number, and has ten digits, which tests the width of the
    // label. The 30 beans added below still stay under the unsigned limit of 4,294,967,295.
    wallet.balance = 4'000'000'000;
    Util::Core::GetService<IZRGift>()->RequestBalance();
    Click(u"ShowChargeActivityImg");
    look(activityWindow, "Pay-activity");
    EXPECT_LE(Find(u"currency")->GetRectInWindow().right, Find(u"Profile")->GetRectInWindow().right);
    Click(activityWindow, u"closebutton");

    Click(u"buyfinance");
    look(payWindow, "Pay-page");
    Recharge(30);
    look(payWindow, "Pay-receipt");
}
