// The message view beside the toolkit's text browser: the same lines in a window of 300 × 560, each keeping
// as many as the argument says. And whether the heap stays flat over a long evening.
#include "Benchmarks/Application.h"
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

// The step gets a number that grows.
template <class View, class Step>
void Measure(benchmark::State& state, Step step)
{
    View view(int32_t(state.range(0)));
    uint32_t number = 0;
    while (number < state.range(0))
        view.Append(SampleLine(number++));
    view.Paint();
    for (auto _ : state)
        step(view, number++);
}

template <class View>
void Append(benchmark::State& state)
{
    Measure<View>(state, [](View& view, uint32_t number) { view.Append(SampleLine(number)); });
}

template <class View>
void AppendAndPaint(benchmark::State& state)
{
    Measure<View>(state, [](View& view, uint32_t number) { view.Append(SampleLine(number)), view.Paint(); });
}

template <class View>
void NewWidthAndPaint(benchmark::State& state)
{
    Measure<View>(state, [](View& view, uint32_t number)
                  { view.SetWidth(size.cx - 1 - int32_t(number % 40)), view.Paint(); });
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

void Kept(benchmark::internal::Benchmark* each)
{
    each->ArgName("items")->Arg(100)->Unit(benchmark::kMicrosecond);
}
} // namespace

BENCHMARK(Append<OurView>)->Apply(Kept);
BENCHMARK(Append<Browser>)->Apply(Kept);
BENCHMARK(AppendAndPaint<OurView>)->Apply(Kept)->Arg(10'000);
BENCHMARK(AppendAndPaint<Browser>)->Apply(Kept);
BENCHMARK(NewWidthAndPaint<OurView>)->Apply(Kept)->Arg(10'000);
BENCHMARK(NewWidthAndPaint<Browser>)->Apply(Kept);
BENCHMARK(NewWidthAndPaint<Browser>)
    ->ArgName("items")
    ->Arg(10'000)
    ->Iterations(5)
    ->Unit(benchmark::kMicrosecond);
BENCHMARK(HeapOver100000Lines)->Iterations(1)->Unit(benchmark::kSecond);
