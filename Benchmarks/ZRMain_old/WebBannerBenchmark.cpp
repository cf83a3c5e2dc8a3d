// What a room in which nothing moves costs with the server's banner in it, the web engine's processes
// included, beside the same room before the banner came. The limit is 0.01 of a core.
#include "Benchmarks/ZRMain_old/OpenRoom.h"
#include "Server/Features/Activity/ActivityFeature.h"
#include "Tests/Fixtures/PageProcesses.h"

#include <benchmark/benchmark.h>

namespace
{
void IdleWithBanner(benchmark::State& state)
{
    constexpr int64_t settling = 10;
    constexpr int64_t measuring = 20;
    House& house = House::Get();
    // Guests have no hats here, since a hat may be a movie that never ends.
    for (const auto& seat : house.room.Dating().vip_users())
        house.room.SetLevel(seat.uid(), 0);
    OpenRoom room(house);
    const auto measure = [&]
    {
        room.ShareOfACore(settling * 1000);
        const double before = PageProcesses::ProcessorTime();
        const double own = room.ShareOfACore(measuring * 1000);
        return own + (PageProcesses::ProcessorTime() - before) / (measuring * 1000);
    };
    for (auto _ : state)
    {
        state.counters["of a core, before"] = measure();
        house.server.Register(house.host.settings.uid, house.host.settings.Credentials());
        house.server.Get<Server::ActivityFeature>().Announce(house.room, "Banner.json");
        state.counters["of a core"] = measure();
        state.counters["pages"] = double(PageProcesses::CountRenderers());
    }
}
BENCHMARK(IdleWithBanner)->Iterations(1)->Unit(benchmark::kSecond);
} // namespace
