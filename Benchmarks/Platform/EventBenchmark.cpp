// Firing an event against a plain loop of virtual calls over counted pointers.
#include "Platform/Core/EventSource.h"

#include <benchmark/benchmark.h>

namespace
{
struct LampEvt final : EventSet<LampEvt>
{
    static constexpr GUID iid = "{22222222-0000-0000-0000-000000000001}"_guid;
    Event<void*, uint64_t> OnChange;
};

struct Lamp final : ComClass<IEventSrcImpl<LampEvt>>
{
    void Change(uint64_t value) { Fire(&LampEvt::OnChange, nullptr, value); }
};

struct Listener
{
    Listener()
    {
        events->OnChange = [this](void*, uint64_t value) { last += value; };
    }
    uint64_t last = 0;
    EventSink<LampEvt> events;
};

struct IPlain : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{22222222-0000-0000-0000-000000000003}"_guid;
    virtual HRESULT OnChange(void*, uint64_t value) = 0;
};

struct Plain final : ComClass<IPlain>
{
    HRESULT OnChange(void*, uint64_t value) override
    {
        last += value;
        return S_OK;
    }
    uint64_t last = 0;
};

void FireEvent(benchmark::State& state)
{
    const auto lamp = Make<Lamp>();
    std::vector<std::unique_ptr<Listener>> listeners;
    for (int i = 0; i < state.range(0); ++i)
        listeners.emplace_back(std::make_unique<Listener>())->events.SetEvtSrc(lamp);
    for (auto _ : state)
        lamp->Change(7);
}

void PlainVirtualCalls(benchmark::State& state)
{
    std::vector<ComPtr<IPlain>> listeners;
    for (int i = 0; i < state.range(0); ++i)
        listeners.push_back(Make<Plain>());
    for (auto _ : state)
        for (const auto& listener : listeners)
        {
            const ComPtr<IPlain> held = listener;
            benchmark::DoNotOptimize(held->OnChange(nullptr, 7));
        }
}
} // namespace

BENCHMARK(FireEvent)->Arg(1)->Arg(20)->Arg(200);
BENCHMARK(PlainVirtualCalls)->Arg(1)->Arg(20)->Arg(200);
