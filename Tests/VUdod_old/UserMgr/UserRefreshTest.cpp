#include "Tests/VUdod_old/UserMgr/UserMgrTest.h"
#include "VUdod/Base/Util/Patience.h"
#include "VUdod/Base/Util/Question.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "VUdod_old/Protocol/ZrLoveUserInfo.pb.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "VUdod_old/Protocol/room.pb.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/wire_format_lite.h>

using namespace mavu::love;
using testing::ElementsAre;

namespace
{
// The numbers of the fields that a message has, in the order of the wire.
std::vector<int> Fields(const google::protobuf::MessageLite& message)
{
    using google::protobuf::internal::WireFormatLite;
    const std::string bytes = message.SerializePartialAsString();
    google::protobuf::io::CodedInputStream stream(reinterpret_cast<const uint8_t*>(bytes.data()),
                                                  int(bytes.size()));
    std::vector<int> fields;
    while (const uint32_t tag = stream.ReadTag())
    {
        fields.push_back(WireFormatLite::GetTagFieldNumber(tag));
        WireFormatLite::SkipField(&stream, tag);
    }
    return fields;
}

class UserRefreshTest : public UserMgrTest
{
protected:
    std::vector<uint64_t> AskedUids() const
    {
        const auto request = server.Asked<GetUserInfoReq>(Command::GetUserInfo);
        std::vector<uint64_t> uids;
        for (const auto& wanted : request.id_seq_list())
            uids.push_back(wanted.uid());
        return uids;
    }

    // Answers the waiting request with these records.
    void Answer(const std::vector<UserInfo>& records)
    {
        GetUserInfoRsp response;
        response.mutable_user_info_list()->Assign(records.begin(), records.end());
        EXPECT_TRUE(server.Reply(Command::GetUserInfo, response));
        Clock::Advance(0);
    }
};
} // namespace

TEST_F(UserRefreshTest, WhatIsReadTogetherMakesOneRequestForTheHighestLevel)
{
    user->GetNick();
    user->GetAddrCity();
    user->GetNick();
    Clock::Advance(10);
    EXPECT_EQ(server.Count(Command::GetUserInfo), 1u);
    EXPECT_THAT(AskedUids(), ElementsAre(bob));
    EXPECT_THAT(Fields(server.Asked<GetUserInfoReq>(Command::GetUserInfo).info()),
                ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 23, 24, 25,
                            26, 29, 31, 32, 33, 34, 36, 37, 500));

    // On its way, or just answered: nothing more is asked.
    user->GetNick();
    Clock::Advance(10);
    Answer({Record(bob)});
    user->GetAddrCity();
    Clock::Advance(600'000);
    EXPECT_EQ(server.Count(Command::GetUserInfo), 1u);

    Clock::Advance(1);
    user->GetNick();
    Clock::Advance(10);
    EXPECT_EQ(server.Count(Command::GetUserInfo), 2u);
    EXPECT_THAT(Fields(server.Asked<GetUserInfoReq>(Command::GetUserInfo).info()),
                ElementsAre(1, 2, 3, 4, 5, 6, 8, 11, 12, 16, 17, 18, 32, 33, 34, 36, 37, 500));
    EXPECT_EQ(server.Asked<GetUserInfoReq>(Command::GetUserInfo).id_seq_list(0).seq(), 1u);
}

TEST_F(UserRefreshTest, FetchesBriefProfilesByFiveAndFullOnesAlone)
{
    constexpr auto Brief = ZRUserLevel::Brief;
    constexpr auto Full = ZRUserLevel::Full;
    users->RequestUpdate(1, Brief);
    EXPECT_THAT(AskedUids(), ElementsAre(1));

    for (const uint64_t uid : {2, 3, 4, 5, 6, 7, 8, 2, 1})
        users->RequestUpdate(uid, Brief);
    for (const uint64_t uid : {3, 9, 1}) // 3 keeps its place, 1 is on its way with less
        users->RequestUpdate(uid, Full);
    users->RequestUpdate(9, Brief);

    const std::vector<std::vector<uint64_t>> batches = {{2, 4, 5, 6, 7}, {3}, {8}, {9}, {1}};
    for (const auto& batch : batches)
    {
        Answer({});
        EXPECT_EQ(AskedUids(), batch);
    }
    Answer({});
    EXPECT_FALSE(server.IsAsked(Command::GetUserInfo));
}

TEST_F(UserRefreshTest, WhoeverGotNoAnswerIsAskedForAgainLaterAndLater)
{
    ZRPatience patience;
    const std::pair<const char*, std::function<void()>> failures[] = {
        {"an error code", [&] { server.Reply(Command::GetUserInfo, "", 1); }},
        {"an answer that comes too late",
         [&]
         {
             Clock::Advance(host.settings.channelTimeOut);
             server.Reply(Command::GetUserInfo);
         }},
        {"an answer that cannot be read", [&] { server.Reply(Command::GetUserInfo, "\x0A\x7F"); }},
        {"an answer without the user", [&] { server.Reply(Command::GetUserInfo); }},
        {"a closed channel",
         [&]
         {
             server.Refuse();
             Clock::Advance(uint64_t(patience.Wait()));
             server.Refuse(false);
         }},
    };
    user->GetNick();
    user->GetAddrCity();
    Clock::Advance(10);
    for (const auto& [name, fail] : failures)
    {
        SCOPED_TRACE(name);
        ASSERT_TRUE(server.IsAsked(Command::GetUserInfo));
        fail();
        Clock::Advance(0);
        EXPECT_FALSE(server.IsAsked(Command::GetUserInfo));
        EXPECT_EQ(TakeChanges(), 0);
        user->GetNick();
        Clock::Advance(10);
        EXPECT_FALSE(server.IsAsked(Command::GetUserInfo)) << "readers wait, too";
        Clock::Advance(uint64_t(patience.Wait()));
    }
    Answer({Record(bob)});
    EXPECT_EQ(TakeChanges(), 1);
}

TEST_F(UserRefreshTest, AsksAServerThatRefusesForAnHourAFewTimes)
{
    for (int second = 0; second < 3600; ++second, Clock::Advance(1000))
    {
        user->GetNick();
        server.Reply(Command::GetUserInfo, "", 5);
    }
    EXPECT_EQ(server.Count(Command::GetUserInfo), 7u);
    user->ForceUpdate(ZRUserLevel::Full);
    Clock::Advance(10);
    EXPECT_EQ(server.Count(Command::GetUserInfo), 8u) << "somebody wants to know it now";
}

TEST_F(UserRefreshTest, AnUnchangedVersionBringsOnlyTheNumbers)
{
    UserInfo record = Record(bob, 5);
    record.set_name("Bob");
    record.set_gift_amount(1);
    record.add_photos("p1");
    users->RequestUpdate(bob, ZRUserLevel::Full);
    Answer({record});
    EXPECT_EQ(user->GetNick(), u"Bob");
    EXPECT_EQ(user->GetPhotoList(), std::vector<std::u16string>{u"p1"});

    record.set_name("Robert");
    record.set_gift_amount(2);
    record.set_popularity(3);
    record.set_short_id(77);
    users->RequestUpdate(bob, ZRUserLevel::Full);
    Answer({record});
    EXPECT_EQ(user->GetNick(), u"Bob");
    EXPECT_EQ(user->GetGiftAmount(), 2u);
    EXPECT_EQ(user->GetPopularity(), 3u);
    EXPECT_EQ(user->GetShortId(), 77u);

    record.set_seq(6);
    record.clear_photos();
    users->RequestUpdate(bob, ZRUserLevel::Full);
    Answer({record});
    EXPECT_EQ(user->GetNick(), u"Robert");
    EXPECT_TRUE(user->GetPhotoList().empty());
    EXPECT_EQ(TakeChanges(), 3);
}

TEST_F(UserRefreshTest, PushesChangeWhatTheyCarryOfUsersWhoAreKnown)
{
    LikePush like;
    *like.mutable_user_info() = Record(bob);
    like.mutable_user_info()->set_name("Bob");
    like.mutable_user_info()->add_photos("p1");
    server.Push(Push::Like, like);
    Clock::Advance(0);
    EXPECT_EQ(user->GetNick(), u"Bob");
    EXPECT_TRUE(user->GetPhotoList().empty()) << "the list came without its mark";

    *like.mutable_user_info() = Record(bob);
    like.mutable_user_info()->set_popularity(9);
    like.mutable_user_info()->add_photos("p2");
    like.mutable_user_info()->set_photo_mark(0);
    server.Push(Push::Like2, like);
    Clock::Advance(0);
    EXPECT_EQ(user->GetNick(), u"Bob");
    EXPECT_EQ(user->GetPopularity(), 9u);
    EXPECT_EQ(user->GetPhotoList(), std::vector<std::u16string>{u"p2"});
    EXPECT_EQ(TakeChanges(), 2);

    like.mutable_user_info()->set_uid(3003);
    server.Push(Push::Like, like);
    Clock::Advance(0);
    EXPECT_FALSE(users->GetUser(3003, false));
}

TEST_F(UserRefreshTest, NewsThatWasOvertakenChangesNothing)
{
    LikePush like;
    *like.mutable_user_info() = Record(bob);
    for (const auto& [seq, popularity] : {std::pair(100u, 9u), std::pair(99u, 8u)})
    {
        like.mutable_user_info()->set_seq(seq);
        like.mutable_user_info()->set_popularity(popularity);
        server.Push(Push::Like, like);
        Clock::Advance(0);
    }
    EXPECT_EQ(user->GetPopularity(), 9u);
}

TEST_F(UserRefreshTest, AnAnswerThatWasOvertakenFillsGapsAndIsAskedForAgain)
{
    user->GetNick();
    Clock::Advance(10);
    LikePush like;
    *like.mutable_user_info() = Record(bob, 6);
    like.mutable_user_info()->set_name("New");
    like.mutable_user_info()->set_popularity(9);
    server.Push(Push::Like, like);
    UserInfo old = Record(bob, 5);
    old.set_name("Old");
    old.set_popularity(8);
    old.set_avatar("head");
    Answer({old});
    EXPECT_EQ(TakeChanges(), 2);
    EXPECT_EQ(user->GetNick(), u"New");
    EXPECT_EQ(user->GetPopularity(), 9u);
    EXPECT_EQ(user->GetHeadUrl(), u"head");

    Clock::Advance(1000);
    EXPECT_EQ(server.Count(Command::GetUserInfo), 2u);
    Answer({old});
    EXPECT_EQ(TakeChanges(), 0) << "listeners would read, and so ask, for ever";
}

TEST_F(UserRefreshTest, ALikeCountsAlthoughSomebodyElsesOvertookIt)
{
    user->Like();
    LikePush other;
    *other.mutable_user_info() = Record(bob, 7);
    other.mutable_user_info()->set_popularity(2);
    server.Push(Push::Like, other);
    LikeRsp own;
    *own.mutable_user_info() = Record(bob, 6);
    own.mutable_user_info()->set_popularity(1);
    own.mutable_user_info()->set_is_liked(true);
    server.Reply(Command::Like, own);
    Clock::Advance(0);
    EXPECT_TRUE(user->IsLiked());
    EXPECT_EQ(user->GetPopularity(), 2u);
    EXPECT_EQ(TakeChanges(), 2);
}

TEST_F(UserRefreshTest, AGiftChangesWhoeverReceivedIt)
{
    SendGiftPush gift;
    SendGiftReq& request = *gift.mutable_send_gift_req();
    request.set_room_id(1);
    request.set_uid(3003);
    request.set_to_uid(bob);
    request.set_sender("");
    request.set_receiver("");
    request.set_gift_id(1);
    request.set_number(1);
    request.set_openid("");
    request.set_openkey("");
    request.set_appid(0);
    server.Push(Push::SendGift, gift);
    Clock::Advance(0);
    EXPECT_EQ(TakeChanges(), 0);

    *gift.mutable_to_user_info() = Record(0);
    gift.mutable_to_user_info()->set_gift_amount(9);
    server.Push(Push::SendGift, gift);
    Clock::Advance(0);
    EXPECT_EQ(user->GetGiftAmount(), 9u);
    EXPECT_EQ(TakeChanges(), 1);
}

TEST_F(UserRefreshTest, WhoIsKnownFromAnEarlierVisitIsAskedForAnewInTheNextRoom)
{
    user->GetNick();
    Clock::Advance(10);
    Answer({Record(bob)});
    Util::Core::FireExtensions(&IZRRoomEvt::OnEssentialInfo, 1u, EnterRoomRsp());
    user->GetNick();
    Clock::Advance(10);
    EXPECT_TRUE(server.IsAsked(Command::GetUserInfo));
}

TEST_F(UserRefreshTest, AGapInTheLineMakesOldOnlyWhatPushesBring)
{
    const auto missPushes = [] { Util::Core::FireExtensions(&IZRLineEvt::OnPushesMissed); };
    user->GetNick();
    Clock::Advance(10);
    Answer({Record(bob)});
    TakeChanges();
    missPushes();
    EXPECT_EQ(TakeChanges(), 0) << "nobody shows the numbers";
    user->GetNick();
    Clock::Advance(10);
    EXPECT_FALSE(server.IsAsked(Command::GetUserInfo));

    user->GetGiftAmount();
    Clock::Advance(10);
    Answer({Record(bob)});
    TakeChanges();
    missPushes();
    EXPECT_EQ(TakeChanges(), 1);
}

TEST_F(UserRefreshTest, LikesAUser)
{
    EXPECT_FALSE(users->GetUser(host.settings.uid, true)->Like());
    EXPECT_FALSE(user->IsLiked());

    EXPECT_TRUE(user->Like());
    server.Reply(Command::Like, "", 1);
    Clock::Advance(0);
    EXPECT_FALSE(user->IsLiked());

    EXPECT_TRUE(user->Like());
    EXPECT_EQ(server.Asked<LikeReq>(Command::Like).to_uid(), bob);
    server.Reply(Command::Like, "", ErrorCode::AlreadyLiked);
    Clock::Advance(0);
    EXPECT_TRUE(user->IsLiked());
    EXPECT_EQ(TakeChanges(), 1);
}

TEST_F(UserRefreshTest, CountsAgeInWholeYears)
{
    const uint64_t now = Clock::UnixMilliseconds() / 1000;
    const Clock::Date today = Clock::LocalDate(now);
    const Clock::Date tomorrow = Clock::LocalDate(now + 24 * 3600);
    const std::pair<Clock::Date, uint32_t> cases[] = {
        {{today.year - 20, today.month, today.day}, 20},
        {{tomorrow.year - 20, tomorrow.month, tomorrow.day}, 19},
        {{today.year + 5, 1, 1}, 0},
        {{0, 1, 1}, 0},
    };
    for (const auto& [birthday, age] : cases)
    {
        LikePush push;
        *push.mutable_user_info() = Record(bob);
        push.mutable_user_info()->set_birthday_year(uint32_t(birthday.year));
        push.mutable_user_info()->set_birthday_month(uint32_t(birthday.month));
        push.mutable_user_info()->set_birthday_day(uint32_t(birthday.day));
        server.Push(Push::Like, push);
        Clock::Advance(0);
        EXPECT_EQ(user->GetAge(), age) << birthday.year;
    }
}

TEST_F(UserRefreshTest, KeepsTheSignedInUserWhenAllOthersGo)
{
    const auto self = users->GetUser(host.settings.uid, true);
    users->ClearUsers();
    EXPECT_EQ(users->GetUser(host.settings.uid, false), self);
    EXPECT_FALSE(users->GetUser(bob, false));
    EXPECT_FALSE(users->GetUser(0, true));
}

TEST_F(UserRefreshTest, TellsWhoHasMovedToTheLiveStreamingApp)
{
    std::vector<uint64_t> told;
    EventSink<IZRUserMgrEvt> events;
    events->OnFlickAppUserInfo = [&](const FlickAppUserInfo& info) { told.push_back(info.flick_id); };
    events.SetEvtSrc(users);

    users->RequestUpdate(bob, ZRUserLevel::Brief);
    EXPECT_EQ(server.Count(Command::BatchGetUserFlickInfo), 2u);
    corvane::im::bj::BatchGetUserFlickInfoRsp response;
    response.set_result(0);
    response.set_guide_frequency(60);
    auto& info = *response.add_user_info_list();
    info.set_uin(5);
    info.set_exist(true);
    info.set_zr_uid(bob);
    info.set_flick_id(9);
    server.Reply(Command::BatchGetUserFlickInfo, response);
    response.set_result(1);
    response.set_guide_frequency(0);
    server.Reply(Command::BatchGetUserFlickInfo, response);
    Clock::Advance(0);

    EXPECT_THAT(told, ElementsAre(9));
    EXPECT_TRUE(users->IsMigratedToFlick(bob));
    EXPECT_FALSE(users->IsMigratedToFlick(1));
    EXPECT_EQ(users->GetFlickFrequencies().guide, 60u);
}
