#include "Platform/Core/Clock.h"
#include "Platform/Core/MessageLoop.h"
#include "Server/Demo.h"
#include "Server/Features/Adore/AdoreFeature.h"
#include "Server/Features/Peerage/PeerageFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Server/TestClient.h"
#include "VUdod_old/Protocol/ZrLoveUserInfo.pb.h"
#include "VUdod_old/Protocol/push.pb.h"

#include <gmock/gmock.h>

using namespace mavu::love;
using namespace Server;
using testing::ElementsAre;

namespace
{
constexpr uint64_t self = 1001;
constexpr uint32_t like = 1, superLike = 2;
constexpr uint32_t whomIAdore = 1, whoAdoresMe = 2;

class ServerAdoreTest : public testing::Test
{
protected:
    ServerAdoreTest()
    {
        Clock::DriveByHand();
        server.Register(self, {.payAppId = "7", .payOpenId = "id", .payOpenKey = "secret"});
        adores.followService = {.follows = [this](uint64_t, uint64_t uid) { return followed.contains(uid); },
                                .follow = [this](uint64_t, uint64_t uid) { followed.insert(uid); }};
    }

    uint32_t Adore(uint32_t type, uint64_t uid, const std::string& key = "secret")
    {
        AddUserAdoreReq request;
        request.set_type(type);
        request.set_to_uid(uid);
        request.set_auth_app_id(7);
        request.set_auth_id("id");
        request.set_auth_key(key);
        return client->Ask(Command::AddUserAdore, request);
    }
    checkMakeFriendsPermissionRsq PermissionFor(const User& other)
    {
        checkMakeFriendsPermissionReq request;
        request.set_to_uid(other.Uid());
        checkMakeFriendsPermissionRsq reply;
        EXPECT_EQ(client->Ask(Command::CheckMakeFriendsPermission, request, &reply), 0u);
        return reply;
    }
    GetUserAdoreListRsp List(uint32_t type, uint32_t start = 0)
    {
        GetUserAdoreListReq request;
        request.set_start(start);
        request.set_limit(UINT32_MAX);
        request.set_need_type(type);
        GetUserAdoreListRsp reply;
        EXPECT_EQ(client->Ask(Command::GetUserAdoreList, request, &reply), 0u);
        return reply;
    }
    bool HasMoved(uint64_t uid)
    {
        corvane::im::bj::BatchGetUserFlickInfoReq request;
        request.add_user_id_list(uid);
        corvane::im::bj::BatchGetUserFlickInfoRsp reply;
        EXPECT_EQ(client->Ask(Command::BatchGetUserFlickInfo, request, &reply), 0u);
        return reply.user_info_list_size() == 1;
    }

    AsyncTask::MessageLoop loop;
    RoomServer server;
    AdoreFeature& adores = server.Get<AdoreFeature>();
    WalletFeature& wallets = server.Get<WalletFeature>();
    std::set<uint64_t> followed;
    std::optional<TestClient> client;
};

// The evening as the program starts it.
class DemoPeopleTest : public ServerAdoreTest
{
protected:
    DemoPeopleTest() { client.emplace(server, self); }
    ~DemoPeopleTest() override { client.reset(); }

    static const Privilege_Time_Data& PeerageOf(const User& user)
    {
        return user.profile.user_privilege().user_privilege();
    }

    const Demo demo{server, self, false};
    User& me = *server.FindUser(self);
    Room& room = *server.FindRoomByShowNo(Demo::mainRoom);
    Crowd& crowd = *room.crowd;
};
} // namespace

TEST_F(ServerAdoreTest, TakesOneLikeOfEachKindADayAndIsPaidOnlyForWhatItTakes)
{
    const User& me = server.AddUser(self, "Self", GENDER_MALE);
    const User& eve = server.AddUser(50, "Eve", GENDER_FEMALE);
    server.AddUser(51, "Ann", GENDER_FEMALE);
    client.emplace(server, self);
    wallets.Credit(me, 2 * AdoreFeature::superLikePrice - 1);
    const struct
    {
        const char* what;
        uint32_t type;
        uint64_t uid;
        uint32_t code;
        const char* key = "secret";
    } likes[] = {{"a forged key", superLike, 50, ErrorCode::SignInExpired, "guessed"},
                 {"nobody", superLike, 99, Refusal::NoSuchUser},
                 {"oneself", superLike, self, Refusal::BadRequest},
                 {"an unknown kind", 3, 50, Refusal::BadRequest},
                 {"the first like", like, 50, 0},
                 {"the second", like, 50, ErrorCode::AdoreLimit},
                 {"the first super like", superLike, 50, 0},
                 {"the second", superLike, 50, ErrorCode::SuperAdoreLimit},
                 {"a bean too few", superLike, 51, ErrorCode::BalanceTooLow}};
    for (const auto& [what, type, uid, code, key] : likes)
        EXPECT_EQ(Adore(type, uid, key), code) << what;
    EXPECT_EQ(wallets.Of(me).balance, AdoreFeature::superLikePrice - 1);
    EXPECT_THAT((std::array{adores.ValueOf(me, eve), me.profile.value_36(), eve.profile.value_37(),
                            List(whomIAdore).total_count(), List(whoAdoresMe).total_count()}),
                ElementsAre(2, 2, 1, 1, 0));
    EXPECT_EQ(List(whomIAdore, UINT32_MAX).user_adore_list_size(), 0);
    EXPECT_FALSE(PermissionFor(eve).love_enabled() || PermissionFor(eve).super_love_enabled());

    Clock::Advance(25 * 3600 * 1000);
    EXPECT_TRUE(PermissionFor(eve).love_enabled() && PermissionFor(eve).super_love_enabled());
    EXPECT_EQ(Adore(like, 50), 0u);
}

TEST_F(ServerAdoreTest, AllowsFriendsByTheRuleThatTheWindowTells)
{
    User& me = server.AddUser(self, "Self", GENDER_MALE);
    User& eve = server.AddUser(50, "Eve", GENDER_FEMALE);
    client.emplace(server, self);
    for (const auto& [mine, hers, isAllowed] :
         {std::tuple(10u, 1u, true), {9, 5, false}, {100, 0, false}, {0, 6, true}})
    {
        adores.SetValue(me, eve, mine);
        adores.SetValue(eve, me, hers);
        const auto permission = PermissionFor(eve);
        EXPECT_EQ(permission.make_friends_enabled(), isAllowed) << mine << " and " << hers;
        EXPECT_THAT((std::array{permission.to_love_value(), permission.be_love_value()}),
                    ElementsAre(mine, hers));
    }
}

TEST_F(DemoPeopleTest, TheUserIsAdmiredAndOneLikeAwayFromAFriend)
{
    EXPECT_EQ(List(whoAdoresMe).total_count(), 13u);
    EXPECT_EQ(me.profile.value_36(), 0u);
    EXPECT_EQ(me.profile.value_37(), 13u);
    const auto adored = List(whomIAdore);
    EXPECT_EQ(adored.total_count(), 7u);
    std::set<std::string> kinds;
    for (const UserAdoreInfo& entry : adored.user_adore_list())
        kinds.insert(entry.is_subscribe()    ? "followed, in: " + entry.room_info().name()
                     : HasMoved(entry.uid()) ? "moved"
                                             : "not followed");
    EXPECT_THAT(kinds, ElementsAre("followed, in: ", "followed, in: 同城的晚上", "moved", "not followed"));

    const User& guest = *crowd.Guests().at(0);
    EXPECT_FALSE(PermissionFor(guest).make_friends_enabled());
    EXPECT_EQ(Adore(like, guest.Uid()), 0u);
    EXPECT_TRUE(PermissionFor(guest).make_friends_enabled());
    EXPECT_EQ(List(whomIAdore).total_count(), 8u);
    EXPECT_EQ(List(whomIAdore).user_adore_list(0).uid(), guest.Uid()) << "who was just liked leads";

    uint32_t strangers = 0;
    for (const User* const person : crowd.There())
        if (!adores.ValueOf(*person, me))
            strangers += Adore(like, person->Uid()) == 0;
    Clock::Advance(Rhythm::likeBack * 1000);
    EXPECT_GT(me.profile.value_37(), 13u) << "some like back";
    EXPECT_LT(me.profile.value_37(), 13 + strangers) << "not all";

    Clock::Advance(3600 * 1000);
    EXPECT_TRUE(
        std::ranges::any_of(List(whomIAdore).user_adore_list(), [](const UserAdoreInfo& entry)
                            { return entry.is_subscribe() && entry.room_info().name() == "同城的晚上"; }))
        << "she stays";
}

TEST_F(DemoPeopleTest, TheFirstGuestsAreOfEveryKind)
{
    const std::pair<const char*, std::function<bool(const User&)>> kinds[] = {
        {"no photo", [](const User& user) { return user.profile.photos().empty(); }},
        {"ten photos", [](const User& user) { return user.profile.photos_size() == 10; }},
        {"seven badges", [](const User& user) { return user.properties.badge_list().infos_size() == 7; }},
        {"no country", [](const User& user) { return user.profile.country().empty(); }},
        {"no height", [](const User& user) { return user.profile.height() == 0; }},
        {"a very long nick", [](const User& user) { return user.profile.name().size() > 50; }},
        {"a lapsed peerage", [](const User& user)
         { return PeerageOf(user).privilege_level() && !PeerageOf(user).privilege_time_effective(); }},
        {"moved", [this](const User& user) { return HasMoved(user.Uid()); }}};
    for (const auto& [what, isOfKind] : kinds)
        EXPECT_TRUE(std::ranges::any_of(crowd.Guests(), [&](User* guest) { return isOfKind(*guest); }))
            << what;
}

TEST_F(DemoPeopleTest, EveryTitleIsThereAndPeersEnterAndRise)
{
    std::set<uint32_t> levels;
    for (const User* const person : crowd.There())
        if (const auto& peerage = PeerageOf(*person); peerage.privilege_time_effective())
        {
            levels.insert(peerage.privilege_level());
            EXPECT_GE(peerage.extended_info().month_con(),
                      PeerageFeature::PriceOf(peerage.privilege_level()));
        }
    EXPECT_THAT(levels, ElementsAre(1, 2, 3, 4, 5, 6, 7));

    // The server brings the user in. After a client's own entry, this test would have to send its heartbeats.
    server.Enter(me, room);
    Clock::Advance(300'000);
    std::set<uint32_t> movies;
    for (const auto& push : client->Take<AnimationPush>(Push::Animation))
        movies.insert(push.type());
    EXPECT_THAT(movies, testing::IsSupersetOf({1u, 2u})) << "an entrance and a rise";

    EXPECT_EQ(PeerageOf(me).privilege_level(), 1u);
    wallets.Credit(me, 20'000);
    ASSERT_TRUE(wallets.Spend(me, 20'000));
    EXPECT_EQ(PeerageOf(me).privilege_level(), 2u);
}
