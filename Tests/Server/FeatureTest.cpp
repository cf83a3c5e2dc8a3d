/*
 * Checks what a RoomServer tells its features and when its crowds let them play. A probe added to
 * the server writes down the events it hears, and each test replaces the probe's play or held
 * stage to watch one side of a crowd. The fixture drives the clock by hand, so seconds and minutes
 * pass only where a test advances it. Later tests send gifts through the features and run a whole
 * demo with two rooms.
 */
#include "Server/Feature.h"
#include "Platform/Core/Clock.h"
#include "Platform/Core/MessageLoop.h"
#include "Server/Demo.h"
#include "Server/Features/Notice/NoticeFeature.h"
#include "Tests/Server/TestClient.h"

#include <gmock/gmock.h>

using namespace mavu::love;
using namespace Server;
using testing::ElementsAre;

namespace
{
// A feature that notes what it is told.
struct Probe final : Feature
{
    using Feature::Feature;

    void OnEnter(Room&, User& user) override
    {
        Note("enter", user);
        // The test counts this push at the client, which shows that a newcomer can already be
        // reached when OnEnter runs.
        m_server.Push(user, Push::ChatPrompt, {});
    }
    void OnLeave(Room&, User& user) override { Note("leave", user); }
    void OnStandUp(Room&, User& user) override { Note("stand up", user); }
    void OnStage(Room& room) override { heard.push_back("stage " + std::to_string(room.Stage())); }
    void OnCouple(Room&, User& man, User& woman) override
    {
        Note("couple " + std::to_string(man.Uid()), woman);
    }
    void Play(Crowd& crowd) override { play(crowd); }
    bool HoldsStage(Crowd& crowd) override { return crowd.room.Stage() == held; }

    void Note(const std::string& what, const User& user)
    {
        heard.push_back(what + " " + std::to_string(user.Uid()));
    }

    std::vector<std::string> heard;
    // Does nothing until a test sets it, because calling an empty std::function would throw.
    std::function<void(Crowd&)> play = [](Crowd&) {};
    // While this is empty, it equals no stage, so HoldsStage answers false.
    std::optional<DATING_STAGE> held;
};

class ServerFeatureTest : public testing::Test
{
protected:
    ServerFeatureTest() { Clock::DriveByHand(); }

    // Enters before sitting. The avatar matters to the gift test, which finds "head2" as the name
    // of giver 2.
    User& Seat(uint64_t uid, GENDER gender, int32_t seatNo)
    {
        User& user = server.AddUser(uid, std::to_string(uid), gender);
        user.profile.set_avatar("head" + std::to_string(uid));
        server.Enter(user, room);
        room.Sit(uid, seatNo);
        return user;
    }

    // Declared before the server, so it is destroyed after it.
    AsyncTask::MessageLoop loop;
    RoomServer server;
    Probe& probe = server.Add<Probe>();
    Room& room = server.AddRoom({.id = 10001, .showNo = 1, .name = "Room", .womenFirst = true});
};
} // namespace

TEST_F(ServerFeatureTest, HearsWhatHappensWhoeverDoesIt)
{
    User& host = Seat(9, GENDER_FEMALE, 0);
    for (const int32_t seatNo : {1, 2, 5, 6})
        Seat(uint64_t(seatNo), seatNo < 5 ? GENDER_FEMALE : GENDER_MALE, seatNo);
    probe.heard.clear();

    TestClient client(server, 1001);
    ASSERT_EQ(client.Enter(room), 0u);
    EXPECT_EQ(client.TakeRaw(Push::ChatPrompt).size(), 1u) << "a newcomer can be greeted";
    room.SetStage(STAGE_SELECT);
    // Only 1 and 6 choose each other. 5 chooses 2, but 2 chooses 6, so the result stage reports
    // one couple, man first: "couple 6 1".
    for (const auto& [uid, lover] : {std::pair(1, 6), {6, 1}, {5, 2}, {2, 6}})
        room.SetLover(uid, lover);
    room.SetStage(STAGE_RESULT);
    // The host's going also ends the round: "stage 0" is heard before "stand up 9" and "leave 9".
    server.Leave(host);
    Clock::Advance(30'000); // without a heartbeat
    EXPECT_THAT(probe.heard, ElementsAre("enter 1001", "stage 2", "stage 3", "couple 6 1", "stage 0",
                                         "stand up 9", "leave 9", "leave 1001"));
}

TEST_F(ServerFeatureTest, HoldsTheStageOfTheSimulatedHost)
{
    probe.held = STAGE_INTRO;
    const Crowd crowd(server, room, {});
    Clock::Advance(600'000);
    EXPECT_EQ(room.Stage(), STAGE_INTRO);
    probe.held.reset();
    // Ten minutes did not move the held stage, but one second is enough once it is released.
    Clock::Advance(1000);
    EXPECT_EQ(room.Stage(), STAGE_SELECT);
}

// The first client comes at 10 s and restarts the rhythm: 2 recurs at 12, and 3, 7 is followed by
// 13, 17 instead of 11. The second client at 15 s restarts nothing. What After(12) planned keeps
// to its own time.
TEST_F(ServerFeatureTest, KeepsTheRhythmFromTheComingOfAClient)
{
    Crowd crowd(server, room, {});
    const uint64_t start = Clock::Now64();
    std::vector<uint64_t> once, again, later;
    const auto note = [&](std::vector<uint64_t>& seconds)
    { seconds.push_back((Clock::Now64() - start) / 1000); };
    probe.play = [&](Crowd&)
    {
        if (crowd.Happens(Rhythm::At{.first = 2}))
            note(once);
        if (crowd.Happens(Rhythm::At{.first = 3, .every = 4}))
            note(again);
    };
    crowd.After(12, [&] { note(later); });
    Clock::Advance(10'000);
    TestClient first(server, 1001), second(server, 1002);
    first.Enter(room);
    Clock::Advance(5000);
    second.Enter(room);
    Clock::Advance(5000);
    EXPECT_THAT(once, ElementsAre(2, 12));
    EXPECT_THAT(again, ElementsAre(3, 7, 13, 17));
    EXPECT_THAT(later, ElementsAre(12));
}

TEST_F(ServerFeatureTest, RaisesAGuestByGiftsAndNamesTheBestGiversOfTheRow)
{
    User& guest = Seat(50, GENDER_FEMALE, 1);
    // Giver 3 comes twice, and 50 + 300 = 350 puts him above giver 4 with 300. Giver 1 with 100
    // drops out of the list of three.
    for (const auto& [uid, worth] : {std::pair(1, 100), {2, 500}, {3, 50}, {4, 300}, {3, 300}})
        server.Tell(&Feature::OnGift, room, Present{Seat(uid, GENDER_MALE, 5), guest, uint64_t(worth)});
    EXPECT_EQ(room.SeatOf(50)->dating_level_new(), 204u);
    std::vector<std::string> givers;
    for (const ContributionInfo& giver : room.Dating().female_contributors())
        givers.push_back(giver.name() + " " + std::to_string(giver.contribution()));
    EXPECT_THAT(givers, ElementsAre("head2 500", "head3 350", "head4 300"));
    EXPECT_EQ(room.Dating().male_contributors_size(), 0);

    room.Sit(50, 2);
    server.Tell(&Feature::OnGift, room, Present{*server.FindUser(1), guest, 10});
    EXPECT_EQ(room.SeatOf(50)->dating_level_new(), 101u) << "a level belongs to one stay on a seat";
}

TEST_F(ServerFeatureTest, GivesANewcomerToTheDemoAWholeDateInFiveMinutes)
{
    const Demo demo(server, 1001, false);
    Room& main = *server.FindRoomByShowNo(Demo::mainRoom);
    Room& side = *server.FindRoomByShowNo(Demo::sideRoom);
    NoticeFeature& notices = server.Get<NoticeFeature>();
    const std::string notice = notices.NoticeOf(main).content();
    EXPECT_NE(notice, "");
    for (const Room* both : {&main, &side})
        for (int seatNo = 1; seatNo <= 8; ++seatNo)
        {
            // Seat numbers index the list directly. The assertion ends the test before a missing
            // guest is dereferenced.
            const User* guest = server.FindUser(both->Dating().vip_users(seatNo).uid());
            ASSERT_TRUE(guest) << "the evening has begun";
            EXPECT_EQ(guest->profile.gender(), seatNo <= 4 ? GENDER_FEMALE : GENDER_MALE);
        }

    int couples = 0;
    // The probe hears both rooms in one list and its couple lines name no room. So they are
    // counted only when the main room's crowd plays, and the list is emptied after every call.
    probe.play = [&](Crowd& crowd)
    {
        if (&crowd.room == &main)
            couples +=
                std::ranges::count_if(probe.heard, [](auto& line) { return line.starts_with("couple"); });
        probe.heard.clear();
    };
    Clock::Advance(300'000);
    // The product is above zero only if both rows have contributors.
    EXPECT_GT(main.Dating().male_contributors_size() * main.Dating().female_contributors_size(), 0);
    EXPECT_GT(couples, 0);
    EXPECT_NE(notices.NoticeOf(main).content(), notice);
    EXPECT_EQ(notices.NoticeOf(side).content(), "");
}
