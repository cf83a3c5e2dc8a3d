#include "Platform/Core/Encode.h"
#include "Platform/Core/Files.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/IQVEdit.h"
#include "Platform/Gui/Keys.h"
#include "Server/Features/Gift/GiftFeature.h"
#include "Server/Features/Gift/Shop.h"
#include "Server/Features/Peerage/PeerageFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/GiftStrip.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Platform/Graphics/Pictures.h"
#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "ZRMain_old/App/Include/IFullScreenAnimation.h"
#include "ZRMain_old/App/Include/ZRPayment.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRFreeFlower.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftCtrlLogic.h"

using namespace mavu::love;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Util::Convert::Utf8FromWS;
using namespace Util::QV::DPI;
namespace Shop = Server::Shop;

namespace
{
class GiftPanelTest : public FeatureTest
{
protected:
    explicit GiftPanelTest(FeatureSetup setup = {}) : FeatureTest(std::move(setup)) {}

    // The captions of the three selectors, and whether the gift can be sent.
    std::string Choice()
    {
        std::u16string texts;
        for (const auto selector : {u"Gift", u"SendTo", u"Count"})
            texts += strip.Selector(selector)->GetText() + u" ";
        return Utf8FromWS(texts) + (Find(u"GiveAway")->IsEnabled() ? "on" : "off");
    }
    // The selectors that are pushed, and the pages that are visible.
    std::string Open()
    {
        std::u16string names;
        for (const auto selector : {u"Gift", u"SendTo", u"Count"})
            if (strip.Selector(selector)->IsPushed())
                names.append(selector).append(u" ");
        for (const auto page : {u"GiftListContainer", u"SendToList", u"CountList"})
            if (IsSeen(Find(page)))
                names += page;
        return Utf8FromWS(names);
    }
    std::string Label(std::u16string_view item, std::u16string_view label)
    {
        const auto found = strip.Item(item);
        return IsSeen(found) ? Utf8FromWS(found->FindByName<IQVLabel>(label)->GetText()) : "unseen";
    }
    void Send()
    {
        person.Click(u"GiveAway");
        Turn();
    }
    // The page reads the pictures one by one.
    void AwaitPictures()
    {
        AwaitDownloads();
        Turn(100);
    }
    uint32_t PixelOf(IQVElement* element, std::optional<int32_t> x = {})
    {
        const RECT place = element->GetRectInWindow();
        return person.GetPixel(
            {ScaleX(place.left + x.value_or(place.Width() / 2)), ScaleY((place.top + place.bottom) / 2)});
    }

    static Gift& Add(GetGiftListRsp& list, uint32_t id, std::u16string_view picture = {})
    {
        Gift& gift = *list.add_gifts();
        gift.set_gift_id(id);
        gift.set_name("gift" + std::to_string(id));
        gift.set_pic(Utf8FromWS(picture));
        gift.set_price(1);
        return gift;
    }
    // Answers all requests for the list; the test must hold the command.
    void Answer(const GetGiftListRsp& list)
    {
        Turn();
        while (server.Reply(Command::GetGiftList, list))
            Turn();
    }

    Server::Wallet& wallet = roomServer.Get<Server::WalletFeature>().Of(me);
    const GiftStrip strip{hostWindow, person};
};

struct GiftLookTest : testing::WithParamInterface<int32_t>, GiftPanelTest
{
    GiftLookTest() : GiftPanelTest({.percent = GetParam()}) {}
};
INSTANTIATE_TEST_SUITE_P(At, GiftLookTest, bothDensities);
} // namespace

TEST_P(GiftLookTest, SendsWhatIsChosenOnItsThreePagesAgainAndAgain)
{
    FillRoom();
    wallet.balance = 100;
    wallet.stock = {{Shop::kiss, 13}, {Shop::teddy, 2}};
    wallet.flowers.SetTime(100'000);
    Enter();
    EXPECT_EQ(Choice(), "棒棒糖 选择对象 1个 off");
    const auto expectOverItsButton = [&](std::u16string_view page, std::u16string_view selector)
    {
        const RECT place = Find(page)->GetRectInWindow();
        EXPECT_EQ(place.left, strip.Selector(selector)->GetRectInWindow().left);
        EXPECT_LT(place.bottom, center->GetRegion(ZRRegion::Gift)->GetRectInWindow().top);
        EXPECT_GT(place.top, window->GetRectInWindow().top);
        LeavePicture("Gift-" + Utf8FromWS(page));
    };

    strip.Push(u"Gift");
    AwaitPictures();
    EXPECT_EQ(Label(u"StockFrame", u"desc"), "我的礼物（15）");
    EXPECT_EQ(Label(u"2", u"price") + Label(u"2", u"stock"), "5星豆已获得13个");
    EXPECT_EQ(Label(u"9999", u"price") + Label(u"9999", u"stock"), "免费");
    person.Move(strip.Item(u"9999"));
    expectOverItsButton(u"GiftListContainer", u"Gift");
    person.Move(strip.Item(u"2"));
    Turn(600);
    EXPECT_EQ(person.GetTooltip(), u"飞吻");
    person.Click(strip.Item(u"2"));

    strip.Push(u"Count");
    EXPECT_EQ(Label(u"1", u"content2") + Label(u"10", u"content2"), "一心一意(1钻)十全十美(2钻)");
    person.Click(strip.Item(u"CountListItemEdit"));
    person.Type(u"2x5");
    person.Move(strip.Item(u"66"));
    expectOverItsButton(u"CountList", u"Count");
    person.Click(strip.Item(u"10"));

    strip.Push(u"SendTo");
    expectOverItsButton(u"SendToList", u"SendTo");
    const auto head = strip.Item(u"2号")->FindByName(u"head");
    EXPECT_NE(PixelOf(head), PixelOf(head, -5));
    person.Click(head);
    EXPECT_EQ(Choice() + Open(), "飞吻 2号 10个 on");

    const uint32_t before = roomServer.FindUser(2002)->profile.gift_amount();
    Send();
    ZRPaySwitch::SetGiftSwitch(true);
    strip.Push(u"Gift");
    EXPECT_EQ(Label(u"2", u"price") + Label(u"2", u"stock"), "5金豆已获得3个");
    Turn(1000);
    Send();
    EXPECT_EQ(Label(u"2", u"stock") + Label(u"StockFrame", u"desc"), "我的礼物（2）");
    EXPECT_EQ(wallet.balance, 65u);
    EXPECT_EQ(roomServer.FindUser(2002)->profile.gift_amount(), before + 20);
    const auto asked = server.Asked<SendGiftReq>(Command::SendGift);
    EXPECT_EQ(asked.sender() + ">" + asked.receiver(), "Self>2号");
    EXPECT_THAT(log.Take("HostReports"), Contains(AllOf(HasSubstr("sentgift"), HasSubstr("10888"))).Times(2));
    EXPECT_THAT(TakeBoxes(), IsEmpty());
}

TEST_F(GiftPanelTest, ShowsOnePageAtATimeAndNoneThatOffersNothing)
{
    Enter();
    strip.Push(u"Gift");
    const auto popup = Find(u"SelectPanel");
    EXPECT_EQ(Open(), "Gift GiftListContainer");
    EXPECT_EQ(Label(u"StockFrame", u"desc"), "unseen");
    strip.Push(u"Count");
    EXPECT_EQ(Open(), "Count CountList");
    EXPECT_EQ(Find(u"SelectPanel"), popup);
    strip.Push(u"Count");
    EXPECT_EQ(Open(), "");
    EXPECT_TRUE(popup->IsDestroyed());

    strip.Push(u"Gift");
    strip.Push(u"SendTo");
    EXPECT_EQ(Open(), "") << "nobody sits";
    strip.Choose(u"Gift", u"9999");
    strip.Push(u"Count");
    EXPECT_EQ(Open(), "") << "flowers are not counted by hand";
    strip.Push(u"Gift");
    person.Click(center->GetRegion(ZRRegion::WaitingList));
    EXPECT_EQ(Open(), "");
    strip.Push(u"Gift");
    person.Key(QVKey::Escape);
    EXPECT_EQ(Open(), "");
}

TEST_F(GiftPanelTest, TakesATypedCountOnlyAsDigitsInRange)
{
    Enter();
    strip.Push(u"Count");
    const auto edit = strip.Item(u"CountListItemEdit")->FindByName<IQVEdit>(u"content1");
    EXPECT_FALSE(IsSeen(Find(u"edit_ok")));
    person.Click(edit);
    for (const auto text : {u"0", u"x+.", u"2147483648", u"99999999999999999999"})
    {
        person.Type(text);
        person.Key(QVKey::Return);
        EXPECT_EQ(Choice() + Utf8FromWS(edit->GetText()), "棒棒糖 选择对象 1个 off") << Utf8FromWS(text);
    }
    person.Type(u"25");
    person.Key(QVKey::Return);
    EXPECT_EQ(Choice() + Open(), "棒棒糖 选择对象 25个 off");

    strip.Choose(u"Count", u"CountListItemEdit");
    person.Type(u"2147483647");
    person.Click(u"edit_ok");
    EXPECT_EQ(Choice() + Open(), "棒棒糖 选择对象 2147483647个 off");
    LeavePicture("Gift-longest-count");
}

TEST_F(GiftPanelTest, GivesTheCountThatIsSeen)
{
    Seat(hostUid, "Host", 0);
    wallet.balance = 1000;
    wallet.flowers.SetTime(3 * 180'000);
    Enter();
    strip.Choose(u"SendTo", u"主持人");
    strip.Choose(u"Count", u"10");
    strip.Choose(u"Count", u"CountListItemEdit");
    const auto given = [this]
    {
        const size_t before = server.Count(Command::SendGift);
        Send();
        return server.Count(Command::SendGift) == before
                   ? 0
                   : server.Asked<SendGiftReq>(Command::SendGift).number();
    };
    person.Type(u"0");
    EXPECT_EQ(given(), 0u);
    EXPECT_EQ(given(), 10u) << "the box is empty again";
    person.Click(strip.Item(u"CountListItemEdit"));
    person.Type(u"2");
    EXPECT_EQ(given(), 2u);
    EXPECT_EQ(Choice() + Open(), "棒棒糖 主持人 2个 on");

    strip.Choose(u"Gift", u"9999");
    EXPECT_EQ(Choice(), "小红花 主持人 3个 on");
    strip.Choose(u"Gift", u"1");
    EXPECT_EQ(Choice(), "棒棒糖 主持人 2个 on") << "nobody has chosen the flowers' number";
}

TEST_F(GiftPanelTest, AHandThatGivesWhatIsOwnedBuysNothing)
{
    Seat(hostUid, "Host", 0);
    wallet.balance = 1000;
    Enter();
    strip.Choose(u"SendTo", u"主持人");
    const auto clickQuickly = [this](int32_t clicks)
    {
        const size_t before = server.Count(Command::SendGift);
        const uint64_t usual = std::exchange(person.pause, 200);
        for (; clicks; --clicks, Turn(50))
            person.Click(u"GiveAway");
        person.pause = usual;
        Turn(2000);
        return server.Count(Command::SendGift) - before;
    };
    for (const uint32_t delay : {0, 400, 1000})
    {
        SCOPED_TRACE(delay);
        server.Delay(Command::SendGift, delay);
        wallet.stock[Shop::kiss] = 3;
        strip.Choose(u"Gift", u"2");
        strip.Push(u"Gift");
        strip.Push(u"Gift");
        Turn();
        const uint32_t balance = wallet.balance;
        EXPECT_EQ(clickQuickly(4), 3u);
        EXPECT_EQ(wallet.balance, balance);
        EXPECT_EQ(clickQuickly(2), 2u) << "who clicks later has seen that there are none";
        EXPECT_EQ(wallet.balance, balance - 2 * 5);
    }

    // The slowest double click is slower than that of the desktop.
    for (const uint32_t owned : {1, 3})
    {
        wallet.stock[Shop::kiss] = owned;
        strip.Push(u"Gift");
        strip.Push(u"Gift");
        Turn(1000);
        const uint32_t balance = wallet.balance;
        const uint64_t usual = std::exchange(person.pause, 0);
        for (uint32_t click = 0; click <= owned; ++click, Turn(500))
            person.Click(u"GiveAway");
        EXPECT_EQ(wallet.balance, balance);
        Turn(400);
        person.Click(u"GiveAway");
        Turn(1000);
        EXPECT_EQ(wallet.balance, balance - 5);
        person.pause = usual;
    }

    // What was refused is on the shelf again.
    wallet.stock[Shop::kiss] = 1;
    strip.Push(u"Gift");
    Turn();
    server.Hold(Command::SendGift);
    Send();
    EXPECT_EQ(Label(u"2", u"stock"), "");
    server.Reply(Command::SendGift, "", 12345);
    Turn();
    EXPECT_EQ(Label(u"2", u"stock"), "已获得1个");
}

TEST_F(GiftPanelTest, GivesToWhoeverSitsOnTheChosenSeat)
{
    wallet.balance = 100;
    Seat(hostUid, "Host", 0);
    Server::User& first = Seat(2002, "First", 2);
    Enter();
    strip.Push(u"SendTo");
    EXPECT_EQ(Label(u"主持人", u"nick") + Label(u"2号", u"nick") + Label(u"3号", u"nick"), "HostFirstunseen");
    Server::User& late = Seat(2003, "Late", 3);
    Turn();
    EXPECT_EQ(Label(u"3号", u"nick"), "Late") << "the open list follows the seats";
    roomServer.Leave(late);
    Turn();
    EXPECT_EQ(Label(u"3号", u"nick"), "unseen");
    person.Click(strip.Item(u"2号"));

    roomServer.Leave(first);
    Server::User& second = Seat(2012, "Second", 2);
    Turn();
    Send();
    EXPECT_EQ(second.profile.gift_amount(), 1u);

    roomServer.Leave(second);
    Turn();
    Send();
    EXPECT_THAT(TakeBoxes(), ElementsAre("这个位置上没有人"));
    EXPECT_EQ(Choice(), "棒棒糖 2号 1个 off");
    EXPECT_EQ(server.Count(Command::SendGift), 1u);
}

TEST_F(GiftPanelTest, PlaysTheMoviesOfDearGiftsWhoeverGivesThem)
{
    FillRoom();
    wallet.balance = 2000;
    Enter();
    AwaitDownloads();
    std::vector<std::u16string> movies;
    ExtensionPtr<IFullScreenAnimationEventExt> watch;
    watch->OnShowAnimation = [&](const ZRFullScreenAnimationInfo& info) { movies.push_back(info.url); };
    const auto guest = ZRUtil::Kernel::GetUser(2002);
    const uint32_t before = roomServer.FindUser(2002)->profile.gift_amount();

    strip.Choose(u"SendTo", u"2号");
    strip.Choose(u"Gift", u"10");
    Send();
    ASSERT_EQ(movies.size(), 1u);
    EXPECT_TRUE(movies[0].ends_with(
        Format(u"?sName=Self&rName=%s&count=1", Util::Encode::EncodeUrl(guest->GetNick()))));
    EXPECT_EQ(guest->GetGiftAmount(), before + 1);
    Turn(5000);

    // The giver has the highest peerage already. A promotion would play a movie in between.
    roomServer.Get<Server::PeerageFeature>().SetSpent(*roomServer.FindUser(4001), 2'000'000);
    // A movie that is missing or broken would say so in the log.
    for (const Shop::Article& article : Shop::Articles())
        for (const uint32_t count : {9, 10})
        {
            SCOPED_TRACE(article.name);
            roomServer.Get<Server::GiftFeature>().Treat(*roomServer.FindUser(4001),
                                                        *roomServer.FindUser(hostUid), article.id, count);
            Turn(2000);
            EXPECT_EQ(IsSeen(Find(u"GiftAnmFrame")), article.price > 50);
            if (article.id == Shop::teddy)
                LeavePicture("Gift-movie-" + std::to_string(count));
            Turn(3000);
        }
    SendGiftPush flood;
    *flood.mutable_send_gift_req() = server.Asked<SendGiftReq>(Command::SendGift);
    flood.mutable_send_gift_req()->set_number(UINT32_MAX);
    server.Push(Push::SendGift, flood);
    Turn(45'000);
    EXPECT_TRUE(IsSeen(Find(u"GiftAnmFrame")));
    Turn(5000);
    EXPECT_FALSE(IsSeen(Find(u"GiftAnmFrame"))) << "after ten movies";
    EXPECT_THAT(log.Take("QVFlash"), IsEmpty());
    for (const Shop::Article& article : Shop::Articles())
        EXPECT_TRUE(FS::IsFileExist(
            CachedHttpDownload::GetCachePath(Util::Core::GetService<IZRGift>()->GetGiftPicUrl(article.id))))
            << article.name;
}

TEST_F(GiftPanelTest, NoMovieCoversTheOpenList)
{
    Enter();
    strip.Push(u"Gift");
    const RECT list = Find(u"GiftListContainer")->GetRectInWindow();
    const POINT inside{list.left + 10, list.bottom - 6};
    const POINT beside{list.right + 10, inside.y};
    const uint32_t ground = person.GetPixel(inside);
    for (const auto* const movie :
         {u"GiftAnmFrame", u"HandAnmFrame", u"PeeragesEntranceAnmFrame", u"PeeragesUpgradeAnmFrame"})
    {
        Find<IQVFrame>(movie)->SetBackgroundColor(0xFF00FF00);
        Find(movie)->SetHidden(false);
        EXPECT_EQ(person.GetPixel(beside), 0xFF00FF00);
        EXPECT_EQ(person.GetPixel(inside), ground);
        Find(movie)->SetHidden(true);
    }
}

TEST_F(GiftPanelTest, SaysWhyAGiftWasNotSent)
{
    Seat(hostUid, "Host", 0);
    Enter();
    strip.Choose(u"SendTo", u"主持人");
    server.Hold(Command::SendGift);
    const std::pair<uint32_t, const char*> cases[] = {
        {ErrorCode::StockTooLow, "抱歉，您的库存不足"},
        {ErrorCode::NetworkError, "网络连接失败，请检查网络后重试"},
        {12345, "礼物没有送出"},
        {ErrorCode::BalanceTooLow, "余额不足，充值后就能送出"}};
    const size_t asked = server.Count(Command::GetBalance);
    for (const auto& [code, text] : cases)
    {
        Send();
        server.Reply(Command::SendGift, "", code, u"why");
        Turn();
        EXPECT_THAT(TakeBoxes(), ElementsAre(text));
    }
    EXPECT_THAT(log.Take("ZRGiftCtrl"), ElementsAre("error code = 12345, error msg why"));
    EXPECT_EQ(server.Count(Command::GetBalance), asked + 1) << "when the user does not recharge";

    const auto answer = host.messageBoxes->answer;
    host.messageBoxes->answer = [&](IQVStandardWin& box)
    {
        Turn();
        return answer(box);
    };
    for (int click = 0; click < 3; ++click)
        person.Click(u"GiveAway");
    for (int click = 0; click < 3; ++click)
        server.Reply(Command::SendGift, "", ErrorCode::BalanceTooLow);
    Turn();
    EXPECT_THAT(TakeBoxes(), ElementsAre(cases[3].second)) << "one for all quick clicks";
    server.Refuse();
    person.Click(u"GiveAway");
    EXPECT_THAT(TakeBoxes(), ElementsAre(cases[1].second));
}

TEST_F(GiftPanelTest, CountsTheFlowerDownAndNeverOffersOneThatIsNotThere)
{
    Seat(hostUid, "Host", 0);
    wallet.stock[Shop::flower] = 2;
    wallet.flowers.SetTime(530'000);
    Enter();
    strip.Choose(u"SendTo", u"主持人");
    strip.Choose(u"Gift", u"9999");
    EXPECT_EQ(Choice(), "小红花 主持人 4个 on");

    strip.Push(u"Gift");
    Turn();
    person.Move(strip.Item(u"9999"));
    Turn(3000);
    EXPECT_EQ(Label(u"FreeGiftTip", u"desc"), "还需要7秒可获得下一个免费礼物");
    Turn(8000);
    EXPECT_EQ(Label(u"9999", u"stock") + Choice(), "已获得5个小红花 主持人 5个 on");
    person.Move(strip.Item(u"1"));
    EXPECT_EQ(Label(u"FreeGiftTip", u"desc"), "unseen");

    strip.Push(u"Gift");
    Turn(360'000);
    server.Delay(Command::GetGiftList, 2250);
    strip.Push(u"Gift");
    Turn(2000);
    server.Delay(Command::SendGift, 500);
    Send();
    EXPECT_EQ(Choice(), "小红花 主持人 0个 off") << "before the answer, so that no second click is refused";
    Turn(400);
    EXPECT_EQ(Choice(), "小红花 主持人 0个 off") << "the list that came was asked for before";
    server.Delay(Command::GetGiftList, 0);
    Turn(100);
    EXPECT_EQ(roomServer.FindUser(hostUid)->profile.gift_amount(), 7u);
    EXPECT_EQ(Label(u"9999", u"stock") + Choice(), "小红花 主持人 0个 off");
    person.Click(strip.Item(u"1"));
    EXPECT_EQ(Choice(), "棒棒糖 主持人 1个 on");

    strip.Choose(u"Gift", u"9999");
    strip.Push(u"Gift");
    person.Move(strip.Item(u"9999"));
    Turn(10 * 180'000);
    EXPECT_EQ(Label(u"FreeGiftTip", u"desc") + Label(u"9999", u"stock"), "unseen已获得9个");
}

TEST_F(GiftPanelTest, KnowsAFlowerByItsTime)
{
    const std::pair<uint64_t, std::u16string_view> cases[] = {
        {0, u"0 180 flower_0"},       {17'999, u"0 162 flower_0"},        {18'000, u"0 162 flower_10"},
        {36'000, u"0 144 flower_20"}, {144'000, u"0 36 flower_80"},       {179'999, u"0 180 flower_100"},
        {180'000, u"1 180 flower_0"}, {9 * 180'000, u"9 180 flower_100"}, {1ull << 32, u"9 12 flower_100"}};
    for (const auto& [time, expected] : cases)
    {
        const ZRFreeFlower flower(0, time);
        const std::u16string path = flower.GetPicPath();
        EXPECT_EQ(Utf8FromWS(Format(u"%u %u %s", flower.GetCount(), flower.GetSecondsToNext(),
                                    path.substr(path.rfind(u'\\') + 1))),
                  Utf8FromWS(expected) + ".png");
    }
}

TEST_F(GiftPanelTest, ChoosesADefaultOnceAndLetsNoAnswerEatAClick)
{
    server.Hold(Command::GetGiftList);
    Enter();
    GetGiftListRsp list;
    Answer(list);
    strip.Push(u"Gift");
    Answer(list);
    EXPECT_EQ(server.Count(Command::GetGiftList), 2u) << "an empty list is asked for at each opening alone";
    EXPECT_TRUE(IsSeen(strip.Item(u"Blank")));
    strip.Push(u"Gift");

    list.set_default_gift_id(50);
    Add(list, 7);
    strip.Push(u"Gift");
    Answer(list);
    EXPECT_EQ(Choice(), "选择礼物 选择对象 选择数量 off");
    strip.Push(u"Gift");
    Add(list, 1);
    strip.Push(u"Gift");
    Answer(list);
    EXPECT_EQ(Choice(), "gift1 选择对象 1个 off");
    strip.Push(u"Gift");

    list.set_default_gift_id(7);
    list.mutable_gifts(1)->set_stock(4);
    strip.Push(u"Gift");
    person.Move(strip.Item(u"7"));
    person.Press();
    Answer(list);
    EXPECT_EQ(Label(u"1", u"stock") + Choice(), "已获得4个gift1 选择对象 1个 off");
    person.Release();
    EXPECT_EQ(Choice(), "gift7 选择对象 1个 off");
}

TEST_F(GiftPanelTest, ShowsAPictureWhenItArrivesAndFetchesEachAddressOnce)
{
    constexpr uint32_t green = 0xFF00FF00;
    HttpReceiver web;
    web.Answer("/gift", {.body = PlainPicture(green, 60)});
    web.Hold(true);
    GetGiftListRsp list;
    Add(list, 50, web.Url("/gift")).set_preview_pic(Utf8FromWS(web.Url("/dead")));
    for (uint32_t id = 51; id <= 100; ++id)
        Add(list, id, web.Url("/gift"));
    list.set_default_gift_id(50);
    server.Hold(Command::GetGiftList);
    Enter();
    strip.Push(u"Gift");
    Answer(list);
    const auto colours = [&]
    {
        return std::vector{PixelOf(strip.Selector(u"Gift"), 20),
                           PixelOf(strip.Item(u"51")->FindByName(u"GiftPic"))};
    };
    EXPECT_THAT(colours(), testing::Each(testing::Ne(green)));
    web.Hold(false);
    AwaitPictures();
    EXPECT_THAT(colours(), testing::Each(green));
    person.Wheel(strip.Item(u"51"), -20);
    AwaitPictures();
    EXPECT_EQ(PixelOf(strip.Item(u"100")->FindByName(u"GiftPic")), green);

    strip.Push(u"Gift");
    strip.Push(u"Gift");
    EXPECT_THAT(colours(), testing::Each(green)) << "what has been read is there at once";
    Answer(list);
    AwaitDownloads();
    EXPECT_EQ(web.Requests().size(), 2u);
}

TEST_F(GiftPanelTest, ScrollsThroughAThousandHostileGifts)
{
    HttpReceiver web;
    web.Answer("/1", {.body = "no picture"});
    GetGiftListRsp list;
    for (uint32_t i = 0; i < 1000; ++i)
    {
        Gift& gift = Add(list, 100 + i % 900, i % 3 ? web.Url("/" + std::to_string(i % 40)) : u"file:///:");
        gift.set_name(std::string(i % 100 ? 300 : 100'000, 'W'));
        gift.set_price(INT32_MIN + int32_t(i));
        gift.set_stock(UINT32_MAX);
    }
    Gift& flower = Add(list, Shop::flower);
    flower.set_stock(UINT32_MAX);
    flower.set_online_time(UINT32_MAX);
    Seat(hostUid, "Host", 0);
    server.Hold(Command::GetGiftList);
    Enter();
    strip.Choose(u"SendTo", u"主持人");
    strip.Push(u"Gift");
    Answer(list);
    EXPECT_EQ(Label(u"StockFrame", u"desc"), "我的礼物（2147483647）");
    person.Move(strip.Item(u"100"));
    Turn(1000);
    LeavePicture("Gift-hostile");
    EXPECT_GT(Find(u"GiftListContainer")->GetRectInWindow().top, 0);
    person.Wheel(strip.Item(u"100"), -1000);
    person.Click(strip.Item(u"9999"));
    EXPECT_EQ(Choice(), "gift9999 主持人 2147483647个 on");
    Send();
    EXPECT_THAT(TakeBoxes(), ElementsAre("抱歉，您的库存不足"));
    EXPECT_EQ(web.Requests().size(), 40u);
}

TEST_F(GiftPanelTest, LeavesNothingBehindAndWorksInTheNextRoom)
{
    Seat(hostUid, "Host", 0);
    for (const auto selector : {u"Gift", u"SendTo", u"Count"})
    {
        server.Hold(Command::SendGift);
        Enter();
        strip.Choose(u"SendTo", u"主持人");
        strip.Push(selector);
        Send();
        Send();
        // The first refusal waits for its message box when the session stops; the second comes too late.
        server.Reply(Command::SendGift, "", ErrorCode::StockTooLow);
        loop.PostTask([&] { session->Stop(); });
        Turn();
        server.LetGo(Command::SendGift);
        Turn(5000);
        EXPECT_FALSE(Find(u"SelectPanel") || Find(u"GiftCtrl"));
        EXPECT_THAT(TakeBoxes(), IsEmpty());
    }

    for (const uint32_t command : {Command::GetGiftList.number, Command::GetGiftConfig.number})
    {
        server.Hold(command);
        Enter();
        strip.Push(u"Gift");
        strip.Push(u"Count");
        Leave();
        server.LetGo(command);
        Turn();
    }

    Enter();
    strip.Choose(u"SendTo", u"主持人");
    size_t requests = 0;
    host.messageBoxes->answer = [&](IQVStandardWin&)
    {
        session->Stop();
        requests = server.Count(Command::GetUinSkey) + server.Count(Command::GetBalance);
        return HostMessageBoxes::Answer{MessageBoxResult::CloseButton};
    };
    Send();
    EXPECT_FALSE(Find(u"GiftCtrl")) << "the room was left under the box";
    EXPECT_EQ(server.Count(Command::GetUinSkey) + server.Count(Command::GetBalance), requests);
}

TEST_F(GiftPanelTest, GathersTheClicksOfACombo)
{
    Seat(hostUid, "Host", 0);
    wallet.balance = 1000;
    Enter();
    const auto logic = Query<ZRGiftCtrlLogic>(Find<IZRBaseCtrl>(u"GiftCtrl")->GetLogic());
    const auto last = [&]
    {
        const auto asked = server.Asked<SendGiftReq>(Command::SendGift);
        const ComboReq& step = asked.combo_req();
        return Utf8FromWS(Format(u"%u: %u×%u, %u of %u%s", server.Count(Command::SendGift), asked.gift_id(),
                                 asked.number(), step.combo_times(), step.combo_total_count(),
                                 step.combo_over() ? u", over" : u""));
    };
    ZRGiftOrder click{room->GetId(), hostUid, Shop::candy, 10, u"Self", u"Host"};
    const uint32_t start = Clock::GetTickCount();
    for (int i = 0; i < 5; ++i)
        logic->AddComboClick(click);
    Turn(900);
    EXPECT_EQ(last(), "1: 1×10, 1 of 1");
    Turn(5000);
    EXPECT_EQ(last(), "2: 1×40, 4 of 5");
    EXPECT_EQ(server.Asked<SendGiftReq>(Command::SendGift).combo_req().combo_seq(), start);

    logic->AddComboClick(click);
    click.receiver = u"主持人";
    logic->AddComboClick(click);
    Turn();
    EXPECT_EQ(last(), "4: 1×10, 1 of 1");
    EXPECT_TRUE(logic->EndCombo());
    EXPECT_FALSE(logic->EndCombo());
    Turn(5000);
    EXPECT_EQ(last(), "5: 1×0, 0 of 1, over");
    EXPECT_EQ(wallet.balance, 1000u - 70 * 2);
    EXPECT_THAT(TakeBoxes(), IsEmpty());
}
