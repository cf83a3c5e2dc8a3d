#include "Platform/Core/Clock.h"
#include "Platform/Core/MessageLoop.h"
#include "Server/Demo.h"
#include "Server/Features/Lottery/LotteryFeature.h"
#include "Tests/Server/TestClient.h"
#include "VUdod_old/Protocol/gift.pb.h"
#include "VUdod_old/Protocol/pkrecordlist.pb.h"
#include "VUdod_old/Protocol/zrpush.pb.h"

#include <gmock/gmock.h>

using namespace mavu::love;
using com::corvane::marble::love::proto::PkStateRsp;

namespace
{
// A client who watches the demo's rankings, contest and lottery.
class SideFeaturesTest : public testing::Test
{
protected:
    SideFeaturesTest()
    {
        Clock::DriveByHand();
        demo.emplace(server, 1001, false);
    }
    void Enter(uint32_t showNo)
    {
        room = server.FindRoomByShowNo(showNo);
        ASSERT_EQ(client.Enter(*room), 0u);
    }
    void Watch(int seconds)
    {
        for (; seconds; --seconds)
        {
            Clock::Advance(1000);
            server.Hear(*server.FindUser(1001), room->Id());
        }
    }

    AsyncTask::MessageLoop loop;
    RoomServer server;
    std::optional<Server::Demo> demo;
    TestClient client{server, 1001};
    Server::Room* room = nullptr;
};
} // namespace

TEST_F(SideFeaturesTest, AContestOfThreeMinutesStartsInTheFirstMinuteAndComesAgain)
{
    for (const uint32_t showNo : {Server::Demo::mainRoom, Server::Demo::sideRoom})
    {
        SCOPED_TRACE(showNo);
        Enter(showNo);
        client.TakeRaw(Push::PkState);
        Watch(59);
        EXPECT_FALSE(client.TakeRaw(Push::PkState).empty());
        Watch(540);
        const auto states = client.Take<PkStateRsp>(Push::PkState);
        ASSERT_GE(states.size(), 2u);
        EXPECT_EQ(states.back().state(), 3u);
        const PkStateRsp& last = states[states.size() - 2];
        EXPECT_EQ(last.state(), 1u);
        EXPECT_EQ(last.left_time(), 0u);
        EXPECT_TRUE(last.self_value() && last.other_value());
        EXPECT_EQ(last.bind_host(), showNo == Server::Demo::sideRoom);
        EXPECT_EQ(last.host_uid(), last.bind_host() ? room->Host() : 0);

        Watch(60);
        const auto next = client.Take<PkStateRsp>(Push::PkState);
        ASSERT_FALSE(next.empty());
        EXPECT_EQ(next.front().left_time(), 180u);
        EXPECT_EQ(next.front().self_value(), 0u);
        Watch(200);
    }
}

TEST_F(SideFeaturesTest, WhatIsGivenIsReceivedInTheRankings)
{
    Enter(Server::Demo::mainRoom);
    GetRoomUserScoreListReq request;
    request.set_room_id(room->Id());
    uint64_t most = 0;
    for (int look = 0; look < 30; ++look)
    {
        Watch(10);
        GetRoomUserScoreListRsp lists;
        ASSERT_EQ(client.Ask(Command::GetRoomUserScoreList, request, &lists), 0u);
        uint64_t given = 0, received = 0;
        for (const UserScoreItem& item : lists.user_wealth_item_list())
            given += item.wealth();
        for (const UserScoreItem& item : lists.user_glamour_item_list())
            received += item.glamour();
        EXPECT_EQ(given, received);
        EXPECT_TRUE(
            std::ranges::is_sorted(lists.user_wealth_item_list(), std::greater(), &UserScoreItem::wealth));
        most = std::max(most, given);
    }
    EXPECT_GT(most, 0u);
}

TEST_F(SideFeaturesTest, SomebodyWinsEachMinuteInTheMainRoomAlone)
{
    for (const uint32_t showNo : {Server::Demo::mainRoom, Server::Demo::sideRoom})
    {
        Enter(showNo);
        Watch(300);
        const auto pushes = client.Take<RawMessagePush>(Push::Lottery);
        const bool isOpen = showNo == Server::Demo::mainRoom;
        EXPECT_EQ(std::ranges::count(pushes, 1u, &RawMessagePush::type), isOpen ? 5 : 0);
        EXPECT_EQ(std::ranges::count(pushes, 2u, &RawMessagePush::type), isOpen ? 2 : 0);
    }
    uint32_t chances = 0;
    for (const auto& prize : Server::LotteryFeature::Prizes())
        chances += prize.chance;
    EXPECT_EQ(chances, Server::LotteryFeature::lots) << "each lot wins something";
}
