// What holds for rankings, contest, lottery, notice, favourites and the two guides together.
#include "Platform/Core/Rects.h"
#include "Platform/Gui/IQVWebCtrl.h"
#include "Server/Features/Contest/ContestFeature.h"
#include "Server/Features/Notice/NoticeFeature.h"
#include "Tests/Fixtures/LotterySteps.h"
#include "Tests/Fixtures/NoisyServer.h"
#include "Tests/Fixtures/SideNews.h"
#include "Tests/ZRMain_old/App/Plugin/Gift/PayTest.h"
#include "VUdod_old/Protocol/activity.pb.h"

#include <google/protobuf/stubs/logging.h>

using namespace SideNews;
using Elements = std::vector<ComPtr<IQVElement>>;

namespace
{
// The visible elements, from this one down.
Elements AllIn(IQVElement* element)
{
    if (element->IsHidden())
        return {};
    Elements all{element};
    for (const auto& child : element->GetChildren())
        std::ranges::copy(AllIn(child), std::back_inserter(all));
    return all;
}

bool Meet(IQVElement* one, IQVElement* other)
{
    const RECT shared = IntersectRect(one->GetRectInWindow(), other->GetRectInWindow());
    return shared.Width() > 0 && shared.Height() > 0;
}

std::string NameOf(IQVElement* element) { return Util::Convert::Utf8FromWS(element->GetName()); }

// No text leaves the frame, or overlaps another.
void ExpectTextsInPlace(IQVElement* frame)
{
    Elements texts = AllIn(frame);
    std::erase_if(texts, [](const auto& each) { return !Query<IQVLabel>(each); });
    for (const auto& text : texts)
    {
        const RECT place = text->GetRectInWindow();
        EXPECT_EQ(IntersectRect(place, frame->GetRectInWindow()), place) << NameOf(text);
        for (const auto& other : texts)
            EXPECT_TRUE(text == other || !Meet(text, other)) << NameOf(text) << " meets " << NameOf(other);
    }
}

// The plugins of the seven features, with the big screen and the tabs that some of them need.
std::vector<ZRPluginRow> SidePlugins()
{
    using enum ZRPluginKey;
    const std::set wanted{BigScreen,          VisitorList, NewbieGuide, RoomNotice,    RoomFavorite,
                          CharmWealthRanking, Lottery,     PK,          MigrateToFlick};
    auto rows = PluginTable();
    std::erase_if(rows, [&](const ZRPluginRow& row) { return !wanted.contains(row.key); });
    EXPECT_EQ(rows.size(), wanted.size());
    return rows;
}

class SideFeaturesTest : public PayTest
{
protected:
    SideFeaturesTest() : PayTest({.plugins = SidePlugins()}) {}

    // How many timers and tasks run in a minute.
    int CountWakeUps()
    {
        AwaitDownloads(); // they would end at any time
        int count = 0;
        bool isOver = false;
        loop.PostDelayedTask([&] { isOver = true; }, 60'000);
        loop.RunUntil([&] { return ++count, isOver; });
        return count;
    }

    ContestSteps steps{hostWindow, person};
    LotterySteps lottery{hostWindow, person};
};

using SideFeaturesLookTest = ScaledFeatureTest;
INSTANTIATE_TEST_SUITE_P(At, SideFeaturesLookTest, bothDensities);
} // namespace

TEST_P(SideFeaturesLookTest, NothingCoversASeatAButtonOrAnotherFeature)
{
    const std::string longName = "Maximiliane Wilhelmina Featherstonehaugh-Cholmondeley";
    FillRoom();
    roomServer.Get<Server::NoticeFeature>().Publish(serverRoom, hostUid, longName.substr(0, 50));
    server.Hold(Command::GetActInfo);
    server.Hold(Command::GetRoomUserScoreList);
    EnterAsHost();
    serverRoom.SetStage(mavu::love::STAGE_INTRO);
    AwaitDownloads();
    // If the client hears of a recharge activity after the lottery, both have an entrance in the room.
    mavu::love::GetActInfoRsp activity;
    activity.mutable_act_info()->set_value_1(0);
    activity.mutable_act_info()->set_status(mavu::love::ACT_RUNNING);
    server.Reply(Command::GetActInfo, activity);
    Turn(3000);

    const ContestSteps steps{hostWindow, person};
    Scores scores = LongRanking(1001);
    for (Score& score : scores)
        score = {score.uid, score.value + 4'000'000'000u, score.level, longName};
    steps.PointAt(steps.charm);
    server.Reply(Command::GetRoomUserScoreList, Rankings(scores, {}));
    server.Push(Push::PkState, State({.own = UINT64_MAX, .other = UINT64_MAX, .seconds = 360'000}));
    server.Push(Push::Lottery, Win(longName, UINT32_MAX));
    server.Push(Push::Lottery, Call(longName + longName));
    Turn();
    steps.Rows()->SetScrollPos(INT32_MAX);
    LeavePicture("Side-features-all");

    const auto toast = person.Find(u"LotteryPushWindow")->FindByName(u"card");
    Elements features{toast, steps.OpenList()};
    for (const auto name : {u"PKFrame", u"HeadTitle", u"ShowLotteryImg", u"ShowChargeActivityImg",
                            u"NoticeButton", u"RoomNoticeCtrl", u"FavorRoom", u"FlyTicket"})
        features.push_back(person.Find(name));
    Elements kept = features;
    for (const auto name : {u"VipSeats", u"StageBar", u"RightTabCtrl", u"PageContainer"})
        kept.push_back(person.Find(name));
    std::ranges::copy_if(AllIn(hostWindow), std::back_inserter(kept),
                         [](const auto& each) { return bool(Query<IQVButton>(each)); });
    for (const auto& feature : features)
    {
        ASSERT_TRUE(IsSeen(feature)) << NameOf(feature);
        const Elements own = AllIn(feature);
        for (const auto& other : kept)
            EXPECT_TRUE(std::ranges::count(own, other) || !Meet(feature, other))
                << NameOf(feature) << " covers " << NameOf(other);
    }

    const auto thousandth = steps.Rows()->GetItemFrame(999);
    EXPECT_EQ(steps.Read(thousandth, {u"rankNo", u"money"}), "1000 4000000020");
    for (const auto& frame : Elements{thousandth, Find(u"PKFrame"), toast})
        ExpectTextsInPlace(frame);
    Turn(3000);
    ExpectTextsInPlace(toast);
    LeavePicture("Side-features-long-text");
    EXPECT_THAT(log.Take("QVLayout"), testing::IsEmpty());
}

TEST_F(SideFeaturesTest, AtRestNoTimerRepeatsAndThereIsNoPage)
{
    Enter();
    AwaitDownloads();
    Turn(60'000);
    EXPECT_TRUE(IsSeen(Find(u"NoticeButton")) && IsSeen(Find(u"ShowLotteryImg")));
    const int atFirst = CountWakeUps();

    // Each of the four features wakes up in turn, and comes to rest again.
    roomServer.Get<Server::ContestFeature>().Start(serverRoom, 60);
    EXPECT_GT(CountWakeUps(), atFirst + 50);
    steps.PointAt(steps.charm);
    person.Move(steps.OpenList());
    EXPECT_GT(CountWakeUps(), atFirst + 50);
    person.Move(Find(u"RoomID"));
    roomServer.Get<Server::NoticeFeature>().Publish(serverRoom, hostUid, "News");
    EXPECT_GT(CountWakeUps(), atFirst + 50);
    Click(u"NoticeButton");
    server.Push(Push::Lottery, Win("Ann", 1));
    Turn(301'000);
    const int afterwards = CountWakeUps();

    // No page may exist yet, since the first one loads the web engine.
    EXPECT_TRUE(
        std::ranges::none_of(AllIn(hostWindow), [](auto& each) { return bool(Query<IQVWebCtrl>(each)); }));
    EXPECT_THAT(ListWindows(), testing::ElementsAre("HostWnd", "MainWnd"));
    ASSERT_EQ(room->GetRoomState(), ZRRoomState::In);

    center->Uninit();
    const int withoutPlugins = CountWakeUps();
    EXPECT_EQ(atFirst, withoutPlugins);
    EXPECT_EQ(afterwards, withoutPlugins);
}

TEST_F(SideFeaturesTest, OutlastsRubbishABadLineAndLeavingAtAnyMoment)
{
    const google::protobuf::LogSilencer silence;
    SetEnv("WebViewMode=1");
    NoisyServer line{roomServer};
    server.behind = &line;
    line.only = {Command::GetRoomUserScoreList, Command::GetPkState, Command::GetUserDrawlotteryConfig};
    std::mt19937_64 dice;
    // Small, large, or at an edge.
    const auto number = [&] { return dice() % 3 ? dice() % 5 : (dice() >> dice() % 64) - dice() % 2; };
    const auto scores = [&]
    {
        Scores some(dice() % 9);
        for (Score& score : some)
            score = {number(), uint32_t(number()), uint32_t(number()),
                     std::string(dice() % 300, char(dice()))};
        return some;
    };
    const auto push = [&](uint32_t id, const google::protobuf::MessageLite& message)
    {
        std::string bytes = message.SerializeAsString();
        if (dice() % 4 == 0)
            bytes[dice() % bytes.size()] = char(dice());
        if (dice() % 8 == 0)
            bytes.resize(dice() % bytes.size());
        server.Push(id, bytes);
    };
    const std::function<void()> deeds[] = {
        [&] { push(Push::RoomUserScore, Change(uint32_t(number()), scores(), scores())); },
        [&] {
            push(Push::PkState,
                 State({uint32_t(number()), number(), number(), number(), number(), dice() % 2}));
        },
        [&]
        {
            push(Push::Lottery,
                 Win(std::string(dice() % 300, char(dice())), uint32_t(number()), uint32_t(number())));
        },
        [&] { push(Push::Lottery, Call(std::string(dice() % 3000, char(dice())))); },
        [&] { steps.PointAt(dice() % 2 ? steps.charm : steps.wealth); },
        [&] { person.Move(Find(u"RoomID")); },
        [&] { roomServer.Refuse(*std::next(line.only.begin(), long(dice() % 3)), dice() % 4 ? 0 : 39001); },
        [&] { Turn(dice() % 3000); },
        [&]
        {
            if (IsSeen(Find(u"ShowLotteryImg")))
                lottery.Open();
        }};

    const auto windows = ListWindows();
    for (size_t visit = 1; visit <= 25; ++visit)
    {
        line.noise = visit % 2 ? NoisyServer::Bad | NoisyServer::Damaged : 0;
        const size_t rankings = server.Count(Command::GetRoomUserScoreList);
        const size_t contests = server.Count(Command::GetPkState);
        const uint64_t start = Clock::Now64();
        Enter();
        if (visit % 3)
            AwaitDownloads();
        for (size_t count = dice() % 120; count--;)
            deeds[dice() % std::size(deeds)]();
        Leave();

        const uint64_t seconds = (Clock::Now64() - start) / 1000;
        EXPECT_LE(server.Count(Command::GetRoomUserScoreList) - rankings, 1 + seconds / 9 + 3)
            << "by the pointer, and when a push has overtaken an answer";
        EXPECT_LE(server.Count(Command::GetPkState) - contests, seconds);
        EXPECT_LT(server.Count(Command::GetUserDrawlotteryConfig), 4 * visit);
        ASSERT_EQ(ListWindows(), windows) << "after visit " << visit;
    }
    const size_t contests = server.Count(Command::GetPkState);
    Turn(1'000'000);
    EXPECT_EQ(server.Count(Command::GetPkState), contests);
    EXPECT_FALSE(log.Contains(host.settings.Credentials().sessionKey));
    server.Close();
    server.behind = &roomServer;
}
