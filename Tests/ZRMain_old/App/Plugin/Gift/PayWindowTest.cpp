#include "Platform/Windows/System.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/ZRMain_old/App/Plugin/Gift/PayTest.h"
#include "ZRMain_old/App/Include/IActivityNewEvent.h"
#include "ZRMain_old/App/Include/IZRPayWindowMgr.h"

using namespace testing;
using Util::Convert::Utf8FromWS;

namespace
{
class PayWindowTest : public PayTest
{
protected:
    void Show(ZRPayPage page, std::u16string_view query = {})
    {
        Util::Core::GetService<IZRPayWindowMgr>()->ShowPayWindow(page, query);
        Turn();
    }
};

// The selectors of what is seen.
constexpr char seenParts[] = "['#banner', '#sandbox', '#amount30', '#amount100', '#amount']"
                             ".filter(name => document.querySelector(name)?.offsetParent).join(' ')";
} // namespace

TEST_F(PayWindowTest, RechargesOnThePageAndThePanelFollowsWhenItCloses)
{
    Enter();
    me.profile.set_name("<b>Self</b>");
    EXPECT_EQ(TextOf(u"financeText"), "20");
    Click(u"buyfinance");
    const auto pay = FindWindow(payWindow);
    ASSERT_TRUE(pay);
    EXPECT_EQ(pay->GetSize(), (SIZE{690, 630}));
    EXPECT_EQ(pay->GetCaption(), u"充值");
    PageDriver page(pay);
    EXPECT_EQ(page.GetText("#name"), "<b>Self</b>");
    EXPECT_EQ(page.GetText("#balance"), "20");

    page.Run("amount.value = 29");
    page.Click("#pay");
    EXPECT_TRUE(page.Shows("#mistake", "30 至 200000"));
    page.Run("amount.value = 31");
    page.Click("#pay");
    EXPECT_TRUE(page.Shows("#balance", "51"));
    page.Click("#again");
    Recharge(200000);
    EXPECT_EQ(wallet.balance, 200'051u);

    const size_t refreshes = server.Count(Command::GetUserInfo);
    page.Run("for (const event of ['keydown', 'keyup'])"
             "    dispatchEvent(new KeyboardEvent(event, {key: 'Escape'}))");
    EXPECT_TRUE(Await([] { return !FindWindow(payWindow); })) << "the page keeps the key";
    Turn();
    EXPECT_EQ(TextOf(u"financeText"), "200051");
    Turn(2000);
    EXPECT_GT(server.Count(Command::GetUserInfo), refreshes);
}

TEST_F(PayWindowTest, APageOfAnotherServerDoesNotStandUnderItsTitle)
{
    HttpReceiver stranger;
    stranger.Answer("/", {.headers = "Content-Type: text/html\r\n", .body = "looks like the recharge"});
    Enter();
    Click(u"buyfinance");
    const auto pay = FindWindow(payWindow);
    ASSERT_TRUE(pay);
    PageDriver page(pay);
    for (const auto& [move, title] :
         {std::pair{"location = '" + Utf8FromWS(stranger.Url("/")) + "'", u"127.0.0.1"},
          std::pair{std::string("history.back()"), u"充值"}})
    {
        page.Run(move);
        EXPECT_TRUE(Await([&] { return pay->GetCaption() == title; })) << move;
        EXPECT_EQ(GuiDriver(pay).GetText(u"title"), title);
    }
}

TEST_F(PayWindowTest, OneWindowShowsWhatItsLatestAddressAsksFor)
{
    const struct
    {
        ZRPayPage page;
        std::u16string_view parameter;
        const char* env;
        std::string query;
        std::string seen;
    } cases[] = {
        {ZRPayPage::Default, u"from=a", "PayEnv=1", "?from=a&show_header=true",
         "#banner #amount30 #amount100 #amount"},
        {ZRPayPage::List, u"", "", "?sandbox=true&list=30", "#sandbox #amount30"},
        {ZRPayPage(2), u"", "PayEnv=1", "", "#amount30 #amount100 #amount"},
    };
    wallet.hasFirstChargeRight = true;
    SetEnv("AutoTest=1");
    Enter();
    for (const auto& [mode, parameter, env, query, seen] : cases)
    {
        SetEnv(env);
        Show(mode, parameter);
        PageDriver page(FindWindow(payWindow));
        EXPECT_TRUE(
            Await([&] { return page.Run("location.pathname + location.search") == "/vq_pay_v2" + query; }))
            << query;
        EXPECT_EQ(page.Run(seenParts), seen);
        EXPECT_EQ(std::ranges::count(ListWindows(), "PayWindow"), 1);
    }
}

TEST_F(PayWindowTest, WithoutAGoodKeyNoPageIsLoaded)
{
    SetEnv("WebViewMode=1");
    Enter();
    const auto wasLoaded = [&] { return !log.Take("WebView").empty(); };

    host.settings.payAccount.openKey = u"stale";
    Show(ZRPayPage::Default);
    EXPECT_THAT(log.Take("HostCore"), SizeIs(1));
    EXPECT_FALSE(wasLoaded());
    host.settings.payAccount.openKey = u"test";

    server.Hold(Command::GetUinSkey);
    Show(ZRPayPage::Default);
    server.Reply(Command::GetUinSkey, "\xFF");
    Turn();
    EXPECT_FALSE(wasLoaded());

    // A key that was asked for by a window that has closed must not be used for the next one.
    Show(ZRPayPage::Default);
    Click(payWindow, u"closebutton");
    Show(ZRPayPage::Default);
    server.Reply(Command::GetUinSkey);
    Turn();
    EXPECT_FALSE(wasLoaded());
    server.LetGo(Command::GetUinSkey);
    Turn();
    EXPECT_TRUE(wasLoaded());
}

TEST_F(PayWindowTest, APageOnAnotherHostGetsNeitherCookieNorFunction)
{
    HttpReceiver other;
    other.Answer("/", {.headers = "Content-Type: text/html\r\n", .body = "<p id=here>elsewhere"});
    wallet.hasFirstChargeRight = true;
    SetEnv("AutoTest=1");
    Enter();
    Click(u"buyfinance");
    PageDriver page(FindWindow(payWindow));
    page.Run("setTimeout(() => location = '" + Utf8FromWS(other.Url("/")) +
             "'.replace('127.0.0.1', 'localhost'))");
    EXPECT_EQ(page.GetText("#here"), "elsewhere");
    EXPECT_EQ(other.Requests().at(0).Header("Cookie"), "");
    page.Run("OpenFirstChargeWnd()");
    page.WaitUntilLoaded();
    Turn();
    EXPECT_FALSE(FindWindow(offerWindow));
    EXPECT_TRUE(FindWindow(payWindow));
}

TEST_F(PayWindowTest, TheServerCreditsAnOrderOnceAndOnlyToItsOwner)
{
    const Server::User& stranger = roomServer.AddUser(77, "Stranger", mavu::love::GENDER_MALE);
    roomServer.Register(stranger.Uid(), {.account = 7, .sessionKey = "other"});
    for (const char* line : {"GET /vq_pay_v2", "POST /pay/order", "GET /activity/charge", "GET /pay/switch",
                             "GET /pay/transfer?client=2"})
        EXPECT_THAT(AskWeb(roomServer.web, line, "uin=o10001001; skey=other"), HasSubstr(" 403 ")) << line;

    const std::string order = PlaceOrder();
    PayOrder(order, "30", "uin=7; skey=other");
    PayOrder("", "30");
    PayOrder(PlaceOrder("?list=30"), "31");
    for (const char* amount : {"", "29", "200001", "-30", "30.5", "4294967326", "x"})
        PayOrder(order, amount);
    wallet.balance = UINT32_MAX - 29;
    PayOrder(order, "30");
    EXPECT_EQ(wallet.credited, 0u);
    EXPECT_EQ(roomServer.Get<Server::WalletFeature>().Of(stranger).balance, 0u);

    wallet.balance = 20;
    EXPECT_THAT(PayOrder(order, "100"), EndsWith(R"({"result":{"amount":100,"balance":120},"retcode":0})"));
    EXPECT_THAT(PayOrder(order, "500"), EndsWith(R"({"result":{"amount":100,"balance":120},"retcode":0})"));
}

TEST_F(PayWindowTest, OnceTheRechargeLayerIsAnnouncedTheButtonOpensItsWindow)
{
    Enter();
    Util::Core::FireExtensions(&IActivityNewEvent::OnNew, kActivityNew_Layer, u"other");
    Click(u"buyfinance");
    Click(payWindow, u"closebutton");

    for (const std::u16string_view id : {u"chargeV2", u"other"})
        Util::Core::FireExtensions(&IActivityNewEvent::OnNew, kActivityNew_Layer, id);
    Click(u"buyfinance");
    EXPECT_FALSE(FindWindow(payWindow));
    PageDriver page(FindWindow(u"ActivityWindow"));
    EXPECT_THAT(page.Run("location.pathname + location.search"), StartsWith("/lirio_recharge_v2?from=vqpc&"));
}

TEST_F(PayWindowTest, WithoutANetworkTheButtonOnlySaysSo)
{
    Enter();
    SetInternetState({.isConnected = false, .flags = INTERNET_CONNECTION_OFFLINE});
    Click(u"buyfinance");
    SetInternetState({});
    EXPECT_THAT(TakeBoxes(), ElementsAre("网络连接失败，请检查网络后重试"));
    EXPECT_FALSE(FindWindow(payWindow));
}

TEST_F(PayWindowTest, ClosingAsksForTheBalanceWithoutTheOffersPluginToo)
{
    SetEnv("WebViewMode=1");
    Enter();
    Show(ZRPayPage::List);
    Leave();
    EXPECT_FALSE(FindWindow(payWindow));
    EXPECT_EQ(server.Count(Command::FirstChargeGift), 0u) << "leaving the room buys nothing";

    const size_t asked = server.Count(Command::GetBalance);
    Show(ZRPayPage::List);
    Click(payWindow, u"closebutton");
    EXPECT_EQ(server.Count(Command::GetBalance), asked + 1);
}
