// What news of rankings and lottery costs in processor time, from the server's push to the painted window.
#include "Benchmarks/Median.h"
#include "Benchmarks/ProcessorTime.h"
#include "Benchmarks/ZRMain_old/OpenRoom.h"
#include "Platform/Gui/IQVListView.h"
#include "Tests/Fixtures/SideNews.h"

#include <benchmark/benchmark.h>

using namespace SideNews;

namespace
{
void Frame(House& house)
{
    for (int turn = 0; turn < 3; ++turn)
        house.loop.RunPending();
}

void Settle(House& house)
{
    Frame(house);
    house.RunUntil([] { return !CKZHttpDownload::IsAnyRunning(); });
    Frame(house);
}

double Tell(House& house, uint32_t push, const google::protobuf::MessageLite& message, int times = 1)
{
    const auto body = Server::ToBuffer(message);
    const double start = ProcessorTime();
    while (times--)
        house.server.Push(house.room, push, body);
    Frame(house);
    return ProcessorTime() - start;
}

// The limit for a push is 2 ms, with both lists visible; users see only one at a time. When the last user
// rises to the first place, every entry and every visible row changes.
void Ranking_PushOfOneEntry(benchmark::State& state)
{
    const auto places = uint32_t(state.range(0));
    House& house = House::Get();
    OpenRoom room(house);
    room.Window().FindByName(u"BtnCharmRanking")->Fire(QVEvent::Enter);
    Settle(house);
    for (const auto& list : room.Window().FindByName(u"GiftScreenContainer")->GetChildren())
        list->SetHidden(false);
    for (const uint32_t list : {charmList, wealthList})
        Tell(house, Push::RoomUserScore, Change(list, LongRanking(places)));
    Settle(house);
    if (room.Window().FindByName<IQVListView>(u"RankingListView")->GetItemCount() != int32_t(places))
        return state.SkipWithError("the list has not come");

    std::vector<double> stays, rises;
    uint32_t value = 10 * places;
    uint32_t round = 0;
    for (auto _ : state)
    {
        const uint32_t list = round % 2 ? charmList : wealthList;
        const uint64_t last = places - round++ / 2 % places;
        rises.push_back(Tell(house, Push::RoomUserScore, Change(list, {{last, ++value, 301}})));
        stays.push_back(Tell(house, Push::RoomUserScore, Change(list, {{last, ++value, 301}})));
    }
    state.counters["the first gets more, ms"] = Median(stays);
    state.counters["the last rises, ms"] = Median(rises);
}
BENCHMARK(Ranking_PushOfOneEntry)->Arg(20)->Arg(20'000)->Iterations(200)->Unit(benchmark::kMillisecond);

// A lottery push that is queued should cost about as much as one of an unknown type, which is dropped.
void Lottery_TenThousandPushes(benchmark::State& state)
{
    House& house = House::Get();
    OpenRoom room(house);
    Settle(house);
    std::vector<double> dropped, queued;
    for (auto _ : state)
    {
        dropped.push_back(Tell(house, Push::Lottery, Raw(3, Win("Ann", 1).body()), 10'000));
        queued.push_back(Tell(house, Push::Lottery, Win("Ann", 1), 10'000));
    }
    if (!room.Window().FindByName(u"lotteryFrame"))
        state.SkipWithError("no toast has come");
    state.counters["all of them, ms"] = Median(queued);
    state.counters["times those of no known type"] = Median(queued) / Median(dropped);
}
BENCHMARK(Lottery_TenThousandPushes)->Iterations(9)->Unit(benchmark::kMillisecond);
} // namespace
