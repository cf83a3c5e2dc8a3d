/*
 * Drives the gift service through its public interface against a scripted server, and checks what
 * it sends, which events it raises and what it remembers. The fixture turns service events into
 * lines of text, so a test can compare their values and their order in one go. A test calls the
 * service, answers the outstanding command, lets the clock turn and then compares the lines.
 * Movies asked of the window are collected apart from those lines. The later tests cover the
 * pictures of gifts, from the cache, from the built-in set and by download.
 */
#include "Platform/Core/EventSource.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/StringTable.h"
#include "Tests/Fixtures/HostTest.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "ZRMain_old/App/Include/IFullScreenAnimation.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Include/ZRPayment.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftIcons.h"
#include "ZRMain_old/Module.h"

#include <gmock/gmock.h>

using namespace mavu::love;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Util::Convert::Utf8FromWS;

namespace
{
// In protobuf's varint coding a set top bit means that more bytes follow, so this tag never ends.
// Parsing fails on these bytes alone, and also when they follow a valid message.
constexpr std::string_view rubbish = "\xFF\xFF\xFF";

class GiftServiceTest : public HostTest
{
protected:
    GiftServiceTest() : HostTest(DllGetClassObject)
    {
        // The movie test depends on this host: a cached movie whose address lies on another host
        // is not shown there.
        KZSetString(u"URL_Movies", u"platform", u"http://movies.test");
        events->OnFinanceChange = [this](uint32_t balance) { Note(u"balance %u", balance); };
        events->OnGetGiftList = [this](const std::vector<ZRGiftInfo>& gifts, uint32_t chosen)
        {
            list = gifts;
            Note(u"list %u, %u", gifts.size(), chosen);
        };
        events->OnSendGift = [this](uint32_t gift, uint32_t code, std::u16string_view text)
        { Note(u"sent %u: %u%s", gift, code, text); };
        events->OnGiftChange = [this](uint32_t gift, uint32_t stock, uint32_t time)
        { Note(u"left %u: %u, %u", gift, stock, time); };
        events->OnPushGift = [this](const ZRPushedGift& gift)
        { Note(u"%s>%s %u×%u %s", gift.sender, gift.receiver, gift.giftId, gift.num, gift.picUrl); };
        events.SetEvtSrc(gifts);
        window->OnShowAnimation = [this](const ZRFullScreenAnimationInfo& info) { movies.push_back(info); };
    }
    // The switch is set through a static call and not through an object of the fixture, so a test
    // that turns it on could leave it on for the next.
    ~GiftServiceTest() override { ZRPaySwitch::SetGiftSwitch(false); }

    void Note(std::u16string_view format, const auto&... values)
    {
        m_heard.push_back(Utf8FromWS(Format(format, values...)));
    }
    // Lets what is already due be delivered before it reads, without moving the time. The record
    // is emptied as it is handed over, so a call gives the lines since the last one.
    std::vector<std::string> Heard()
    {
        Clock::Advance(0);
        return std::exchange(m_heard, {});
    }

    // Each by its id and price.
    void Offer(std::initializer_list<std::pair<uint32_t, int32_t>> articles)
    {
        GetGiftListRsp reply;
        for (const auto& [id, price] : articles)
        {
            Gift& gift = *reply.add_gifts();
            gift.set_gift_id(id);
            gift.set_name("gift");
            gift.set_pic("pic" + std::to_string(id));
            gift.set_price(price);
            // The largest value of the field. A test expects it in the list multiplied by 1000,
            // which needs 64 bits.
            gift.set_online_time(UINT32_MAX);
        }
        // Sent even when gift 1 is not offered: an empty list is still heard as "list 0, 1".
        reply.set_default_gift_id(1);
        gifts->RequestGiftList();
        server.Reply(Command::GetGiftList, reply);
        Clock::Advance(0);
    }
    void Configure(const GetGiftConfigRsp& reply)
    {
        // The request has to go out first, so that the reply has something to answer.
        gifts->RequestGiftConfig();
        server.Reply(Command::GetGiftConfig, reply);
        Clock::Advance(0);
    }
    // An answer about gift 5, the one in the order below. Its time reaches the event as it is,
    // 1500, while the times of the list are multiplied by 1000.
    static SendGiftRsp Left(uint32_t balance, uint32_t stock)
    {
        SendGiftRsp left;
        left.set_balance(balance);
        left.mutable_gift_store()->set_gift_id(5);
        left.mutable_gift_store()->set_store(stock);
        left.mutable_gift_store()->set_online_time(1500);
        return left;
    }
    // Pushes a gift. Gives the counts of the movies that are shown for it.
    std::vector<std::string> PushGift(uint32_t giftId, uint32_t count)
    {
        SendGiftPush push;
        SendGiftReq& record = *push.mutable_send_gift_req();
        record.set_room_id(1);
        record.set_uid(2);
        record.set_to_uid(3);
        // Both names need escaping in the address of a movie: "a&b" becomes a%26b, and the other
        // becomes its three UTF-8 bytes, %E7%BE%8E.
        record.set_sender("a&b");
        record.set_receiver("美");
        record.set_gift_id(giftId);
        record.set_number(count);
        ZRGift::FillPayAccount(record);
        // Cleared before the push and not after it, so that a test can still look at the movies of
        // its last push.
        movies.clear();
        server.Push(Push::SendGift, push);
        Clock::Advance(0);
        std::vector<std::string> counts;
        // The count is the last parameter of the address, so it is what follows the last equals
        // sign: "...&count=10" gives "10".
        for (const auto& movie : movies)
            counts.push_back(Utf8FromWS(movie.url.substr(movie.url.rfind(u'=') + 1)));
        return counts;
    }

    const ComPtr<IZRGift> gifts = Util::Core::GetService<IZRGift>();
    // The room number is 4294967305, which is 2^32 + 9. The request carries the lower 32 bits, 9,
    // while the log has to show the whole number.
    const ZRGiftOrder order{0x1'0000'0009, 77, 5, 10, u"我", u"1号"};
    EventSink<IZRGiftEvt> events;
    ExtensionPtr<IFullScreenAnimationEventExt> window;
    std::vector<ZRGiftInfo> list;
    std::vector<ZRFullScreenAnimationInfo> movies;

private:
    std::vector<std::string> m_heard;
};
} // namespace

TEST_F(GiftServiceTest, SignsAGiftAndTellsWhatIsLeft)
{
    ASSERT_TRUE(gifts->SendGift(order));
    auto asked = server.Asked<SendGiftReq>(Command::SendGift);
    EXPECT_EQ(Format(u"%u %u>%u %s>%s %u×%u", asked.room_id(), asked.uid(), asked.to_uid(), asked.sender(),
                     asked.receiver(), asked.gift_id(), asked.number()),
              u"9 1001>77 我>1号 5×10");
    EXPECT_EQ(std::tuple(asked.appid(), asked.openid(), asked.openkey()), std::tuple(1u, "test", "test"));
    EXPECT_FALSE(asked.has_pay_flag() || asked.has_combo_req());
    server.Reply(Command::SendGift, Left(40, 2));
    EXPECT_THAT(Heard(), ElementsAre("balance 40", "left 5: 2, 1500", "sent 5: 0"));

    ZRPaySwitch::SetGiftSwitch(true);
    gifts->ComboSendGift({.seq = 123, .times = 2, .totalCount = 3, .isOver = true}, order);
    asked = server.Asked<SendGiftReq>(Command::SendGift);
    const ComboReq& combo = asked.combo_req();
    EXPECT_EQ(Format(u"%u %u %u %u %u %u %u", asked.pay_flag(), combo.combo_seq(), combo.combo_gift_id(),
                     combo.combo_gift_number(), combo.combo_times(), combo.combo_total_count(),
                     combo.combo_over()),
              u"1 123 5 10 2 3 1");
    // A refusal has neither balance nor stock, so one event comes, with the code and the server's
    // text joined: "33109少". The balance stays at the 40 of the first answer.
    server.Reply(Command::SendGift, "", ErrorCode::BalanceTooLow, u"少");
    EXPECT_THAT(Heard(), ElementsAre("sent 5: 33109少"));
    EXPECT_EQ(gifts->GetBalance(), 40u);

    // A request that cannot leave is told by the return value and the log. An event as well would
    // report the same failure twice.
    server.Refuse();
    EXPECT_FALSE(gifts->SendGift(order));
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_THAT(log.Take("ZRGift"), Contains("ZRGift::SendGift fail,roomid[4294967305],toUserId[77]"));
}

TEST_F(GiftServiceTest, AsksWhatIsLeftWhenAnAnswerIsMissingOrUnreadableAndNeverSendsAgain)
{
    gifts->SendGift(order);
    // The code says that the gift was accepted, although the body cannot be read. So the gift
    // counts as sent, and the unknown balance is asked for.
    server.Reply(Command::SendGift, rubbish);
    EXPECT_THAT(Heard(), ElementsAre("sent 5: 0"));
    EXPECT_EQ(server.Count(Command::GetBalance), 1u);

    gifts->SendGift(order);
    // Nobody answers for a minute. The count of two, one for each call, shows that the gift is not
    // repeated; a repeat could pay twice if just the answer was lost.
    Clock::Advance(60'000);
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_EQ(server.Count(Command::SendGift), 2u);
    // Questions may be repeated, since they pay nothing. More than two shows that they are, and at
    // most seven that they stop.
    for (const auto command : {Command::GetBalance.number, Command::GetGiftList.number})
    {
        EXPECT_GT(server.Count(command), 2u) << "its answer was lost, too";
        EXPECT_LE(server.Count(command), 7u) << "it is not asked for ever";
    }
    EXPECT_THAT(log.Take("HostReports"), Contains(testing::AllOf(HasSubstr("70002"), HasSubstr("fail"))));
}

TEST_F(GiftServiceTest, LetsNoOlderAnswerReplaceANewerOne)
{
    // Both questions leave before the gift and are answered after it, so the 700 beans and the
    // empty list describe the time before the payment. Neither may be heard.
    gifts->RequestBalance();
    gifts->RequestGiftList();
    gifts->SendGift(order);
    server.Reply(Command::SendGift, Left(40, 2));
    GetBalanceRsp before;
    before.set_balance(700);
    server.Reply(Command::GetBalance, before);
    server.Reply(Command::GetGiftList, GetGiftListRsp());
    EXPECT_THAT(Heard(), ElementsAre("balance 40", "left 5: 2, 1500", "sent 5: 0"));
    EXPECT_EQ(gifts->GetBalance(), 40u);
    Clock::Advance(1000);
    EXPECT_TRUE(server.IsAsked(Command::GetGiftList)) << "for what else the list had to say";
}

TEST_F(GiftServiceTest, AsksForTheStockWhenTwoGiftsFollowEachOther)
{
    Offer({{5, 10}, {6, 10}});
    ZRGiftOrder next = order;
    next.giftId = 6;
    gifts->SendGift(order);
    gifts->SendGift(next);
    server.Reply(Command::SendGift, Left(40, 2));
    // This answer brings no stock, and the first one came while the second gift was already on its
    // way. Offer has had its list answered, so the list asked for below is a new request.
    server.Reply(Command::SendGift, SendGiftRsp());
    Clock::Advance(1000);
    EXPECT_TRUE(server.IsAsked(Command::GetGiftList)) << "the first answer is older than the second gift";
}

TEST_F(GiftServiceTest, KeepsWhatItKnowsOverRefusalsAndRubbish)
{
    // Id 1 comes twice and both entries stay, which makes three.
    Offer({{1, 10}, {2, 5}, {1, 20}});
    EXPECT_THAT(Heard(), ElementsAre("list 3, 1"));
    EXPECT_EQ(list[0].onlineTime, UINT32_MAX * 1000ull);
    for (const uint32_t code : {0u, 5u})
    {
        gifts->RequestBalance();
        gifts->RequestGiftList();
        // Code 0 comes with an unreadable body and code 5 with an empty one, so each failure is
        // tried on its own.
        for (const uint32_t command : {Command::GetBalance.number, Command::GetGiftList.number})
            server.Reply(command, code ? "" : rubbish, code);
        EXPECT_THAT(Heard(), IsEmpty());
    }
    EXPECT_EQ(gifts->GetGiftPicUrl(2), u"pic2");
    // A readable empty list does replace the old one, and the picture of gift 2 goes with it.
    Offer({});
    EXPECT_THAT(Heard(), ElementsAre("list 0, 1"));
    EXPECT_EQ(gifts->GetGiftPicUrl(2), u"");

    GetGiftConfigRsp config;
    config.mutable_config()->add_word_config()->set_gift_num(10);
    Configure(config);
    config.mutable_config()->mutable_word_config(0)->set_gift_num(66);
    const std::string other = config.SerializeAsString();
    // First a readable body with an error code, then code 0 with rubbish at the end. In the second
    // case the parser has already read the 66 when it fails, so a half-read message must not be
    // kept.
    for (const auto& [bytes, code] : {std::pair(other, 5u), {other + std::string(rubbish), 0u}})
    {
        gifts->RequestGiftConfig();
        server.Reply(Command::GetGiftConfig, bytes, code);
        Clock::Advance(0);
        EXPECT_THAT(gifts->GetGiftWordConfig(), ElementsAre(testing::Field(&ZRGiftWord::count, 10)));
    }
}

TEST_F(GiftServiceTest, FindsTheEffectLevelByTheWorthAndKeepsListsThatComeEmpty)
{
    Offer({{1, 1}, {2, 0}, {3, -4}, {4, 65536}});
    EXPECT_EQ(gifts->GetGiftEffectLevel(1, 1), std::nullopt);
    GetGiftConfigRsp reply;
    // Out of order on purpose of the check: the level has to be found by amount, not by position.
    // The levels are 10, 100 and 1.
    for (const uint32_t amount : {1000, 10'000, 100})
    {
        GiftEffectConfig& effect = *reply.mutable_config()->add_effect_config();
        effect.set_gift_max_account(amount);
        effect.set_effect_lvl(amount / 100);
    }
    // The count of 0 is dropped, and the others keep their order.
    for (const uint32_t count : {10, 0, 1})
        reply.mutable_config()->add_word_config()->set_gift_num(count);
    Configure(reply);
    Configure({});

    // The worth is price times count, and the smallest amount above it gives the level: 99 lies
    // below 100 and gives 1, while 100 is no longer below it and gives 10. From 10,000 on the
    // highest level stays. 65536 × 65536 is 2^32, which would be 0 in 32 bits. No count, no
    // positive price or an unknown gift gives no level.
    const std::tuple<uint32_t, uint32_t, std::optional<uint32_t>> cases[] = {
        {1, 99, 1}, {1, 100, 10}, {1, 1000, 100}, {1, 10'000, 100}, {4, 65536, 100},
        {1, 0, {}}, {2, 5, {}},   {3, 5, {}},     {9, 5, {}}};
    for (const auto& [gift, count, level] : cases)
        EXPECT_EQ(gifts->GetGiftEffectLevel(gift, count), level) << gift << "×" << count;
    EXPECT_THAT(gifts->GetGiftWordConfig(),
                ElementsAre(testing::Field(&ZRGiftWord::count, 10), testing::Field(&ZRGiftWord::count, 1)));
}

TEST_F(GiftServiceTest, TellsOfAPushedGiftAndAsksForItsMovies)
{
    GetGiftConfigRsp reply;
    const auto add = [&](uint32_t gift, uint32_t least, uint32_t most, std::u16string_view url, bool isThere)
    {
        GiftFlashConfig& entry = *reply.mutable_config()->add_flash_config();
        entry.set_gift_id(gift);
        entry.set_min_num(least);
        entry.set_max_num(most);
        entry.set_gift_flash_effect(Utf8FromWS(url));
        entry.set_gift_flash_desc(
            R"({"layoutType":"absolute","width":30,"height":20,"offsetx":0,"offsety":0})");
        // With the file in the cache the movie can be shown without a download.
        if (isThere)
            FS::WriteFile(CachedHttpDownload::GetCachePath(url), "movie");
    };
    add(1, 1, 9, u"http://movies.test/few", true);
    add(1, 10, 99, u"http://movies.test/many", true);
    // The first entry that fits decides. One piece of gift 2 fits this entry without an address,
    // so the next one, which has a movie, is not tried.
    add(2, 1, 9, u"", false);
    add(2, 1, 99, u"http://movies.test/few", true);
    add(3, 1, 9, u"http://elsewhere.test/few", true);
    add(4, 1, 9999, u"http://movies.test/few", true);
    add(FreeFlowerGiftId, 1, 9, u"http://movies.test/few", true);
    Configure(reply);
    Offer({{1, 10}});
    // Drops the line about the list, so that the push is heard alone.
    Heard();

    PushGift(1, 10);
    EXPECT_THAT(Heard(), ElementsAre("a&b>美 1×10 pic1"));
    ASSERT_EQ(movies.size(), 1u);
    EXPECT_EQ(movies[0].url,
              FS::ConvertToPureFile(CachedHttpDownload::GetCachePath(u"http://movies.test/many")) +
                  u"?sName=a%26b&rName=%E7%BE%8E&count=10");
    EXPECT_EQ(movies[0].layout.width, 30);

    // Large numbers are split into movies of at most 9999: 9999 + 9999 + 5002 = 25,000. The third
    // push below would need over 400,000 of them and is cut off at ten.
    EXPECT_THAT(PushGift(4, 25'000), ElementsAre("9999", "9999", "5002"));
    EXPECT_THAT(PushGift(4, 9999), ElementsAre("9999"));
    EXPECT_EQ(PushGift(4, UINT32_MAX).size(), 10u);
    // 100 lies above both ranges of gift 1 and is not reduced to fit, and 0 lies below them. The
    // rest fail by their entry: no address, another host, and the free flower.
    for (const auto& [gift, count] : {std::pair(1u, 100u), {1, 0}, {2, 1}, {3, 1}, {FreeFlowerGiftId, 1}})
        EXPECT_THAT(PushGift(gift, count), IsEmpty()) << gift << "×" << count;
}

TEST_F(GiftServiceTest, PrefersASmallIconToADownloadAndThatToTheBuiltInPicture)
{
    Offer({{1, 1}, {2, 1}, {15, 1}, {FreeFlowerGiftId, 0}});
    // The flower gets a download too, so its small icon has to win against it. Gift 2 has just the
    // built-in picture, and gift 15 has none, which gives an empty path.
    for (const auto url : {u"pic1", u"pic9999"})
        FS::WriteFile(CachedHttpDownload::GetCachePath(url), "picture");
    EXPECT_EQ(ZRGift::GetGiftSmallIconPath(FreeFlowerGiftId), u"platformres:\\Gift\\34x41\\9999.PNG");
    EXPECT_EQ(ZRGift::GetGiftSmallIconPath(1), CachedHttpDownload::GetCachePath(u"pic1"));
    EXPECT_EQ(ZRGift::GetGiftSmallIconPath(2), u"platformres:\\Gift\\feiwen.png");
    EXPECT_EQ(ZRGift::GetGiftSmallIconPath(15), u"");

    int32_t builtIn = 0;
    for (uint32_t id = 0; id <= 1000; ++id)
        builtIn += !ZRGift::GetGiftPicPath(id).empty();
    EXPECT_EQ(builtIn, 26) << "a picture of the table is missing";
}

TEST_F(GiftServiceTest, APictureThatHasFailedOnceComesLater)
{
    HttpReceiver web;
    int arrivals = 0;
    ZRGiftIcons icons([&] { ++arrivals; });
    const ZRGiftInfo gift{.giftId = 77, .picUrl = web.Url("/77")};
    icons.Fetch({gift});
    icons.Get(gift);
    // No answer is set for the address yet. Once the request has arrived and no download runs, the
    // first try has failed. The single request also shows that Fetch and Get did not each start
    // one.
    ASSERT_TRUE(
        TurnUntil(loop, [&] { return web.Requests().size() == 1 && !CKZHttpDownload::IsAnyRunning(); }));
    web.Answer("/77", {.body = "picture"});
    // Moves the clock to where the next try is due, now that the picture can be had.
    Clock::Advance(1000);
    EXPECT_TRUE(TurnUntil(loop, [&] { return arrivals == 1; }));
}
