// The message view beside the toolkit's text browser, in turns: the same lines in a window of 300 × 560, each
// keeping as many as the argument says. How long a line in a strange script takes, and whether the heap stays
// flat over a long evening.
#include "Benchmarks/Application.h"
#include "Benchmarks/Median.h"
#include "Benchmarks/ProcessorTime.h"
#include "Benchmarks/ZRMain_old/TextBrowser.h"
#include "Platform/Core/Clock.h"
#include "Platform/Core/MessageLoop.h"
#include "Platform/Graphics/ScreenDpi.h"
#include "Platform/Gui/IQVWin.h"
#include "Platform/Gui/Private/Window.h"
#include "Tests/Fixtures/Heap.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ChatViewEx.h"

#include <benchmark/benchmark.h>

namespace
{
constexpr SIZE size{300, 560};

struct Screen
{
    Screen()
    {
        StartApplication();
        Clock::DriveByHand();
        SetScreenDpi({96, 96});
    }
};

class OurView
{
public:
    explicit OurView(int32_t kept)
    {
        m_window->Create(nullptr);
        m_window->SetSize(size.cx, size.cy);
        view.Create(m_window);
        view.SetViewRect({});
        view.SetTimerPaint(false);
        view.SetFont(u"", 10, 0, 0xFFFFFF);
        view.SetMaxItem(kept);
        m_window->Show();
    }
    ~OurView() { m_window->Destroy(); }

    // With its layout, which would otherwise wait for the paint.
    void Append(const SampleLine& line)
    {
        view.NewItem(0);
        view.AddLink({.text = line.nick}, 0x7F7F7F);
        view.AddText(u"\r");
        view.AddText(line.text);
        view.AddSysFace(SampleLine::face);
        benchmark::DoNotOptimize(view.GetScrollInfo());
    }
    void SetWidth(int32_t width) { m_window->SetSize(width, size.cy); }
    void Paint() { benchmark::DoNotOptimize(QVWindow::Of(*m_window).Picture().constBits()); }

private:
    const Screen m_screen;
    AsyncTask::MessageLoop m_loop;
    const ComPtr<IQVWin> m_window = Make<IQVStandardWin>();

public:
    CChatViewEx view;
};

struct Browser : Screen, TextBrowser
{
    explicit Browser(int32_t kept) : TextBrowser(kept, size) {}
};

template <class Step>
void Compare(benchmark::State& state, Step step)
{
    const auto kept = uint32_t(state.range(0));
    OurView ours{int32_t(kept)};
    Browser theirs{int32_t(kept)};
    std::vector<double> ourTimes, theirTimes;
    uint32_t number = 0;
    for (; number < kept; ++number)
        ours.Append(SampleLine(number)), theirs.Append(SampleLine(number));
    for (auto _ : state)
    {
        const SampleLine line(++number, 30, state.range(1));
        ourTimes.push_back(1000 * Milliseconds<ofThisThread>([&] { step(ours, line, number); }));
        theirTimes.push_back(1000 * Milliseconds<ofThisThread>([&] { step(theirs, line, number); }));
    }
    state.counters["ours us"] = Median(ourTimes);
    state.counters["browser us"] = Median(theirTimes);
    state.counters["ratio"] = Median(ourTimes) / Median(theirTimes);
}

// The limit for "ratio" is 0.1.
void Append(benchmark::State& state)
{
    Compare(state, [](auto& view, const SampleLine& line, uint32_t) { view.Append(line); });
}

// The limit for "ratio" is 0.6.
void AppendAndPaint(benchmark::State& state)
{
    Compare(state, [](auto& view, const SampleLine& line, uint32_t) { view.Append(line), view.Paint(); });
}

// The limit for "ratio" is 0.5.
void NewWidthAndPaint(benchmark::State& state)
{
    Compare(state, [](auto& view, const SampleLine&, uint32_t number)
            { view.SetWidth(size.cx - 1 - int32_t(number % 40)), view.Paint(); });
}

// Each line has a font size that was not used before. The limit is 50 ms, whatever fonts are installed.
void FirstLineInAScript(benchmark::State& state)
{
    constexpr std::u16string_view letters = u"अঅਅઅଅஅఅಅഅඅកܐޖߊไລབမაሀᎠᠠאاԱⲀ";
    OurView ours(100);
    for (auto _ : state)
    {
        std::vector<double> times;
        for (const char16_t letter : letters)
        {
            SampleLine line(0);
            line.text.assign(line.text.size(), letter);
            ours.view.SetFont(u"", 8 + int32_t(times.size()) % 15, 0, 0xFFFFFF);
            times.push_back(Milliseconds<ofThisThread>([&] { ours.Append(line), ours.Paint(); }));
        }
        state.counters["slowest ms"] = std::ranges::max(times);
        state.counters["median ms"] = Median(times);
    }
}

// Every line has an element, a link, and clusters that no line had before. The first 20,000 fill the caches.
void HeapOver100000Lines(benchmark::State& state)
{
    OurView ours(100);
    auto chat = [&, number = 0u](uint32_t lines) mutable
    {
        for (; lines > 0; --lines, ++number)
        {
            SampleLine line(number);
            line.text = {char16_t(0x4E00 + number % 20'000), char16_t(u'a' + number % 26),
                         char16_t(0x300 + number / 26 % 40), char16_t(0x300 + number / 1040 % 40),
                         char16_t(0x300 + number / 41'600)};
            ours.Append(line);
            const auto element = Make<IQVFrame>();
            element->Create(nullptr);
            element->SetSize(100, 20);
            ours.view.AddQVObjt(element);
            if (number % 5 == 0)
                ours.Paint();
        }
        return double(HeapInUse()) / 1024;
    };
    for (auto _ : state)
    {
        state.counters["KiB before"] = chat(20'000);
        state.counters["KiB after"] = chat(100'000);
    }
}

void Lines(benchmark::internal::Benchmark* each)
{
    each->ArgNames({"items", "latin"})->Args({100, false})->Args({100, true})->Iterations(1000);
}
} // namespace

BENCHMARK(Append)->Apply(Lines);
BENCHMARK(AppendAndPaint)->Apply(Lines);
BENCHMARK(NewWidthAndPaint)->Apply(Lines);
BENCHMARK(FirstLineInAScript)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(HeapOver100000Lines)->Iterations(1)->Unit(benchmark::kSecond);
