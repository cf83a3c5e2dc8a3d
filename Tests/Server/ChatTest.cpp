#include "Platform/Core/Clock.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Format.h"
#include "Platform/Core/MessageLoop.h"
#include "Server/Demo.h"
#include "Server/Features/Chat/ChatFeature.h"
#include "Tests/Server/TestClient.h"

#include <gmock/gmock.h>

#include <ranges>

using namespace mavu::love;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;

namespace
{
class DemoChatTest : public testing::Test
{
protected:
    static constexpr uint64_t self = 1001;

    DemoChatTest() { client.Enter(room); }

    void Stay(int seconds)
    {
        for (; seconds > 0; --seconds)
        {
            Clock::Advance(1000);
            server.Hear(*server.FindUser(self), room.Id());
        }
    }
    uint32_t Say(std::u16string_view text)
    {
        return client.AskRaw(RoomChat::Say,
                             RoomChat::Write(RoomChat::Line(room.Id(), self, u"Me", text))->Bytes());
    }
    std::vector<RoomChat::Message> Heard()
    {
        std::vector<RoomChat::Message> messages;
        for (const auto& body : client.TakeRaw(RoomChat::Said))
            messages.push_back(RoomChat::Read(*body).value());
        return messages;
    }

    const bool isByHand = (Clock::DriveByHand(), true);
    AsyncTask::MessageLoop loop;
    RoomServer server;
    Server::Demo demo{server, self, false};
    Server::Room& room = *server.FindRoomByShowNo(Server::Demo::mainRoom);
    TestClient client{server, self};
};
} // namespace

TEST_F(DemoChatTest, BringsEveryKindOfLineAndTalker)
{
    const auto earlier = client.TakeRaw(RoomChat::Earlier);
    ASSERT_EQ(earlier.size(), 1u);
    EXPECT_GE(RoomChat::ReadAll(*earlier[0]).size(), 8u);
    EXPECT_TRUE(client.TakeRaw(Push::ChatPrompt).empty()) << "the chat's page does not exist yet";

    constexpr int seconds = 600;
    std::set<std::string> seen;
    std::set<USER_TYPE> roles;
    int lines = 0;
    for (int second = 0; second < seconds; ++second)
    {
        Stay(1);
        for (const RoomChat::Message& message : Heard())
        {
            ++lines;
            const Server::User& talker = *server.FindUser(message.sender);
            const auto& peerage = talker.profile.user_privilege().user_privilege();
            roles.insert(room.Role(talker.Uid()));
            seen.insert(!peerage.privilege_level() ? "" : peerage.privilege_time_effective() ? "lit" : "dim");
            seen.insert(talker.wealthRank ? "ranked" : "");
            seen.insert(talker.properties.has_badge_list() ? "badge" : "");
            size_t units = 0;
            for (const RoomChat::Element& element : message.elements)
            {
                const bool isFace = element.type == RoomChat::Element::Face;
                units += element.text.size() + isFace;
                const bool moves = FS::IsFileExist(Format(u"platformres:Face/%d.gif", element.face));
                seen.insert(!isFace ? "" : moves ? "moving face" : "still face");
                seen.insert(element.text.find(char16_t(0xD83D)) != std::u16string::npos ? "emoji" : "");
            }
            EXPECT_LE(units, RoomChat::shownUnits);
        }
    }
    EXPECT_GT(lines, seconds / 5);
    EXPECT_THAT(seen, IsSupersetOf({"lit", "dim", "ranked", "badge", "moving face", "still face", "emoji"}));
    EXPECT_THAT(roles, IsSupersetOf({USER_TYPE_OWNER, USER_TYPE_ROOM_MANAGER, USER_TYPE_ROOM_CONTROLLER,
                                     USER_TYPE_SUPER_ADMIN}));
    EXPECT_THAT(client.Take<ChatPromptPush>(Push::ChatPrompt).at(0).text(), HasSubstr("欢迎"));
    EXPECT_EQ(client.Take<FavaorPush>(Push::FavorRoom).at(0).uid(), self);
    const auto animations = client.Take<AnimationPush>(Push::Animation);
    EXPECT_GT(std::ranges::count(animations, 3u, &AnimationPush::type), 0);
}

TEST_F(DemoChatTest, AllSmallTalkIsMadeBeforeAnyIsRepeated)
{
    // The clock stands still, so nothing else is said.
    std::map<std::u16string, int> times;
    for (int turn = 0; turn < 900; ++turn)
        server.Get<Server::ChatFeature>().Play(*room.crowd);
    Clock::Advance(0);
    for (const RoomChat::Message& message : Heard())
        ++times[message.elements.at(1).text];
    ASSERT_GT(times.size(), 20u);
    const auto [least, most] = std::ranges::minmax(times | std::views::values);
    EXPECT_LE(most - least, 2) << "the first and the last round are not whole";
}

TEST_F(DemoChatTest, TheHostMutesWhoeverAdvertisesForHalfAMinute)
{
    Server::User& me = *server.FindUser(self);
    room.SetRole(me, USER_TYPE_OWNER);
    EXPECT_EQ(Say(u"打个广告"), 0u);
    EXPECT_EQ(Say(u"我是房主"), 0u);
    room.SetRole(me, USER_TYPE_USER);
    EXPECT_EQ(Say(u"打个广告"), 0u);
    EXPECT_THAT(client.Take<ChatPromptPush>(Push::ChatPrompt).at(0).text(), HasSubstr("禁言30秒"));
    Stay(29);
    EXPECT_EQ(Say(u"对不起"), ErrorCode::ChatMuted);
    Stay(1);
    EXPECT_EQ(Say(u"对不起"), 0u);
}

TEST_F(DemoChatTest, ALongLineIsSaidInParts)
{
    Heard();
    server.Get<Server::ChatFeature>().Say(
        room.crowd->Host(), "晚上好，我是披着晚霞去看海的星星收藏家，哈尔滨人，希望今晚能遇到你{4}");
    Clock::Advance(0);
    const auto heard = Heard();
    ASSERT_EQ(heard.size(), 2u);
    EXPECT_EQ(heard[0].elements.at(1).text, u"晚上好，我是披着晚霞去看海的星星收藏家，哈尔滨人");
    EXPECT_THAT(heard[1].elements,
                ElementsAre(testing::_,
                            RoomChat::Element{.type = RoomChat::Element::Text, .text = u"希望今晚能遇到你"},
                            RoomChat::Element{.type = RoomChat::Element::Face, .face = 4}));

    server.Get<Server::ChatFeature>().Say(room.crowd->Host(), "12345678901234567890123456789{53}{54}");
    Clock::Advance(0);
    const auto faces = Heard();
    ASSERT_EQ(faces.size(), 2u);
    EXPECT_EQ(faces[0].elements.back().face, 53);
    EXPECT_EQ(faces[1].elements.back().face, 54);
}
