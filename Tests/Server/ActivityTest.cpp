#include "Platform/Core/Clock.h"
#include "Platform/Core/MessageLoop.h"
#include "Server/Demo.h"
#include "Server/Features/Activity/ActivityFeature.h"
#include "Server/Features/Activity/SignInFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Server/TestClient.h"

#include <gmock/gmock.h>

using namespace mavu::love;
using namespace testing;

namespace
{
class ServerActivityTest : public Test
{
protected:
    ServerActivityTest() { Clock::DriveByHand(); }

    // The documents in use for one who enters the room.
    std::string Enter(uint32_t showNo)
    {
        EXPECT_EQ(client.Enter(*server.FindRoomByShowNo(showNo)), 0u);
        ActEntranceConfigRsp reply;
        EXPECT_EQ(client.Ask(Command::GetActEntranceConfig, ActEntranceConfigReq(), &reply), 0u);
        std::string documents;
        for (const auto& slot : reply.configs())
            documents += slot.enabled() ? slot.config_json() : "";
        return documents;
    }
    // The documents that are pushed in that time.
    std::vector<std::string> Stay(int seconds)
    {
        for (Server::User& user = *server.FindUser(client.Uid()); seconds--; Clock::Advance(1000))
            server.Hear(user, user.room->Id());
        std::vector<std::string> documents;
        for (const auto& push : client.Take<AnimationPush>(Push::Animation))
            if (push.type() == 4)
                documents.push_back(push.content());
        return documents;
    }

    AsyncTask::MessageLoop loop;
    RoomServer server;
    TestClient client{server, 1001};
};
} // namespace

TEST_F(ServerActivityTest, TheMainRoomBeginsCalmAndTheSideRoomWithOffers)
{
    ASSERT_TRUE(server.web.Listen());
    const Server::Demo demo(server, 1001, false);
    const auto banner = HasSubstr(server.web.Url("/activity/banner"));
    EXPECT_EQ(Enter(888), "");
    EXPECT_THAT(Stay(18), IsEmpty());
    EXPECT_THAT(Stay(4), ElementsAre(banner));
    const auto couple = HasSubstr(server.web.Url("/activity/couple?man="));
    const auto couplesSeen = HasSubstr(R"("queue_type": 4)");
    EXPECT_THAT(Stay(300), AllOf(Contains(couple), Contains(couplesSeen), Each(AnyOf(couple, couplesSeen))));
    EXPECT_THAT(Enter(520),
                AllOf(banner, HasSubstr("chargeV2"), HasSubstr("initHide"), Not(HasSubstr("{{"))));
}

TEST_F(ServerActivityTest, OneSignInADayIsPaidAndARowEndsWithAGapOrItsSeventhDay)
{
    const Server::User& user = *server.FindUser(1001);
    const uint32_t& balance = server.Get<Server::WalletFeature>().Of(user).balance;
    constexpr uint64_t hour = 3'600'000;
    // From noon to noon, so that a change of the clocks is no change of day.
    Clock::Advance(uint64_t(36 - Clock::LocalTime(Clock::UnixMilliseconds() / 1000).hour) * hour);
    std::vector<uint32_t> paid;
    for (const uint64_t days : {1, 0, 1, 1, 2, 1, 1, 1, 1, 1, 1, 0, 1})
    {
        Clock::Advance(days * 24 * hour);
        const uint32_t before = balance;
        EXPECT_EQ(server.Get<Server::SignInFeature>().SignIn(user), days > 0);
        paid.push_back(balance - before);
    }
    EXPECT_THAT(paid, ElementsAre(5, 0, 5, 10, 5, 5, 10, 10, 20, 20, 50, 0, 5));
}
