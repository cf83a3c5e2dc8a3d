#include "Platform/Core/Clock.h"
#include "Platform/Core/MessageLoop.h"
#include "Server/Demo.h"
#include "Server/Features/Audience/AudienceFeature.h"
#include "Tests/Server/TestClient.h"
#include "VUdod_old/Protocol/gift.pb.h"
#include "VUdod_old/Protocol/host.pb.h"

#include <gmock/gmock.h>

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsSupersetOf;

namespace
{
class DemoAudienceTest : public testing::Test
{
protected:
    static constexpr uint64_t self = 1001;

    DemoAudienceTest() { Clock::DriveByHand(); }

    Server::Room& EnterDemo()
    {
        demo.emplace(server, self, false);
        client.emplace(server, self);
        Server::Room& room = *server.FindRoomByShowNo(Server::Demo::mainRoom);
        client->Enter(room);
        return room;
    }
    void Stay(Server::Room& room, int seconds)
    {
        for (; seconds > 0; --seconds)
        {
            Clock::Advance(1000);
            server.Hear(*server.FindUser(self), room.Id());
        }
    }

    AsyncTask::MessageLoop loop;
    RoomServer server;
    std::optional<Server::Demo> demo;
    std::optional<TestClient> client;
};
} // namespace

TEST_F(DemoAudienceTest, HasAllMarksOnTheFirstOfTwoPagesAllEvening)
{
    Server::Room& room = EnterDemo();
    GetWealthRankReq request;
    request.set_room_id(room.Id());
    GetWealthRankRsp ranking;
    ASSERT_EQ(client->Ask(Command::GetWealthRank, request, &ranking), 0u);
    const auto& entries = ranking.user_wealths();
    ASSERT_EQ(entries.size(), 15);
    EXPECT_TRUE(std::ranges::is_sorted(entries, std::greater(), &UserWealth::wealth));
    EXPECT_TRUE(std::ranges::any_of(entries, [&](auto& entry) { return !room.Has(entry.uid()); }));

    const Server::User& greatest = *server.FindUser(entries[0].uid());
    EXPECT_NE(room.Role(greatest.Uid()), USER_TYPE_USER);
    EXPECT_TRUE(room.Record(greatest).has_user_privilege()) << "all three marks";

    std::set<uint32_t> micFlags;
    for (int minute = 0; minute < 10; ++minute, Stay(room, 60))
    {
        EXPECT_EQ((room.Count() + 19) / 20, 2u);
        std::set<USER_TYPE> roles;
        int ranks = 0;
        for (const uint64_t uid : room.List().Range(0, 20))
        {
            roles.insert(room.Role(uid));
            const uint32_t rank = server.FindUser(uid)->wealthRank;
            ranks += rank && entries[int(rank) - 1].uid() == uid;
        }
        EXPECT_EQ(ranks, 10);
        EXPECT_THAT(roles, IsSupersetOf({USER_TYPE_SUPER_ADMIN, USER_TYPE_OWNER, USER_TYPE_ADMIN,
                                         USER_TYPE_ROOM_MANAGER, USER_TYPE_ROOM_CONTROLLER}));
        for (const WaitingUser& waiting : room.Waiting(GENDER_MALE))
            micFlags.insert(waiting.mic_flag());
    }
    EXPECT_THAT(micFlags, ElementsAre(0, 1));
}

TEST_F(DemoAudienceTest, LetsAUserWhoLeadsHearSomebodyWithoutASeatUntilRemoved)
{
    server.settings.isHost = true;
    Server::Room& room = EnterDemo();
    const auto& strays = server.Get<Server::AudienceFeature>().StrayVoices(room);
    Stay(room, 2);
    room.Sit(self, 0);
    Stay(room, 60);
    ASSERT_FALSE(strays.empty());
    const uint64_t stray = strays.front()->Uid();
    Stay(room, 300);
    EXPECT_EQ(strays.front()->Uid(), stray);
    EXPECT_FALSE(room.SeatOf(stray));

    AdminOperationReq request;
    request.set_room_id(room.Id());
    request.set_uid(stray);
    EXPECT_EQ(client->Ask(Command::KickOutRoom, request), 0u);
    EXPECT_EQ(std::ranges::count(strays, stray, &Server::User::Uid), 0);
}

TEST_F(DemoAudienceTest, LetsAUserWhoLeadsSendEveryGuestOffTheStage)
{
    server.settings.isHost = true;
    Server::Room& room = EnterDemo();
    room.Sit(self, 0);
    const EssentialDatingInfo seats = room.Dating();
    for (const VipUser& seat : seats.vip_users())
    {
        if (seat.seat_type() == SEAT_TYPE_HOST)
            continue;
        EditVipReq request;
        request.set_room_id(room.Id());
        request.set_uid(seat.uid());
        EXPECT_EQ(client->Ask(Command::RemoveVip, request), 0u) << "seat " << seat.seat_no();
    }
}
