// What opening a full room costs, step by step, beside an empty window of the same size. An empty window
// costs next to nothing without a display, so run this on one (Tools/desktop). The heads come from the cache,
// as they do at a second visit.
#include "Benchmarks/Median.h"
#include "Benchmarks/ZRMain_old/OpenRoom.h"
#include "Tests/Fixtures/Heap.h"
#include "ZRMain_old/App/MainWnd/ZRMainWnd.h"
#include "ZRMain_old/App/ZRRoomEntry.h"

#include <benchmark/benchmark.h>

#include <chrono>

namespace
{
class EmptyWindow
{
public:
    explicit EmptyWindow(House& house)
    {
        m_window.resize(1280, 720);
        m_window.show();
        WaitForPaint(house, m_window);
    }

private:
    QWidget m_window;
};

// --- The opening

struct Cost
{
    double seconds;
    size_t heap;
};

// Opens and closes, and measures the opening alone.
template <class Window>
Cost Measure(House& house)
{
    house.loop.RunPending();
    const size_t before = HeapInUse();
    const auto start = std::chrono::steady_clock::now();
    const Window window(house);
    return {std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count(),
            HeapInUse() - before};
}

// The two take turns, so that a busy machine slows both. The limit is 3 times an empty window.
void Open(benchmark::State& state)
{
    House& house = House::Get();
    Measure<OpenRoom>(house); // fills the cache
    std::vector<double> empty, full;
    for (auto _ : state)
    {
        empty.push_back(Measure<EmptyWindow>(house).seconds);
        const Cost room = Measure<OpenRoom>(house);
        full.push_back(room.seconds);
        state.SetIterationTime(room.seconds);
        state.counters["heap"] = benchmark::Counter(double(room.heap), {}, benchmark::Counter::kIs1024);
    }
    state.counters["empty window, ms"] = Median(empty) * 1000;
    state.counters["times an empty window"] = Median(full) / Median(empty);
    state.SetLabel(QGuiApplication::platformName() == "offscreen" ? "no display: the ratio says nothing"
                                                                  : "");
}
BENCHMARK(Open)->Iterations(60)->UseManualTime()->Unit(benchmark::kMillisecond);

// --- The steps of the opening

void Step_Entry(benchmark::State& state)
{
    House& house = House::Get();
    for (auto _ : state)
    {
        const auto entry = Make<ZRRoomEntry>();
        const auto startValues = Make<IKZData>();
        entry->SetParams(startValues);
        entry->Init(showNo);
        entry->Enter();
        house.RunUntil([&] { return entry->GetRoom()->GetRoomState() == ZRRoomState::In; });
        state.PauseTiming();
        entry->Exit();
        house.RunUntil([&] { return entry->GetRoom()->GetRoomState() == ZRRoomState::Out; });
        state.ResumeTiming();
    }
}
BENCHMARK(Step_Entry)->Unit(benchmark::kMillisecond);

void Step_Layout(benchmark::State& state)
{
    House::Get();
    for (auto _ : state)
    {
        const auto window = Make<ZRMainWnd>();
        window->Create(nullptr, nullptr);
        window->Destroy();
    }
}
BENCHMARK(Step_Layout)->Unit(benchmark::kMillisecond);

void Step_Plugins(benchmark::State& state)
{
    OpenRoom room(House::Get());
    for (auto _ : state)
        room.RebuildPlugins();
}
BENCHMARK(Step_Plugins)->Unit(benchmark::kMillisecond);

void Step_Paint(benchmark::State& state)
{
    OpenRoom room(House::Get());
    for (auto _ : state)
        room.Paint();
}
BENCHMARK(Step_Paint)->Unit(benchmark::kMillisecond);
} // namespace
