#include "Server/Features/Contest/ContestFeature.h"
#include "Tests/Fixtures/ContestSteps.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/SideNews.h"
#include "ZRMain_old/App/Plugin/BigScreen/ZRBigScreenPlugin.h"
#include "ZRMain_old/App/Plugin/PK/ZRPKPlugin.h"

using namespace SideNews;

namespace
{
constexpr uint64_t fiveMinutes = 300'000;

class ContestTest : public FeatureTest
{
protected:
    ContestTest()
        : FeatureTest({.plugins = {PluginRow<ZRBigScreenPlugin>(ZRPluginKey::BigScreen),
                                   PluginRow<ZRPKPlugin>(ZRPluginKey::PK)}})
    {
    }

    // What is shown then.
    std::string Tell(const Contest& contest)
    {
        server.Push(Push::PkState, State(contest));
        return After(0);
    }
    std::string After(uint64_t milliseconds)
    {
        Turn(milliseconds);
        return ContestSteps{hostWindow, person}.Contest();
    }
    size_t Requests() const { return server.Count(Command::GetPkState); }
    void ExpectRequestAfter(uint64_t milliseconds)
    {
        const size_t before = Requests();
        Turn(milliseconds - 100);
        EXPECT_EQ(Requests(), before) << "before " << milliseconds;
        Turn(100);
        EXPECT_EQ(Requests(), before + 1) << "after " << milliseconds;
    }
    // The first request has been answered with "no contest".
    void EnterQuietRoom()
    {
        Enter();
        Turn(2000);
    }
};
} // namespace

TEST_F(ContestTest, CountsDownAndKeepsTheResultForFiveMinutes)
{
    EnterQuietRoom();
    EXPECT_FALSE(Find(u"PKFrame"));
    EXPECT_EQ(Tell({.own = 7, .other = 9, .seconds = 3725}), "7 01:02:05 9");
    EXPECT_EQ(After(6000), "7 01:01:59 9");
    EXPECT_EQ(Tell({.own = UINT64_MAX, .seconds = 5}), "18446744073709551615 01:01:59 0")
        << "a countdown that runs is not set again";
    EXPECT_EQ(Tell({.state = 0}), "");

    EXPECT_EQ(Tell({.seconds = 360'001}), "") << "too long to be true";
    EXPECT_EQ(Tell({.seconds = 360'000}), "0 100:00:00 0");
    EXPECT_EQ(Tell({.state = 2}), "");
    EXPECT_EQ(Tell({.state = 3}), "") << "the end of what was not seen";

    Tell({.own = 1, .other = 2, .seconds = 10});
    EXPECT_EQ(After(20'000), "1 00:00:00 2");
    EXPECT_EQ(Tell({.own = 3, .other = 4}), "3 00:01:00 4");
    EXPECT_EQ(Tell({.state = 3, .own = 99}), "3 00:00:00 4");
    EXPECT_EQ(Tell({.state = 0}), "3 00:00:00 4");
    EXPECT_EQ(After(fiveMinutes - 1), "3 00:00:00 4");
    EXPECT_EQ(After(1), "");

    // The next contest must not be hidden when the time of the last result is over.
    Tell({});
    Tell({.state = 3});
    Tell({.seconds = 400, .interval = 1000});
    EXPECT_EQ(After(fiveMinutes + 1000), "0 00:01:39 0");
}

TEST_F(ContestTest, AsksAsOftenAsTheServerSaysAndLaterAndLaterAfterFailures)
{
    server.Hold(Command::GetPkState);
    Enter();
    ExpectRequestAfter(2000);
    EXPECT_EQ(server.Asked<com::corvane::marble::love::proto::PkStateReq>(Command::GetPkState).room_id(),
              10888u);

    // The last is 1000 ms in 32 bits.
    const std::pair<uint64_t, uint64_t> intervals[] = {
        {60, 60'000}, {0, fiveMinutes}, {0x2000'0001, 24 * 3'600'000}};
    for (const auto& [interval, delay] : intervals)
    {
        server.Reply(Command::GetPkState, State({.interval = interval}));
        ExpectRequestAfter(delay);
    }
    server.Reply(Command::GetPkState, "", 39001);
    ExpectRequestAfter(1000);
    server.Close(); // it times out
    ExpectRequestAfter(4000);
    server.Reply(Command::GetPkState, "\xFF\xFF");
    ExpectRequestAfter(16'000);
    EXPECT_TRUE(log.Contains("requeset pk info parse pkg failed"));

    Tell({.interval = 1});
    server.Refuse();
    Turn(1000);
    EXPECT_TRUE(log.Contains("requestPkInfo Send Fail!"));
    server.Refuse(false);
    const size_t before = Requests();
    Turn(64'000);
    EXPECT_GT(Requests(), before);
}

TEST_F(ContestTest, AsksWhenAnotherHostComesAndShowsAHostsContestOnlyWithHer)
{
    EnterQuietRoom();
    EXPECT_EQ(Tell({.boundTo = hostUid}), "");
    Seat(hostUid, "Host", 0);
    Turn();
    Seat(2001, "Ann", 1);
    Turn();
    EXPECT_EQ(Requests(), 2u);
    EXPECT_EQ(Tell({.boundTo = hostUid}), "0 00:01:00 0");
    EXPECT_EQ(Tell({.boundTo = 2001}), "");

    serverRoom.StandUp(hostUid);
    Turn();
    EXPECT_EQ(Requests(), 2u);
    serverRoom.Sit(hostUid, 0);
    Turn();
    EXPECT_EQ(Requests(), 3u);
}

TEST_F(ContestTest, ALatecomerSeesTheServersContestToItsLastValues)
{
    auto& contests = roomServer.Get<Server::ContestFeature>();
    contests.Start(serverRoom);
    contests.RaiseRival(serverRoom, 30);
    Turn(60'000);
    EnterQuietRoom();
    EXPECT_EQ(After(0), "0 00:01:58 30");
    Turn(117'000);
    contests.RaiseRival(serverRoom, 12);
    EXPECT_EQ(After(2000), "0 00:00:00 42");
    EXPECT_EQ(After(fiveMinutes - 2000), "0 00:00:00 42");
    EXPECT_EQ(After(2000), "");
    const size_t requests = Requests();
    Turn(10 * fiveMinutes);
    EXPECT_EQ(Requests(), requests);
}
