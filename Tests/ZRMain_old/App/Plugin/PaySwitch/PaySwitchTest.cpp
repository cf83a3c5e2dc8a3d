#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/ZRMain_old/App/Plugin/Gift/PayTest.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Include/ZR/Core/IZRKeyValueDB.h"
#include "ZRMain_old/App/Include/ZRPayment.h"

using namespace testing;

namespace
{
constexpr char question[] = "余额只能在一种客户端上使用，请选择你常用的客户端。";
constexpr char failure[] = "余额没有转成功，下次进入房间时会再试一次。";

class PaySwitchTest : public PayTest
{
protected:
    PaySwitchTest() { ConnectPaySwitch(); }

    void Visit()
    {
        Reenter();
        AwaitTransfer();
    }
    // Answers both requests in place of the simulated server.
    void Answer(const std::string& info, const std::string& transfer = "")
    {
        KZSetString(u"URL_GiftPaySwitch", u"platform", web.Url("/switch"));
        KZSetString(u"URL_TransferBalance", u"platform", web.Url("/transfer?client={client}"));
        web.Answer("/switch", {.body = info});
        web.Answer("/transfer?client=1", {.body = transfer});
        web.Answer("/transfer?client=2", {.body = transfer});
    }
    static std::string Info(int hasIPhone, int balance)
    {
        return R"({"retcode":0,"result":{"gift_switch":1,"is_transfered":0,"is_ios":)" +
               std::to_string(hasIPhone) + R"(,"balance":)" + std::to_string(balance) + "}}";
    }

    HttpReceiver web;
    const ComPtr<IZRKeyValueDomain> store = ZRUtil::Core::OpenStore(ZRGift::GetAccountDomain(u"ZRPaySwitch"));
};
} // namespace

TEST_F(PaySwitchTest, MovesTheOldBalanceOnceTheSwitchIsOnAndRemembersIt)
{
    wallet.oldBalance = 500;
    Visit();
    EXPECT_EQ(TextOf(u"financeText") + TextOf(u"currency"), "20星豆");

    roomServer.settings.giftSwitch = true;
    Visit();
    EXPECT_THAT(TakeBoxes(), ElementsAre("余额500已转到新账户。"));
    EXPECT_EQ(TextOf(u"financeText") + TextOf(u"currency"), "520金豆");
    EXPECT_EQ(server.Asked<mavu::love::GetBalanceReq>(Command::GetBalance).pay_flag(), 1u);
    EXPECT_THAT(AskWeb(roomServer.web, "GET /pay/transfer?client=2", Cookies()),
                HasSubstr(R"("is_transfered":1)"));

    ZRPaySwitch::SetGiftSwitch(false);
    Answer("");
    Visit();
    EXPECT_EQ(TextOf(u"financeText") + TextOf(u"currency"), "520金豆");
    EXPECT_THAT(web.Requests(), IsEmpty());
}

TEST_F(PaySwitchTest, ASecondAccountInTheSameFolderHasItsOwnOldBalance)
{
    roomServer.settings.giftSwitch = true;
    for (const uint32_t oldBalance : {500, 300})
    {
        ++host.settings.uin;
        roomServer.Register(self, host.settings.Credentials());
        wallet.oldBalance = oldBalance;
        wallet.isOldBalanceMoved = false;
        Visit();
        EXPECT_THAT(TakeBoxes(), SizeIs(1));
    }
    EXPECT_EQ(wallet.balance, 820u);
}

TEST_F(PaySwitchTest, AsksWhoHasAnIPhoneAndTellsTheOutcome)
{
    const auto outcome = [](int retcode, int amount, int before)
    {
        return Util::Convert::Utf8FromWS(
            Format(uR"({"retcode":%d,"result":{"transfor_balance":%d,"is_transfered":%d}})", retcode, amount,
                   before));
    };
    const struct
    {
        std::string info;
        int32_t button;
        std::string transfer;
        std::string lastPath;
        std::vector<std::string> boxes;
        bool isDone;
    } cases[] = {
        {Info(1, 500),
         1,
         outcome(0, 500, 0),
         "/transfer?client=2",
         {question, "余额500已转到电脑客户端。"},
         true},
        {Info(1, 500),
         2,
         outcome(0, 500, 0),
         "/transfer?client=1",
         {question, "余额500已转到 iPhone客户端。"},
         true},
        {Info(1, 500), MessageBoxResult::CloseButton, outcome(0, 500, 0), "/switch", {question}, false},
        {Info(1, 500), MessageBoxResult::None, outcome(0, 500, 0), "/switch", {question}, false},
        {Info(1, 0), 2, outcome(0, 0, 0), "/transfer?client=2", {}, true},
        {Info(0, 500), 1, outcome(0, 500, 1), "/transfer?client=2", {failure}, false},
        {Info(0, 500), 1, outcome(7, 500, 0), "/transfer?client=2", {failure}, false},
    };
    for (const auto& [info, button, transfer, lastPath, boxes, isDone] : cases)
    {
        SCOPED_TRACE(info + transfer);
        store->SetInt("IsBalanceTransfered", 0);
        Answer(info, transfer);
        boxAnswers = {{button}};
        Visit();
        EXPECT_THAT(web.Requests().back().head, StartsWith("GET " + lastPath + " "));
        EXPECT_EQ(web.Requests().back().Header("Cookie"), "uin=10001001;skey=test");
        EXPECT_EQ(TakeBoxes(), boxes);
        EXPECT_EQ(store->GetInt("IsBalanceTransfered"), isDone);
    }
}

TEST_F(PaySwitchTest, WhatWasMovedIsSeenThoughTheAnswerIsLost)
{
    Answer(Info(1, 500));
    web.Answer("/transfer?client=2", {.body = "moved", .bytesSent = 2});
    host.messageBoxes->answer = [this](IQVStandardWin&)
    {
        web.Hold(true);
        return HostMessageBoxes::Answer{MessageBoxResult::FirstButton};
    };
    Reenter();
    ASSERT_TRUE(Await([&] { return web.Requests().size() == 2; }));
    Turn();
    EXPECT_EQ(TextOf(u"financeText"), "20");
    wallet.balance = 520;
    web.Hold(false);
    AwaitDownloads();
    Turn();
    EXPECT_EQ(TextOf(u"financeText"), "520");
}

TEST_F(PaySwitchTest, RubbishFromEitherAddressChangesNothing)
{
    host.settings.sessionKey = u"s3cret";
    const std::string rubbish[] = {
        "",
        "<h1>Bad cookie: skey=s3cret</h1>",
        std::string("\0\xFF\xFE", 3),
        std::string(100'000, '['),
        "[1]",
        R"({"retcode":0})",
        R"({"retcode":0,"result":[1]})",
        R"({"retcode":0,"result":{"gift_switch":"1","is_ios":0,"is_transfered":0.5,"balance":1e99,"transfor_balance":1}})",
        R"({"result":{"gift_switch":1,"is_ios":0,"is_transfered":1,"balance":5}})"};
    for (const std::string& text : rubbish)
    {
        SCOPED_TRACE(text.substr(0, 80));
        const size_t before = web.Requests().size();
        ZRPaySwitch::SetGiftSwitch(false);
        Answer(text);
        Visit();
        EXPECT_FALSE(ZRPaySwitch::GetGiftSwitch());
        Answer(Info(0, 500), text);
        Visit();
        EXPECT_EQ(web.Requests().size(), before + 3);
        EXPECT_EQ(store->GetInt("IsBalanceTransfered"), 0);
        EXPECT_THAT(TakeBoxes(), IsEmpty());
    }
    EXPECT_TRUE(log.Contains("Bad cookie"));
    EXPECT_FALSE(log.Contains("s3cret"));
}

TEST_F(PaySwitchTest, TheKeyStaysOffAnOpenLine)
{
    // 0.0.0.0 leads to this machine too, but is no loopback address.
    Answer(Info(0, 500));
    std::u16string address = web.Url("/switch");
    KZSetString(u"URL_GiftPaySwitch", u"platform",
                address.replace(address.find(u"127.0.0.1"), 9, u"0.0.0.0"));
    Visit();
    EXPECT_THAT(web.Requests(), IsEmpty());
    EXPECT_THAT(log.Take("ZRPaySwitch"), ElementsAre("Failed to request CGI! [CGI type = 1]"));
}

TEST_F(PaySwitchTest, NothingIsMovedForARoomThatHasBeenLeft)
{
    Answer(Info(1, 500));
    web.Hold(true);
    Enter();
    ASSERT_TRUE(Await([&] { return web.Requests().size() == 1; }));
    Leave();
    web.Hold(false);
    AwaitDownloads();
    EXPECT_FALSE(ZRPaySwitch::GetGiftSwitch());

    host.messageBoxes->answer = [this](IQVStandardWin&)
    {
        session->Stop();
        return HostMessageBoxes::Answer{MessageBoxResult::FirstButton};
    };
    Visit();
    EXPECT_FALSE(session->GetMainWnd());
    EXPECT_THAT(web.Requests(), SizeIs(2));
}
