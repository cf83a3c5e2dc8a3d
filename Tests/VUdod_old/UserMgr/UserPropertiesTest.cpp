#include "Platform/Core/StringTable.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/VUdod_old/UserMgr/UserMgrTest.h"
#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "VUdod_old/Protocol/activity.pb.h"

using namespace mavu::love;
using testing::ElementsAre;

namespace
{
constexpr uint32_t sixtyDays = 60 * 24 * 3600;

void AddProperty(PropertyList& list, const char* key, const std::string& value)
{
    auto& item = *list.add_items();
    item.set_key_name(key);
    item.set_content(value);
}

class UserPropertiesTest : public UserMgrTest
{
protected:
    UserPropertiesTest()
    {
        auto& badge = *list.add_badge_items();
        badge.set_badge_id(3);
        badge.set_badge_level(1);
        badge.set_badge_name("Rose");
        AddProperty(*list.mutable_property_list(), "vip_wing",
                    R"({"flash_url": "wing", "flash_width": 3, "flash_height": 2})");
        AddProperty(*list.mutable_property_list(), "host_wing", R"({"flash_url": "wing"})");
        server.Reply(Command::GetProperty, list);
        Clock::Advance(0);
    }

    // The server's answer about the watched user.
    void Answer(const UserPropertyList& properties)
    {
        Clock::Advance(30'000);
        ASSERT_TRUE(users->GetUserProperties(bob, ZRPropertyType::NetLoveDay));
        BatchGetUserPropertyRsp response;
        response.add_user_property_list()->set_uid(3003); // nobody knows this one
        *response.add_user_property_list() = properties;
        response.mutable_user_property_list(1)->set_uid(bob);
        server.Reply(Command::BatchGetUserProperty, response);
        Clock::Advance(0);
    }

    GetPropertyRsp list;
};
} // namespace

TEST_F(UserPropertiesTest, ABadgeLastsAsLongAsTheServerSays)
{
    UserPropertyList properties;
    for (const uint32_t id : {0, 3, 4})
        properties.mutable_badge_list()->add_infos()->set_badge_id(id);
    properties.mutable_badge_list()->mutable_infos(1)->set_survival_time(sixtyDays);
    Answer(properties);
    const auto ids = [&]
    {
        std::vector<uint32_t> ids;
        for (const auto& badge : user->GetBadgeList(ZRPropertyType::NetLoveDay))
            ids.push_back(badge->GetBadgeId());
        return ids;
    };
    EXPECT_TRUE(user->GetBadgeList(ZRPropertyType::General).empty());
    Clock::Advance(sixtyDays * 1000ull - 1);
    EXPECT_THAT(ids(), ElementsAre(3, 4));
    TakeChanges();
    Clock::Advance(1);
    EXPECT_THAT(ids(), ElementsAre(4));
    EXPECT_EQ(TakeChanges(), 1);
}

TEST_F(UserPropertiesTest, ARenewedBadgeOutlivesTheOldOne)
{
    UserPropertyList properties;
    UserBadgeInfo& badge = *properties.mutable_badge_list()->add_infos();
    badge.set_badge_id(3);
    badge.set_survival_time(60);
    Answer(properties);
    const auto old = user->GetBadgeList(ZRPropertyType::NetLoveDay); // somebody shows it
    badge.set_survival_time(sixtyDays);
    Answer(properties);
    Clock::Advance(60'000);
    EXPECT_EQ(user->GetBadgeList(ZRPropertyType::NetLoveDay).size(), 1u);
}

TEST_F(UserPropertiesTest, TellsAWearerWhenTheBadgeCanBeShown)
{
    UserPropertyList properties;
    properties.mutable_badge_list()->add_infos()->set_badge_id(9);
    Answer(properties);
    TakeChanges();
    for (const int changes : {1, 0})
    {
        list.mutable_badge_items(0)->set_badge_id(9);
        list.mutable_badge_items(0)->set_badge_level(0);
        users->GetPropertyList();
        server.Reply(Command::GetProperty, list);
        Clock::Advance(0);
        EXPECT_EQ(TakeChanges(), changes);
    }
}

TEST_F(UserPropertiesTest, AWingLastsAsLongAsTheServerSays)
{
    UserPropertyList properties;
    AddProperty(*properties.mutable_property_list(), "vip_wing",
                R"({"survival_time": )" + std::to_string(sixtyDays) + "}");
    AddProperty(*properties.mutable_property_list(), "host_wing", R"({"survival_time": 5})");
    Answer(properties);
    EXPECT_EQ(user->GetVipWing().flashUrl, u"wing");
    EXPECT_EQ(user->GetVipWing().width, 3);
    EXPECT_EQ(user->GetHostWing().flashUrl, u"") << "its animation has no size";
    Clock::Advance(sixtyDays * 1000ull - 1);
    EXPECT_EQ(user->GetVipWing().flashUrl, u"wing");
    Clock::Advance(1);
    EXPECT_EQ(user->GetVipWing().flashUrl, u"");
    EXPECT_EQ(TakeChanges(), 2);

    Answer(properties);
    Answer({});
    EXPECT_EQ(user->GetVipWing().flashUrl, u"");
}

TEST_F(UserPropertiesTest, AWingIsPutOnWhenItsMovieIsKnown)
{
    UserPropertyList properties;
    AddProperty(*properties.mutable_property_list(), "host_wing", R"({"survival_time": 60})");
    Answer(properties);
    EXPECT_EQ(user->GetHostWing().flashUrl, u"");
    const auto learn = [&](const std::string& movie)
    {
        AddProperty(*list.mutable_property_list(), "host_wing",
                    R"({"flash_width": 3, "flash_height": 2, "flash_url": ")" + movie + "\"}");
        users->GetPropertyList();
        server.Reply(Command::GetProperty, list);
        Clock::Advance(0);
    };
    Clock::Advance(40'000);
    learn("new");
    EXPECT_EQ(user->GetHostWing().flashUrl, u"new");
    Clock::Advance(20'000);
    EXPECT_EQ(user->GetHostWing().flashUrl, u"") << "its time had begun before";
    learn("newer");
    EXPECT_EQ(user->GetHostWing().flashUrl, u"");
}

TEST_F(UserPropertiesTest, FetchesWingsFromTheMovieServerAlone)
{
    HttpReceiver web;
    KZSetString(u"URL_Movies", u"platform", web.Url("/movies/"));
    list.clear_property_list();
    for (const auto& [key, path] :
         {std::pair("vip_wing", "/elsewhere"), std::pair("host_wing", "/movies/wing")})
    {
        web.Answer(path, {.body = "movie"});
        AddProperty(*list.mutable_property_list(), key,
                    R"({"flash_width": 3, "flash_height": 2, "flash_url": ")" +
                        Util::Convert::Utf8FromWS(web.Url(path)) + "\"}");
        users->GetPropertyList();
        server.Reply(Command::GetProperty, list);
        Clock::Advance(0);
    }
    const auto file = CachedHttpDownload::GetCachePath(web.Url("/movies/wing"));
    ASSERT_TRUE(TurnUntil(loop, [&] { return FS::IsFileExist(file); }));
    EXPECT_EQ(web.Requests().size(), 1u);
}

TEST_F(UserPropertiesTest, TellsAWearerWhatIsMissingToTheNextLevel)
{
    struct
    {
        uint32_t id;
        const char* text;
        uint32_t missing;
        std::u16string tip;
        std::u16string tipForTheWearer;
    } const cases[] = {
        {3, "", 0, u"Rose", u"Rose"},
        {3, "mine", 300, u"mine", u"Rose：您到下一级还需要300星豆"},
        {9, "", 300, u"", u"您到下一级还需要300星豆"},
    };
    UserPropertyList properties;
    for (const auto& test : cases)
    {
        auto& badge = *properties.mutable_badge_list()->add_infos();
        badge.set_badge_id(test.id);
        badge.set_badge_level(1);
        badge.set_badge_txt(test.text);
        badge.set_score_to_next(test.missing);
    }
    Answer(properties);
    const auto badges = user->GetBadgeList(ZRPropertyType::NetLoveDay);
    ASSERT_EQ(badges.size(), std::size(cases));
    for (size_t i = 0; i < badges.size(); ++i)
    {
        EXPECT_EQ(badges[i]->GetTip(false), cases[i].tip);
        EXPECT_EQ(badges[i]->GetTip(true), cases[i].tipForTheWearer);
    }
}

TEST_F(UserPropertiesTest, AsksForAUserAndTypeEveryThirtySeconds)
{
    EXPECT_TRUE(users->GetUserProperties(bob, ZRPropertyType::General));
    EXPECT_TRUE(users->GetUserProperties(bob, ZRPropertyType::NetLoveDay));
    for (int answer = 0; answer < 2; ++answer)
        EXPECT_TRUE(server.Reply(Command::BatchGetUserProperty, BatchGetUserPropertyRsp()));
    Clock::Advance(29'999);
    EXPECT_FALSE(users->GetUserProperties(bob, ZRPropertyType::General));
    Clock::Advance(1);
    EXPECT_TRUE(users->GetUserProperties(bob, ZRPropertyType::General));
    EXPECT_EQ(server.Count(Command::BatchGetUserProperty), 3u);
}

TEST_F(UserPropertiesTest, AsksForTheListUntilItComesButLaterAndLater)
{
    const size_t before = server.Count(Command::GetProperty);
    users->GetPropertyList();
    Clock::Advance(3'600'000);
    const size_t questions = server.Count(Command::GetProperty) - before;
    EXPECT_GT(questions, 5u);
    EXPECT_LT(questions, 10u);
}

TEST_F(UserPropertiesTest, FetchesTheIconOfABadgeOnceUnlessThatFails)
{
    HttpReceiver pictures;
    KZSetString(u"URL_BadgeServer", u"platform", pictures.Url(""));
    list.mutable_badge_items(0)->set_badge_pic("3");
    users->GetPropertyList();
    server.Reply(Command::GetProperty, list);
    Clock::Advance(0);

    const auto badge = users->GetBadgeInfoById(3, 1);
    EXPECT_FALSE(users->GetBadgeInfoById(3, 2));
    EXPECT_EQ(badge->GetIconPath(54), u"");
    EXPECT_EQ(badge->GetIconPath(54), u"");
    const auto requests = [&] { return pictures.Requests().size(); };
    ASSERT_TRUE(TurnUntil(loop, [&] { return requests() >= 2; })); // the small one was asked for at once
    ASSERT_TRUE(TurnUntil(loop, [] { return !CKZHttpDownload::IsAnyRunning(); }));
    pictures.Answer("/mv_badge/0/mvbadge3/54", {.body = "picture"});
    Clock::Advance(1000);
    ASSERT_TRUE(TurnUntil(loop, [&] { return !badge->GetIconPath(54).empty(); }));
    EXPECT_EQ(FS::ReadFile(badge->GetIconPath(54)), "picture");
    EXPECT_LE(requests(), 4u) << "the small one is tried again, too";
}
