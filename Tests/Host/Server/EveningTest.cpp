#include "Host/Server/Crowd.h"
#include "Platform/Core/Clock.h"
#include "Platform/Core/MessageLoop.h"
#include "Tests/Host/Server/TestClient.h"
#include "VUdod_old/Protocol/Catalogue.h"
#include "VUdod_old/Protocol/host.pb.h"

#include <set>

using namespace mavu::love;

namespace
{
class EveningTest : public testing::Test
{
protected:
    EveningTest() { Clock::DriveByHand(); }

    // What holds at every moment, whoever does what.
    void CheckRoom()
    {
        std::set<uint64_t> placed;
        const auto place = [&](uint64_t uid)
        {
            EXPECT_TRUE(placed.insert(uid).second) << uid << " is in two places";
            EXPECT_TRUE(room.Has(uid)) << uid << " has a place and is not in the room";
        };
        const EssentialDatingInfo& dating = room.Dating();
        EXPECT_EQ(dating.vip_users_size(), 9);
        for (const VipUser& seat : dating.vip_users())
            if (seat.uid())
                place(seat.uid());
            else
                EXPECT_FALSE(seat.mic_status() || seat.video_status() || seat.love_uid() ||
                             seat.dating_level_new())
                    << "an empty seat keeps something";
        for (const VipUser& seat : dating.vip_users())
            EXPECT_TRUE(!seat.love_uid() || room.IsGuest(seat.love_uid()))
                << "somebody loves an absent guest";
        EXPECT_TRUE(room.Host() || dating.dating_stage() == STAGE_UNSTARTED) << "a date without a host";

        for (const WaitingUser& entry : room.Waiting().male_users())
            place(entry.uid());
        for (const WaitingUser& entry : room.Waiting().female_users())
            place(entry.uid());

        const auto members = room.List().Range(0, room.Count());
        EXPECT_EQ(members.size(), room.Count());
        size_t roleHolders = 0;
        for (const uint64_t uid : members)
            roleHolders += room.Record(*server.FindUser(uid)).role_flags() != 0;
        EXPECT_EQ(room.List().RoleHolders(), roleHolders);
    }

    AsyncTask::MessageLoop loop;
    RoomServer server;
    Server::Room& room = server.AddRoom({.id = 10888, .showNo = 888, .name = "Room"});
};
} // namespace

TEST_F(EveningTest, KeepsTheRoomWholeWhileTheCrowdPlays)
{
    const Server::Crowd crowd(server, room, {.people = 40, .seed = 7});
    std::map<DATING_STAGE, int> secondsIn;
    std::set<std::pair<uint64_t, uint64_t>> choices;
    std::set<uint64_t> guests;
    for (int second = 0; second < 3 * 3600; ++second)
    {
        Clock::Advance(1000);
        CheckRoom();
        ASSERT_FALSE(HasFailure()) << "in second " << second;
        ++secondsIn[room.Dating().dating_stage()];
        for (const VipUser& seat : room.Dating().vip_users())
        {
            guests.insert(seat.uid());
            if (seat.love_uid())
                choices.insert({seat.uid(), seat.love_uid()});
        }
    }
    EXPECT_GT(secondsIn[STAGE_INTRO], 3600);
    EXPECT_GT(secondsIn[STAGE_SELECT], 1800);
    EXPECT_GT(secondsIn[STAGE_RESULT], 1800);
    EXPECT_GT(guests.size(), 50u);
    EXPECT_GT(choices.size(), 100u);
    EXPECT_NEAR(double(room.Count()), 40, 15);
    EXPECT_LT(server.Users().size(), 125u) << "the same people come back";
}
