// The message view beside the toolkit's text browser: the same lines in a window of 300 × 560, each keeping
// as many as the argument says. And whether the heap stays flat over a long evening.
#include "Benchmarks/Application.h"
#include "Platform/Core/Clock.h"
#include "Platform/Core/Format.h"
#include "Platform/Core/MessageLoop.h"
#include "Platform/Graphics/Private/Picture.h"
#include "Platform/Graphics/ScreenDpi.h"
#include "Platform/Gui/IQVWin.h"
#include "Platform/Gui/Private/Window.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ChatViewEx.h"

#include <QScrollBar>
#include <QTextBrowser>

#include <benchmark/benchmark.h>
#include <malloc.h>

namespace
{
constexpr SIZE size{300, 560};
constexpr int32_t stillFace = 0;

struct Screen
{
    Screen()
    {
        StartApplication();
        Clock::DriveByHand();
        SetScreenDpi({96, 96});
    }
};

// About 40 runs: a name, then two lines of text and a face.
struct Line
{
    explicit Line(uint32_t number) : nick(Format(u"月光下的人%u:", number % 50))
    {
        for (uint32_t i = 0; i < 30; ++i)
            text += char16_t(0x4E00 + (number * 31 + i * 7) % 500);
    }

    std::u16string nick, text;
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
    void Append(const Line& line)
    {
        view.NewItem(0);
        view.AddLink({.text = line.nick}, 0x7F7F7F);
        view.AddText(u"\r");
        view.AddText(line.text);
        view.AddSysFace(stillFace);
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

class Browser
{
public:
    explicit Browser(int32_t kept)
    {
        QFont font("Noto Sans CJK SC");
        font.setPixelSize(13);
        m_browser.setFont(font);
        m_browser.setFrameShape(QFrame::NoFrame);
        m_browser.document()->setMaximumBlockCount(kept);
        m_browser.document()->addResource(QTextDocument::ImageResource, QUrl("face"),
                                          Picture::Load(TFACE::PathOf(stillFace))->At({24, 24}));
        m_link.setAnchor(true);
        m_link.setAnchorHref("nick");
        m_link.setForeground(Qt::gray);
        m_link.setFontUnderline(true);
        m_browser.resize(size.cx, size.cy);
        m_browser.show();
    }

    void Append(const Line& line)
    {
        QTextCursor cursor(m_browser.document());
        cursor.movePosition(QTextCursor::End);
        cursor.beginEditBlock();
        cursor.insertBlock();
        cursor.insertText(QString::fromStdU16String(line.nick), m_link);
        cursor.insertText(QChar(QChar::LineSeparator) + QString::fromStdU16String(line.text), {});
        cursor.insertImage("face");
        cursor.endEditBlock();
        ShowEnd();
    }
    void SetWidth(int32_t width)
    {
        m_browser.resize(width, size.cy);
        ShowEnd();
    }
    void Paint() { m_browser.render(&m_picture); }

private:
    // To know its height, it finishes its layout.
    void ShowEnd() { m_browser.verticalScrollBar()->setValue(int(m_browser.document()->size().height())); }

    const Screen m_screen;
    QTextBrowser m_browser;
    QTextCharFormat m_link;
    QImage m_picture{size.cx, size.cy, QImage::Format_RGB32};
};

// The step gets a number that grows.
template <class View, class Step>
void Measure(benchmark::State& state, Step step)
{
    View view(int32_t(state.range(0)));
    uint32_t number = 0;
    while (number < state.range(0))
        view.Append(Line(number++));
    view.Paint();
    for (auto _ : state)
        step(view, number++);
}

template <class View>
void Append(benchmark::State& state)
{
    Measure<View>(state, [](View& view, uint32_t number) { view.Append(Line(number)); });
}

template <class View>
void AppendAndPaint(benchmark::State& state)
{
    Measure<View>(state, [](View& view, uint32_t number) { view.Append(Line(number)), view.Paint(); });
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
            Line line(number);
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
        return double(mallinfo2().uordblks + mallinfo2().hblkhd) / 1024;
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
