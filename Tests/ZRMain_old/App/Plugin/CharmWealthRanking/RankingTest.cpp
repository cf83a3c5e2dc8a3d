#include "Server/Features/Contest/ContestFeature.h"
#include "Server/Features/Gift/GiftFeature.h"
#include "Server/Features/Gift/Shop.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/ContestSteps.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/OpenWindows.h"
#include "Tests/Fixtures/SideNews.h"
#include "ZRMain_old/App/Ctrl/ZRDatingHat.h"
#include "ZRMain_old/App/Include/IZRCharmWealthRankingMgr.h"

#include <random>

using namespace SideNews;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
constexpr uint32_t getLists = Command::GetRoomUserScoreList;

class RankingMgrTest : public FeatureTest
{
protected:
    RankingMgrTest()
    {
        server.Hold(getLists);
        rankings->SetRoomID(0x1'0000'0000 + 10888);
        listener->OnCharmWealthRankingDownLoadCallBack = [this](IZRCharmWealthRankingMgr*, uint32_t)
        { ++events; };
        listener.SetEvtSrc(rankings);
    }

    void Load(const Scores& charm, const Scores& wealth)
    {
        rankings->RequestCharmWealthRankings();
        EXPECT_TRUE(server.Reply(getLists, Rankings(charm, wealth)));
        Turn();
    }
    void Tell(const mavu::love::RoomUserScorePush& push)
    {
        server.Push(Push::RoomUserScore, push);
        Turn();
    }
    // Each place as uid=value/level.
    static std::string Text(ZRRankingList list)
    {
        std::string text;
        for (uint32_t rank = 0; const auto& entry : list)
        {
            EXPECT_EQ(entry.rank, ++rank);
            text += std::to_string(entry.uid) + "=" + std::to_string(entry.value) + "/" +
                    std::to_string(entry.level) + " ";
        }
        return text;
    }
    std::string Charm() { return Text(rankings->GetCharmRankingList()); }
    std::string Wealth() { return Text(rankings->GetWealthRankingList()); }

    const ComPtr<IZRCharmWealthRankingMgr> rankings = Util::Core::GetService<IZRCharmWealthRankingMgr>();
    EventSink<IZRCharmWealthRankingMgrEvt> listener;
    int events = 0;
};

class RankingTest : public FeatureTest
{
protected:
    void PointAway(uint64_t milliseconds = 100)
    {
        person.Move(Find(u"RoomID"));
        Turn(milliseconds);
    }
    std::string TipOf(IQVElement* element)
    {
        person.Move(element);
        Turn(1000);
        return Util::Convert::Utf8FromWS(person.GetTooltip());
    }

    ContestSteps steps{hostWindow, person};
};
} // namespace

TEST_F(RankingMgrTest, SortsTheAnswerAndFollowsThePushes)
{
    Load({{1, 5, 101}, {2, 0x8000'0000, 202}, {3, 7, 303}}, {{9, 4, 909}, {3, 6}});
    EXPECT_EQ(server.Asked<mavu::love::GetRoomUserScoreListReq>(getLists).room_id(), 10888u);
    EXPECT_EQ(Charm(), "2=2147483648/202 3=7/303 1=5/101 ");
    EXPECT_EQ(Wealth(), "3=6/303 9=4/0 ") << "the hats are those of the charm list";

    Tell(Change(3, {{1, 8, 102}, {3, 7, 304}, {4, 7}}, {{2}, {77}}));
    EXPECT_EQ(Charm(), "1=8/102 3=7/304 4=7/0 ");
    EXPECT_EQ(Wealth(), "3=6/303 9=4/0 ") << "a push never touches the other list";

    auto foreign = Change(wealthList, {{1, 6, 999}});
    foreign.set_room_id(5);
    Tell(foreign);
    EXPECT_EQ(Wealth(), "3=6/303 1=6/102 9=4/0 ");
    EXPECT_TRUE(log.Contains("push for room 5 in room 10888"));

    Tell(Change(7, {{8, 100}}, {{3}}));
    EXPECT_EQ(Charm() + Wealth(), "1=8/102 3=7/304 4=7/0 3=6/303 1=6/102 9=4/0 ");
    EXPECT_EQ(events, 4);
}

TEST_F(RankingMgrTest, OrdersAsAStableSortWouldWhateverIsPushed)
{
    Load({}, {});
    std::mt19937 dice;
    Scores model;
    for (int round = 0; round < 300; ++round)
    {
        Scores changed, removed;
        for (size_t count = round % 10 ? 1 : 30; count--;)
            (dice() % 4 ? changed : removed).push_back({dice() % 60, uint32_t(dice() % 8)});
        Tell(Change(charmList, changed, removed));

        for (const Score& score : changed)
        {
            const auto old = std::ranges::find(model, score.uid, &Score::uid);
            (old == model.end() ? model.emplace_back() : *old) = score;
        }
        for (const Score& score : removed)
            std::erase_if(model, [&](const Score& each) { return each.uid == score.uid; });
        std::ranges::stable_sort(model, std::greater(), &Score::value);
        ASSERT_TRUE(std::ranges::equal(rankings->GetCharmRankingList(), model, {},
                                       &ZRCharmWealthRankingInfo::uid, &Score::uid))
            << "in round " << round;
    }
}

TEST_F(RankingMgrTest, KeepsItsListsThroughFailuresAndForgetsWhatWasAskedBeforeClearing)
{
    Load({{1, 5}}, {{2, 6}});
    for (int request = 0; request < 3; ++request)
        rankings->RequestCharmWealthRankings();
    server.Reply(getLists, "", 39001);
    server.Reply(getLists, "\xFF\xFF");
    server.Push(Push::RoomUserScore, "\xFF\xFF");
    Turn(60'000);
    EXPECT_EQ(Charm() + Wealth(), "1=5/0 2=6/0 ");
    EXPECT_GT(server.Count(getLists), 4u) << "nothing is tried again";
    while (server.Reply(getLists)) // those that have timed out
        ;

    rankings->RequestCharmWealthRankings();
    rankings->ClearRankingLists();
    EXPECT_TRUE(server.Reply(getLists, Rankings({{1, 5}}, {})));
    Turn();
    EXPECT_EQ(Charm() + Wealth(), "");
    EXPECT_EQ(events, 1);

    server.Refuse();
    rankings->RequestCharmWealthRankings();
    EXPECT_TRUE(log.Contains("RequestCharmWealthRankings Send Fail!"));
}

TEST_F(RankingMgrTest, TakesAnAnswerThatPushesHaveOvertakenAndKeepsWhatTheyTold)
{
    rankings->RequestCharmWealthRankings();
    Tell(Change(charmList, {{1, 8}, {4, 2}}, {{3}}));
    Tell(Change(charmList, {{1, 9}}));
    server.Reply(getLists, Rankings({{1, 5}, {2, 6}, {3, 7}}, {{2, 6}}));
    Turn();
    EXPECT_EQ(Charm() + Wealth(), "1=9/0 2=6/0 4=2/0 2=6/0 ");

    // Those pushes are older than the next answer.
    Load({{1, 1}}, {});
    EXPECT_EQ(Charm(), "1=1/0 ");
}

TEST_F(RankingMgrTest, KnowsOneHatUserOfEachSide)
{
    const struct
    {
        uint64_t uid;
        uint32_t level, gender;
        bool isSet;
        std::optional<ZRHatUserInfo> known;
    } calls[] = {{0, 101, 1, false, {}},        {7, 0, 2, false, {}},          {7, 101, 3, false, {}},
                 {7, 205, 2, true, {{205, 2}}}, {8, 301, 1, true, {{301, 1}}}, {7, 0, 2, true, {{0, 2}}},
                 {9, 0, 1, false, {}},          {7, 5, 0, false, {}}};
    for (const auto& call : calls)
    {
        SCOPED_TRACE(&call - calls);
        EXPECT_EQ(rankings->SetHatUser(call.uid, call.level, call.gender), call.isSet);
        EXPECT_EQ(std::exchange(events, 0), call.isSet);
        EXPECT_EQ(rankings->GetHatUserInfo(call.uid), call.known);
    }
    rankings->ClearRankingLists();
    EXPECT_EQ(rankings->GetHatUserInfo(8), (ZRHatUserInfo{301, 1}));
    rankings->SetHatUser(9, 102, 1);
    EXPECT_FALSE(rankings->GetHatUserInfo(8));
}

TEST(DatingHatTest, FollowsLevelAndGender)
{
    const std::tuple<uint32_t, uint32_t, std::u16string> cases[] = {
        {104, 1, u"boy_cap1_2"}, {110, 2, u"girl_cap1_4"}, {300, 1, u"boy_cap3_1"},  {705, 2, u"girl_cap7"},
        {705, 0, u"girl_cap7"},  {0, 1, u"boy_cap0_1"},    {1201, 1, u"boy_cap12_1"}};
    for (const auto& [level, gender, name] : cases)
        EXPECT_EQ(ZRDatingHat::GetPicture(level, gender),
                  u"platformres:App\\DatingRank\\pc_" + name + u".png");
    EXPECT_EQ(ZRDatingHat::GetPicture(0, 0), u"");
}

TEST_F(RankingTest, EveryGiftMovesRankingsAndContestAndANewDateEmptiesTheRankings)
{
    Seat(hostUid, "Host", 0);
    Server::User& ann = Seat(2001, "Ann", 1);
    Server::User& bob = Seat(2005, "Bob", 5);
    roomServer.Get<Server::WalletFeature>().Of(me).balance = 20;
    Enter();
    AwaitDownloads();
    roomServer.Get<Server::ContestFeature>().Start(serverRoom);
    steps.Give(u"2", u"1号");
    EXPECT_EQ(steps.Contest(), "5 00:03:00 0");
    EXPECT_THAT(steps.Ranking(steps.wealth), ElementsAre("Self 5"));
    EXPECT_THAT(steps.Ranking(steps.charm), ElementsAre("Ann 5"));

    roomServer.Get<Server::GiftFeature>().Treat(ann, bob, Server::Shop::balloon, 50);
    EXPECT_THAT(steps.Ranking(steps.charm), ElementsAre("Bob 400", "Ann 5"));
    EXPECT_THAT(steps.Ranking(steps.wealth), ElementsAre("Ann 400", "Self 5"));
    EXPECT_EQ(server.Count(getLists), 1u) << "the pushes did it";
    EXPECT_EQ(Util::Core::GetService<IZRCharmWealthRankingMgr>()->GetCharmRankingList()[0].level,
              serverRoom.SeatOf(2005)->dating_level_new());
    EXPECT_FALSE(IsSeen(steps.OpenList()->FindByName(u"ImgCrown")));

    const auto row = steps.Rows()->GetItemFrame(1);
    EXPECT_EQ(TipOf(row->FindByName(u"head")), "本场财富榜第2名");
    EXPECT_EQ(TipOf(row->FindByName(u"name")), "Self");
    EXPECT_EQ(TipOf(row->FindByName(u"money")), "5");
    LeavePicture("Ranking-wealth");
    person.Click(steps.Rows()->GetItemFrame(0)->FindByName(u"name"));
    Turn(200);
    const auto card = FindWindow(u"ProfileDetailWnd");
    ASSERT_TRUE(card);
    EXPECT_EQ(GuiDriver(card).GetText(u"Nick"), u"Ann");
    card->Close();

    serverRoom.SetStage(mavu::love::STAGE_INTRO);
    for (const auto& [tab, text] :
         {std::pair{steps.wealth, "本场还没有人送出礼物"}, {steps.charm, "本场还没有人上榜"}})
    {
        EXPECT_THAT(steps.Ranking(tab), IsEmpty());
        EXPECT_EQ(steps.Read(steps.OpenList(), {u"FailTip"}), text);
        EXPECT_TRUE(IsSeen(steps.OpenList()->FindByName(u"FailTip")));
        EXPECT_TRUE(IsSeen(steps.OpenList()->FindByName(u"ImgCrown")));
    }
    LeavePicture("Ranking-empty");
}

TEST_F(RankingTest, DropsDownWhileThePointerIsNearAndAsksAtMostEveryNineSeconds)
{
    Enter();
    EXPECT_FALSE(Find(u"RankingListCtrl")) << "nothing is built before it is wanted";
    EXPECT_EQ(server.Count(getLists), 0u);
    // With the low half of the clock just past 0, where "never" looks like "a moment ago".
    loop.DropTasks();
    Turn(0x1'0000'0000 - Clock::GetTickCount());

    steps.PointAt(steps.charm);
    const auto charm = steps.OpenList();
    EXPECT_EQ(server.Count(getLists), 1u);
    EXPECT_TRUE(IsSeen(Find(u"ImgLeftFocus")) && !IsSeen(Find(u"ImgRightFocus")));
    steps.PointAt(steps.wealth);
    EXPECT_TRUE(!IsSeen(Find(u"ImgLeftFocus")) && IsSeen(Find(u"ImgRightFocus")));
    EXPECT_TRUE(charm->IsHidden());

    person.Move(steps.OpenList());
    Turn(8000);
    EXPECT_TRUE(steps.OpenList());
    PointAway(0);
    EXPECT_TRUE(steps.OpenList()) << "until the next look at the pointer";
    Turn(100);
    EXPECT_FALSE(steps.OpenList() || IsSeen(Find(u"ImgRightFocus")));

    Turn(830);
    steps.PointAt(steps.charm);
    EXPECT_EQ(steps.OpenList(), charm);
    EXPECT_EQ(server.Count(getLists), 1u);
    Turn(10);
    PointAway();
    EXPECT_EQ(server.Count(getLists), 2u);
}

TEST_F(RankingTest, BuildsOnlyTheRowsInSightAndLeavesNothingToTheNextRoom)
{
    roomServer.AddRoom({.id = 10520, .showNo = 520, .name = "Side room"});
    server.Hold(getLists);
    Enter();
    steps.PointAt(steps.charm);
    server.Reply(getLists, Rankings(LongRanking(20'000), LongRanking(20'000)));
    Turn();
    const auto rows = steps.Rows();
    EXPECT_EQ(rows->GetItemCount(), 20'000);
    person.Wheel(rows, -1);
    Turn(500);
    EXPECT_GT(rows->GetScrollPos(), 0);
    rows->SetScrollPos(INT32_MAX);
    Turn();
    EXPECT_EQ(steps.Read(rows->GetItemFrame(19'999), {u"rankNo", u"name", u"money"}), "20000 U20000 10");
    const auto countRows = [](const auto& self, IQVElement* element) -> int
    {
        int count = element->GetName() == u"RankingListItem";
        for (const auto& child : element->GetChildren())
            count += self(self, child);
        return count;
    };
    EXPECT_THAT(countRows(countRows, rows), testing::AllOf(testing::Ge(6), testing::Le(10)));
    LeavePicture("Ranking-last-of-20000");

    Turn(9000);
    steps.PointAt(steps.wealth);
    Leave();
    Enter(520);
    EXPECT_TRUE(server.Reply(getLists, Rankings({{1, 5}}, {})));
    Turn();
    EXPECT_THAT(Util::Core::GetService<IZRCharmWealthRankingMgr>()->GetCharmRankingList(), IsEmpty());
    PointAway();
    steps.PointAt(steps.charm);
    EXPECT_EQ(server.Asked<mavu::love::GetRoomUserScoreListReq>(getLists).room_id(), 10520u);
}
