// Posting and running a task against a plain queue of functions, and a log record that nobody hears against
// an empty loop.
#include "Platform/Core/Log.h"
#include "Platform/Core/MessageLoop.h"

#include <QCoreApplication>
#include <benchmark/benchmark.h>

#include <deque>

namespace
{
void PostAndRunTasks(benchmark::State& state)
{
    // The loop of a running program: it has an application to wake it, and a timer far ahead.
    static int count = 0;
    const QCoreApplication application(count, nullptr);
    AsyncTask::MessageLoop loop;
    loop.PostDelayedTask([] {}, 3'600'000);
    uint64_t ran = 0;
    for (auto _ : state)
    {
        for (int64_t i = 0; i < state.range(0); ++i)
            loop.PostTask([&ran, i] { ran += uint64_t(i); });
        loop.RunPending();
    }
    benchmark::DoNotOptimize(ran);
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

void PlainQueueOfFunctions(benchmark::State& state)
{
    std::deque<std::function<void()>> queue;
    uint64_t ran = 0;
    for (auto _ : state)
    {
        for (int64_t i = 0; i < state.range(0); ++i)
            queue.push_back([&ran, i] { ran += uint64_t(i); });
        while (!queue.empty())
        {
            const auto task = std::move(queue.front());
            queue.pop_front();
            task();
        }
    }
    benchmark::DoNotOptimize(ran);
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

void UnheardLogRecord(benchmark::State& state)
{
    uint64_t uid = 0;
    for (auto _ : state)
    {
        Util::Log::Write(Util::Log::Information, u"Benchmark", u"uid=%I64u, name=%s", uid, u"name");
        benchmark::DoNotOptimize(++uid);
    }
}

void EmptyLoop(benchmark::State& state)
{
    uint64_t uid = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(++uid);
}
} // namespace

BENCHMARK(PostAndRunTasks)->Arg(1)->Arg(100);
BENCHMARK(PlainQueueOfFunctions)->Arg(1)->Arg(100);
BENCHMARK(UnheardLogRecord);
BENCHMARK(EmptyLoop);
