/*
 * Sends gifts through a client's commands and compares the reply, the wallet, the seat and the
 * pushes to the room. Order builds a request that the server accepts if the wallet covers it, and
 * the tests vary its gift, its count or a single field. The wallet is held by reference, so a test
 * sets beans and stock directly and reads back what a command took. The last two tests let a
 * simulated crowd give the gifts and check the pushes that the client collects meanwhile.
 */
#include "Platform/Core/Clock.h"
#include "Platform/Core/MessageLoop.h"
#include "Server/Features/Gift/GiftFeature.h"
#include "Server/Features/Gift/Shop.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Server/TestClient.h"
#include "VUdod_old/Protocol/zrpush.pb.h"

#include <gmock/gmock.h>

using namespace mavu::love;
using namespace Server;

namespace
{
class ServerGiftTest : public testing::Test
{
protected:
    ServerGiftTest()
    {
        Clock::DriveByHand();
        // The pay account that Order repeats. A request with another id, key or app is refused as
        // an expired sign-in.
        server.Register(1001, {.payAppId = "7", .payOpenId = "id", .payOpenKey = "secret"});
        server.Enter(guest, room);
        // In the room but on no seat, for the case of a gift to somebody who cannot be given one.
        server.Enter(server.AddUser(51, "Visitor", GENDER_MALE), room);
        room.Sit(50, 1);
        // The server brings the user in. After a client's own entry, these tests would have to send its
        // heartbeats.
        server.Enter(me, room);
    }

    // The sender and receiver names are wrong on purpose: the push must carry "Self" and "Guest",
    // which the server knows itself.
    SendGiftReq Order(uint32_t giftId, uint32_t count) const
    {
        SendGiftReq request;
        request.set_room_id(room.Id());
        request.set_uid(1001);
        request.set_to_uid(50);
        request.set_sender("an impostor");
        request.set_receiver("1号");
        request.set_gift_id(giftId);
        request.set_number(count);
        request.set_appid(7);
        request.set_openid("id");
        request.set_openkey("secret");
        return request;
    }

    AsyncTask::MessageLoop loop;
    RoomServer server;
    // The members from here on build on each other in this order: the wallet needs the user, and
    // the user needs the server.
    Room& room = server.AddRoom({.id = 10001, .showNo = 1, .name = "Room", .womenFirst = true});
    User& guest = server.AddUser(50, "Guest", GENDER_FEMALE);
    User& me = server.AddUser(1001, "Self", GENDER_MALE);
    Wallet& wallet = server.Get<WalletFeature>().Of(me);
    TestClient client{server, 1001};
};
} // namespace

TEST_F(ServerGiftTest, TakesFromTheStockThenBuysAndTellsTheRoomWithoutThePayAccount)
{
    wallet.balance = 100;
    wallet.stock[Shop::kiss] = 3;
    SendGiftRsp left;
    // Three kisses come from the stock and the other 20 cost the 100 beans, 5 each. Popularity
    // counts all 23, the stocked ones too: 23 * 5 = 115.
    ASSERT_EQ(client.Ask(Command::SendGift, Order(Shop::kiss, 23), &left), 0u);
    EXPECT_EQ(left.balance(), 0u);
    EXPECT_EQ(left.gift_store().store(), 0u);
    EXPECT_EQ(wallet.spent, 100u);
    EXPECT_EQ(room.SeatOf(50)->dating_level_new(), 102u);

    const auto pushes = client.Take<SendGiftPush>(Push::SendGift);
    ASSERT_EQ(pushes.size(), 1u);
    const SendGiftReq& record = pushes[0].send_gift_req();
    EXPECT_EQ(record.sender() + ">" + record.receiver(), "Self>Guest");
    EXPECT_EQ(record.number(), 23u);
    // Empty id, empty key and app 0 join to "0", so one comparison covers the whole pay account.
    EXPECT_EQ(record.openid() + record.openkey() + std::to_string(record.appid()), "0");
    EXPECT_EQ(pushes[0].to_user_info().gift_amount(), 23u);
    EXPECT_EQ(pushes[0].to_user_info().popularity(), 115u);

    // A count of 0 is accepted here because the request ends a combo, and the room hears nothing
    // of it. Without the combo part, 0 is a bad request, as the next test shows.
    SendGiftReq end = Order(Shop::kiss, 0);
    end.mutable_combo_req()->set_combo_over(1);
    EXPECT_EQ(client.Ask(Command::SendGift, end), 0u);
    EXPECT_THAT(client.TakeRaw(Push::SendGift), testing::IsEmpty());
}

TEST_F(ServerGiftTest, MovesNoBeanForWhatItRefuses)
{
    // Each case spoils one field of a valid order for 5 candies, so the code can come from that
    // field alone. With 3 candies in stock and 100 beans at 2 each, 53 would just be payable. 54
    // needs 51 * 2 = 102 beans. 0x80000004 less the stock is 0x80000001, whose price is 2 if cut
    // to 32 bits, so the sum has to be made in a wider type.
    const struct
    {
        const char* what;
        void (*spoil)(SendGiftReq&);
        uint32_t code;
    } cases[] = {
        {"key", [](SendGiftReq& r) { r.set_openkey("guess"); }, ErrorCode::SignInExpired},
        {"id", [](SendGiftReq& r) { r.set_openid("other"); }, ErrorCode::SignInExpired},
        {"app", [](SendGiftReq& r) { r.set_appid(8); }, ErrorCode::SignInExpired},
        {"another's uid", [](SendGiftReq& r) { r.set_uid(51); }, Refusal::BadRequest},
        {"another room", [](SendGiftReq& r) { r.set_room_id(5); }, Refusal::NotInRoom},
        {"oneself", [](SendGiftReq& r) { r.set_to_uid(1001); }, Refusal::BadRequest},
        {"no seat", [](SendGiftReq& r) { r.set_to_uid(51); }, Refusal::NotNow},
        {"nobody", [](SendGiftReq& r) { r.set_to_uid(0); }, Refusal::NoSuchUser},
        {"no such gift", [](SendGiftReq& r) { r.set_gift_id(777); }, Refusal::BadRequest},
        {"none", [](SendGiftReq& r) { r.set_number(0); }, Refusal::BadRequest},
        {"one too many", [](SendGiftReq& r) { r.set_number(54); }, ErrorCode::BalanceTooLow},
        {"2 beans in 32 bits", [](SendGiftReq& r) { r.set_number(0x80000004); }, ErrorCode::BalanceTooLow},
        {"no flower yet", [](SendGiftReq& r) { r.set_gift_id(Shop::flower); }, ErrorCode::StockTooLow},
    };
    wallet.balance = 100;
    wallet.stock[Shop::candy] = 3;
    for (const auto& [what, spoil, code] : cases)
    {
        SendGiftReq request = Order(Shop::candy, 5);
        spoil(request);
        EXPECT_EQ(client.Ask(Command::SendGift, request), code) << what;
    }
    EXPECT_EQ(wallet.balance, 100u);
    EXPECT_EQ(wallet.stock[Shop::candy], 3u);
    EXPECT_EQ(guest.profile.gift_amount(), 0u);
    EXPECT_THAT(client.TakeRaw(Push::SendGift), testing::IsEmpty());
    // 100 beans and this credit make 2^32, one more than 32 bits hold. Credit refuses and leaves
    // the balance as it was.
    EXPECT_FALSE(server.Get<WalletFeature>().Credit(me, UINT32_MAX - 99));
    EXPECT_EQ(wallet.balance, 100u);
}

TEST_F(ServerGiftTest, GrowsNineFlowersAtMostAndOnlyInARoom)
{
    Clock::Advance(400'000);
    server.Leave(me);
    Clock::Advance(400'000);
    server.Enter(me, room);
    GetGiftListRsp list;
    client.Ask(Command::GetGiftList, GetGiftListReq(), &list);
    // Only the first 400 s count, as the user was away for the second 400 s.
    EXPECT_EQ(list.gifts(0).online_time(), 400u);

    wallet.stock[Shop::flower] = 1;
    SendGiftRsp left;
    // One flower in stock and two grown in 400 s make 3, so 4 are refused. An order for 2 takes
    // the stocked one and one grown, which uses 180 s and leaves 220'000 ms.
    EXPECT_EQ(client.Ask(Command::SendGift, Order(Shop::flower, 4)), ErrorCode::StockTooLow);
    EXPECT_EQ(client.Ask(Command::SendGift, Order(Shop::flower, 2), &left), 0u);
    EXPECT_EQ(left.gift_store().online_time(), 220'000u);
    // Time for twenty more, yet nine flowers use up everything, so the growth had stopped at nine.
    Clock::Advance(20 * FlowerBed::timeOfOne);
    EXPECT_EQ(client.Ask(Command::SendGift, Order(Shop::flower, 9), &left), 0u);
    EXPECT_EQ(left.gift_store().online_time(), 0u);
}

TEST_F(ServerGiftTest, LetsPeopleGiveGiftsFlowersAndCombosAndPayForThem)
{
    const Crowd crowd(server, room, {});
    for (int minute = 0; minute < 20; ++minute)
    {
        // Seated anew each minute, since only somebody on a seat can be given gifts, and forMe
        // must not stay 0.
        room.Sit(1001, 5);
        Clock::Advance(60'000);
    }

    // Beans that each giver must at least have spent, by uid. Saved-up balloons are left out, and
    // prizes won are taken off again.
    std::map<uint64_t, uint64_t> owed;
    size_t flowers = 0, comboSteps = 0, great = 0, forMe = 0;
    const auto pushes = client.Take<SendGiftPush>(Push::SendGift);
    for (const SendGiftPush& push : pushes)
    {
        const SendGiftReq& gift = push.send_gift_req();
        const uint32_t price = Shop::Find(gift.gift_id())->price;
        const bool isSavedUp = gift.gift_id() == Shop::balloon && gift.number() > 100; // from MovieFeature
        owed[gift.uid()] += isSavedUp ? 0 : price * gift.number();
        flowers += gift.gift_id() == Shop::flower;
        comboSteps += gift.has_combo_req();
        great += price >= 99;
        forMe += gift.to_uid() == 1001;
    }
    // The subtraction is limited to what is owed, because the unsigned sum would otherwise wrap to
    // a huge number.
    for (const RawMessagePush& push : client.Take<RawMessagePush>(Push::Lottery))
        if (BizDrawlotteryBody win; push.type() == 1 && win.ParseFromString(push.body()))
            owed[win.uid()] -=
                std::min<uint64_t>(owed[win.uid()], Shop::Find(win.gift_id())->price * win.gift_count());
    EXPECT_GT(pushes.size(), 200u);
    // Above zero only if there were flowers, combo steps and gifts for the user, all three.
    EXPECT_GT(flowers * comboSteps * forMe, 0u);
    // About one great gift a minute over the 20 minutes.
    EXPECT_NEAR(great, 20, 1);
    for (const auto& [uid, beans] : owed)
        EXPECT_GE(server.Get<WalletFeature>().Of(*server.FindUser(uid)).spent, beans);
}

TEST_F(ServerGiftTest, BringsNoMovieWhileTheCouplesAreNear)
{
    const Crowd crowd(server, room, {});
    std::map<DATING_STAGE, int> great;
    // Steps of one second, because a push does not tell its stage: it is read from the room after
    // each step, and a longer step could credit a gift to a later stage.
    for (int second = 0; second < 3600; ++second)
    {
        Clock::Advance(1000);
        for (const SendGiftPush& push : client.Take<SendGiftPush>(Push::SendGift))
            great[room.Stage()] += Shop::Find(push.send_gift_req().gift_id())->price >= 99;
    }
    EXPECT_GT(great[STAGE_INTRO], 50);
    EXPECT_EQ(great[STAGE_SELECT] + great[STAGE_RESULT], 0);
}
