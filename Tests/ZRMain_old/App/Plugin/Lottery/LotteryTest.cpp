#include "Platform/Core/StringTable.h"
#include "Platform/Gui/Layout.h"
#include "Server/Features/Lottery/LotteryFeature.h"
#include "Tests/Fixtures/LotterySteps.h"
#include "Tests/Fixtures/SideNews.h"
#include "Tests/ZRMain_old/App/Plugin/Gift/PayTest.h"
#include "VUdod/Base/Util/Core.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Include/IZRLotteryPlugin.h"

#include <filesystem>

using namespace SideNews;
using testing::HasSubstr;

namespace
{
constexpr uint32_t getConfig = Command::GetUserDrawlotteryConfig;

class LotteryTest : public PayTest
{
protected:
    ~LotteryTest() override { FS::SetResourceFolder(u""); }

    void EnterOpenLottery()
    {
        Enter();
        AwaitDownloads();
    }
    ComPtr<IQVElement> Entrance() { return Find(u"ShowLotteryImg"); }
    ComPtr<IZRLotteryPlugin> Plugin()
    {
        return Query<IZRLotteryPlugin>(center->GetPlugin(ZRPluginKey::Lottery));
    }
    // Sends these pushes. Gives what the toast shows then.
    std::string Tell(std::initializer_list<mavu::love::RawMessagePush> pushes)
    {
        for (const auto& push : pushes)
            server.Push(Push::Lottery, push);
        return After(0);
    }
    std::string After(uint64_t milliseconds)
    {
        Turn(milliseconds);
        return lottery.Toast();
    }

    LotterySteps lottery{hostWindow, person};
    Server::LotteryFeature& feature = roomServer.Get<Server::LotteryFeature>();
};
} // namespace

TEST_F(LotteryTest, TheEntranceWaitsForItsPictureAndIsThereOnlyWhereTheLotteryIsOpen)
{
    const auto config = [this](std::optional<bool> isOpen, const std::string& path)
    {
        mavu::love::GetUserDrawlotteryConfigRsp reply;
        if (isOpen)
            reply.set_show_lottery(*isOpen);
        if (!path.empty())
            reply.set_entrance_pic(roomServer.web.Url(path));
        return reply.SerializeAsString();
    };
    constexpr uint32_t ownRim = 0xFFA0A2B1, servedRim = 0xFFE9BD6F;
    const std::string picture = "/activity/lottery/entrance.png";
    const struct
    {
        std::string reply;
        uint32_t code = 0;
        uint32_t rim = 0; // of the wheel that is shown
    } cases[] = {{config(true, picture), 0, servedRim},
                 {config(true, picture), 0, servedRim}, // from the cache
                 {config(true, ""), 0, ownRim},
                 {config(true, "/nothing"), 0, ownRim},
                 {config(true, "/web/room.css"), 0, ownRim},
                 {config(false, picture)},
                 {config({}, picture)},
                 {config(true, ""), 39001},
                 {"\xFF\xFF"}};
    server.Hold(getConfig);
    for (const auto& each : cases)
    {
        SCOPED_TRACE(&each - cases);
        Reenter();
        EXPECT_FALSE(Plugin()->GetLotteryEntryPos());
        EXPECT_EQ(Plugin()->PlaceEntrance(), E_FAIL);
        server.Reply(getConfig, each.reply, each.code);
        AwaitDownloads();
        ASSERT_EQ(IsSeen(Entrance()), each.rim != 0);
        EXPECT_EQ(Tell({Call("hello")}), each.rim ? "hello" : "");
        if (!each.rim)
            continue;
        const RECT place = Entrance()->GetRectInWindow();
        EXPECT_EQ(Entrance()->GetPos().y, 300);
        EXPECT_EQ(person.GetPixel({place.left + 7, place.top + 21}), each.rim);
    }
    Reenter();
    Turn(60'000);
    EXPECT_TRUE(log.Contains("Timeout, cmd=8009"));
    EXPECT_TRUE(log.Contains("RequestLotteryConfig Recv Error=39001"));
    EXPECT_LT(server.Count(getConfig), std::size(cases) + 6) << "it is asked for later and later";

    Reenter(520);
    server.Reply(getConfig, config(true, ""));
    Turn();
    EXPECT_TRUE(IsSeen(Find(u"ShowChargeActivityImg")));
    EXPECT_FALSE(IsSeen(Entrance())) << "the recharge activity has its place";
    EXPECT_EQ(Tell({Call("beside nothing")}), "");

    server.LetGo(getConfig);
    Reenter(520);
    AwaitDownloads();
    EXPECT_FALSE(Entrance());
}

TEST_F(LotteryTest, NoEntranceIsMissedInAGap)
{
    for (const auto& [showNo, question, entrance] :
         {std::tuple(888u, getConfig, u"ShowLotteryImg"),
          {520u, uint32_t(Command::GetActInfo), u"ShowChargeActivityImg"}})
    {
        SCOPED_TRACE(showNo);
        server.Hold(question);
        Reenter(showNo);
        server.Reply(question, {}, 5);
        server.LetGo(question);
        Turn(100);
        server.Refuse();
        Turn(20'500); // the server has taken the user out of the room, and is asked before that is mended
        server.Refuse(false);
        Turn(60'000);
        AwaitDownloads();
        EXPECT_TRUE(IsSeen(Find(entrance)));
    }
}

TEST_F(LotteryTest, TheToastShowsOneAfterTheOtherBesideTheEntrance)
{
    EnterOpenLottery();
    EXPECT_FALSE(Find(u"lotteryFrame")) << "nothing is built before it is wanted";
    Util::QV::CreateElementByXtml(u"platformxtml:TruthGame.xml|BtnAsk", Entrance()->GetParent());
    person.Find(u"GiveAway")->SetEnabled(true);
    person.Find(u"GiveAway")->SetFocus();
    EXPECT_EQ(Tell({Win("Ann", UINT32_MAX), Raw(3, ""), Call("Come and draw")}), "Ann 4294967295个");
    EXPECT_TRUE(Find(u"GiveAway")->HasFocus());
    const auto toast = Find(u"LotteryPushWindow");
    EXPECT_EQ(Find(u"card")->GetSize().cx, toast->GetSize().cx) << "whatever floats over the seats";
    EXPECT_FALSE(toast->Close());
    for (const SIZE size : {SIZE{1500, 900}, {1280, 720}})
    {
        hostWindow->SetSize(size.cx, size.cy);
        EXPECT_EQ(toast->GetRectInWindow().right, Entrance()->GetRectInWindow().left - 8);
        EXPECT_EQ(toast->GetRectInWindow().top, Entrance()->GetRectInWindow().top);
    }
    EXPECT_EQ(After(2999), "Ann 4294967295个");
    EXPECT_EQ(Tell({Win("小雨", 10)}), "Ann 4294967295个");
    EXPECT_EQ(After(1), "Come and draw");
    EXPECT_EQ(After(3000), "小雨 10个");
    LeavePicture("Lottery-toast");
    EXPECT_EQ(After(3000), "");

    // A push behind one that is dropped waits for the next push.
    for (const auto& bad : {Win("No such gift", 1, 123'456), Raw(1, "\xFF\xFF"), Raw(2, "\xFF\xFF")})
    {
        Tell({Call("first"), bad, Call("behind")});
        EXPECT_EQ(After(3000), "");
        EXPECT_EQ(After(9000), "");
        EXPECT_EQ(Tell({Call("next")}), "behind");
        EXPECT_EQ(After(3000), "next");
        EXPECT_EQ(After(3000), "");
    }
    for (const auto& prize : Server::LotteryFeature::Prizes())
        EXPECT_NE(ZRGift::GetGiftPicPath(prize.giftId), u"") << "the win would not be announced";
}

TEST_F(LotteryTest, TenThousandPushesAtOnceAreShownInOrder)
{
    EnterOpenLottery();
    for (int number = 0; number < 10'000; ++number)
        server.Push(Push::Lottery,
                    number % 100 ? Call(std::to_string(number) + " 1个") : Win(std::to_string(number), 1));
    Turn(0);
    hostWindow->Hide(); // eight hours need not be painted
    for (int number = 0; number < 10'000; ++number, Turn(3000))
        ASSERT_EQ(lottery.Toast(), std::to_string(number) + " 1个");
    EXPECT_EQ(lottery.Toast(), "");
}

TEST_F(LotteryTest, ADrawTakesTheStakeGivesAGiftAndIsAnnounced)
{
    wallet.balance = 19;
    Server::User& ann = Seat(2001, "<b>Ann</b>", 1);
    roomServer.Get<Server::WalletFeature>().Provide(ann, feature.stake);
    feature.Draw(ann);
    Turn(feature.spinTime);
    EnterOpenLottery();
    const uint64_t now = Clock::UnixMilliseconds() / 1000;
    PageDriver page(lottery.Open());
    EXPECT_TRUE(page.Shows("#balance", "19"));
    EXPECT_EQ(page.Run("location.search"),
              "?uid=1001&gender=1&fromid=" + std::to_string(ZRUtil::Core::GetFromId()) +
                  "&timestamp=" + std::to_string(now));
    EXPECT_THAT(page.Run("document.cookie"), HasSubstr("uin=o" + std::to_string(host.settings.uin)));
    EXPECT_EQ(page.Run("typeof OpenRoom"), "undefined") << "the bridge's own functions are off";

    const size_t balanceRequests = server.Count(Command::GetBalance);
    lottery.Draw(page);
    EXPECT_EQ(page.GetText("#balance"), "9");
    EXPECT_EQ(TextOf(u"financeText"), "9");
    EXPECT_EQ(server.Count(Command::GetBalance), balanceRequests + 1);
    std::erase_if(wallet.stock, [](const auto& stock) { return stock.second == 0; });
    ASSERT_EQ(wallet.stock.size(), 1u);
    const std::string count = std::to_string(wallet.stock.begin()->second);
    EXPECT_EQ(lottery.Toast(), "Self " + count + "个");
    EXPECT_THAT(page.GetText("#result"), HasSubstr("×" + count + "，"));
    page.LeavePicture("Lottery-page");

    // A second click shows the same page.
    const auto first = lottery.Window();
    EXPECT_EQ(lottery.Open(), first);
    page.Click("#draw:enabled");
    EXPECT_TRUE(page.Shows("#result", "余额不足"));
    EXPECT_EQ(wallet.balance, 9u);

    page.Run("OpenUserInfoCard(), OpenUserInfoCard(2001), OpenUserInfoCard('0'), OpenUserInfoCard('-1'),"
             "OpenUserInfoCard({}), OpenUserInfoCard('9'.repeat(9999)), OpenUserInfoCard(null, '2001')");
    Turn(200);
    EXPECT_FALSE(FindWindow(u"ProfileDetailWnd"));
    EXPECT_EQ(page.GetText("#wins .row:last-child a"), "<b>Ann</b>");
    page.Click("#wins .row:last-child a");
    Turn(200);
    ASSERT_TRUE(FindWindow(u"ProfileDetailWnd"));
    EXPECT_EQ(GuiDriver(FindWindow(u"ProfileDetailWnd")).GetText(u"Nick"), u"<b>Ann</b>");

    page.Click("#charge");
    Turn();
    ASSERT_TRUE(FindWindow(payWindow));
    Recharge(30);
    EXPECT_TRUE(page.Shows("#balance", "39"));
    EXPECT_FALSE(log.Contains(host.settings.Credentials().sessionKey));
}

TEST_F(LotteryTest, ADrawWithoutAnAnswerIsShownAsItStandsAndNotOfferedAgainBefore)
{
    EnterOpenLottery();
    PageDriver page(lottery.Open());
    EXPECT_TRUE(page.Shows("#balance", "20"));
    page.Run(R"(
        const real = fetch;
        window.fetch = async (...request) => {
            const answer = await real(...request);
            if (request[0].endsWith("draw") || !window.isBack)
                throw Error("lost");
            return answer;
        };)");
    page.Click("#draw:enabled");
    EXPECT_TRUE(page.Shows("#result", "没有收到答复"));
    EXPECT_EQ(page.Run("'' + document.querySelector('#draw').disabled"), "true");
    page.Run("window.isBack = true");
    EXPECT_TRUE(page.Shows("#balance", "10"));
    EXPECT_EQ(page.Run("'' + document.querySelector('#draw').disabled"), "false");
    EXPECT_EQ(wallet.balance, 10u);
}

TEST_F(LotteryTest, AWindowThatCannotBeBuiltIsTriedAgainAndNoneOutlivesTheRoom)
{
    SetEnv("WebViewMode=1");
    const std::u16string resources = folder.path + u"/Resources";
    std::filesystem::copy(FS::GetResourceFolder(), resources, std::filesystem::copy_options::recursive);
    FS::SetResourceFolder(resources);
    const std::u16string file = resources + u"/Layouts/Lottery/Lottery.xml";
    const std::string whole = *FS::ReadFile(file);
    const auto before = ListWindows();
    EnterOpenLottery();

    FS::WriteFile(file, "<layouts/>");
    EXPECT_FALSE(lottery.Open());
    EXPECT_EQ(Tell({Call("lost")}), "");
    FS::WriteFile(file, whole);
    const auto first = lottery.Open();
    ASSERT_TRUE(first);
    lottery.Close();
    EXPECT_TRUE(first->IsDestroyed());

    const auto second = lottery.Open();
    ASSERT_TRUE(second);
    EXPECT_EQ(Tell({Call("one"), Call("two")}), "one");
    const auto toast = Find(u"LotteryPushWindow");
    center->Uninit();
    EXPECT_TRUE(second->IsDestroyed() && toast->IsDestroyed());
    Leave();
    EXPECT_EQ(Tell({Call("three")}), "");
    EXPECT_EQ(ListWindows(), before);
}

TEST_F(LotteryTest, TheServerDrawsOnceForATicketAndOnlyInItsRoom)
{
    const auto newTicket = [this]
    {
        const std::string state = AskWeb(roomServer.web, "GET /activity/lottery/state", Cookies());
        return state.substr(state.find(R"("ticket":")") + 10, 32);
    };
    const auto draw = [this](const std::string& ticket, const std::string& cookies)
    {
        AskWeb(roomServer.web, "POST /activity/lottery/draw", cookies, "ticket=" + ticket);
        return wallet.balance;
    };
    Enter(520);
    EXPECT_EQ(draw("", Cookies()), 20u);
    const std::string ticket = newTicket();
    EXPECT_EQ(draw(ticket, Cookies()), 20u);
    Reenter();
    EXPECT_EQ(draw("guessed", Cookies()), 20u);
    EXPECT_EQ(draw(ticket, Cookies() + "x"), 20u);
    EXPECT_EQ(draw(ticket, Cookies()), 10u);
    EXPECT_EQ(draw(ticket, Cookies()), 10u);
    EXPECT_EQ(draw(newTicket(), Cookies()), 0u);
}
