#include "Platform/Core/Clock.h"
#include "Platform/Core/MessageLoop.h"
#include "Server/Crowd.h"
#include "Server/Feature.h"

#include <gtest/gtest.h>

using namespace mavu::love;

namespace
{
// What somebody would see who watches one round.
struct Round
{
    std::map<std::string, int> secondsOf;
    int couples = 0;
    int movies = 0;
};

class BigScreenFeatureTest : public testing::TestWithParam<uint32_t>
{
protected:
    BigScreenFeatureTest() { Clock::DriveByHand(); }

    void NoteSpeakers(Round& round)
    {
        std::vector<const VipUser*> speakers;
        for (const VipUser& seat : room.Dating().vip_users())
            if (seat.seat_no() && seat.mic_status())
                speakers.push_back(&seat);
        if (speakers.empty())
            ++round.secondsOf["nobody"];
        else if (speakers.size() > 1)
            ++round.secondsOf[speakers[0]->seat_type() == speakers[1]->seat_type() ? "rivals" : "pair"];
        else
        {
            const UserInfo& card = server.FindUser(speakers[0]->uid())->profile;
            ++round.secondsOf[card.photos().empty() ? "no photos" : "photos"];
            round.secondsOf["open question"] += card.trend().empty();
        }
    }

    Round WatchRound()
    {
        Round round;
        for (; room.Stage() != STAGE_RESULT; Clock::Advance(1000))
            if (room.Stage() == STAGE_INTRO)
                NoteSpeakers(round);
        for (const VipUser& seat : room.Dating().vip_users())
        {
            const VipUser* const lover = room.SeatOf(seat.love_uid());
            const bool isCoupled = lover && lover->love_uid() == seat.uid();
            round.couples += isCoupled && seat.seat_type() == SEAT_TYPE_MALE_VIP;
            round.movies += isCoupled && seat.swf_id() == SWF_ID_B;
        }
        while (room.Stage() == STAGE_RESULT)
            Clock::Advance(1000);
        return round;
    }

    AsyncTask::MessageLoop loop;
    RoomServer server;
    Server::Room& room = server.AddRoom({.id = 10888, .showNo = 888, .name = "Room", .womenFirst = true});
};
} // namespace

INSTANTIATE_TEST_SUITE_P(Seed, BigScreenFeatureTest, testing::Values(888, 520, 3));

TEST_P(BigScreenFeatureTest, TheCrowdShowsEveryPageAndBothEndings)
{
    const Server::Crowd crowd(server, room, {.seed = GetParam()});
    Round rounds[6];
    for (Round& round : rounds)
    {
        SCOPED_TRACE(&round - rounds);
        round = WatchRound();
        EXPECT_EQ(round.secondsOf["pair"], 10);
        EXPECT_EQ(round.secondsOf["rivals"], 10);
        EXPECT_GE(round.secondsOf["nobody"], 3);
        // The first one has begun before anybody could watch.
        for (const char* card : {"photos", "no photos", "open question"})
            EXPECT_TRUE(&round == rounds || round.secondsOf[card] > 0) << card;
    }
    EXPECT_GE(rounds[0].couples, 2);
    EXPECT_EQ(rounds[0].movies, 1);
    EXPECT_EQ(rounds[1].couples, 0);
}

TEST_P(BigScreenFeatureTest, ANewcomerSoonSeesTenGiftsAtOnce)
{
    struct Counter final : Server::Feature
    {
        using Feature::Feature;
        void OnGift(Server::Room&, const Server::Present&) override
        {
            most = std::max(most, ++at[Clock::Now64()]);
        }
        std::map<uint64_t, int> at;
        int most = 0;
    };
    const Server::Crowd crowd(server, room, {.seed = GetParam()});
    server.Add<Counter>();
    Clock::Advance(30'000);
    EXPECT_GE(server.Get<Counter>().most, 10);
}

TEST_P(BigScreenFeatureTest, NobodyGoesOnSpeakingWhenTheHostLeavesHerSeat)
{
    Server::Crowd crowd(server, room, {.seed = GetParam()});
    const auto isAnybodyHeard = [this]
    { return std::ranges::any_of(room.Dating().vip_users(), &VipUser::mic_status); };
    Clock::Advance(3000);
    ASSERT_EQ(room.Stage(), STAGE_INTRO);
    room.SetVoice(room.Host(), false);
    ASSERT_TRUE(isAnybodyHeard());
    room.StandUp(room.Host());
    EXPECT_FALSE(isAnybodyHeard());
}
