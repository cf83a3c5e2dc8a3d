// What the program costs, in processor time. The simulated server's share is in it, and so is that of the web
// pages' processes.
#include "Benchmarks/Endurance/Evening.h"
#include "Benchmarks/Endurance/Storm.h"
#include "Benchmarks/ProcessorTime.h"
#include "Platform/Core/Clock.h"
#include "Platform/Gui/IQVRichEdit.h"
#include "Tests/Fixtures/GuiDriver.h"
#include "Tests/Fixtures/PageProcesses.h"
#include "Tests/Fixtures/Reach.h"
#include "Tests/Fixtures/StillCrowd.h"

#include <QApplication>
#include <QPaintEvent>
#include <QWidget>

namespace
{
using Server::Demo;

double PercentOfACore(WholeProgram& program, int64_t milliseconds)
{
    const double pages = PageProcesses::ProcessorTime();
    const double own = Milliseconds([&] { program.Pass(milliseconds); });
    return 100 * (own + std::max(0.0, PageProcesses::ProcessorTime() - pages)) / double(milliseconds);
}

QWidget& SurfaceOf(WholeProgram& program) { return *QWidget::find(WId(program.window->GetHandle())); }

// --- Rooms as they usually are

// A whole round of the date, from one stage until the same comes again. The limit is 8.
void LivingRoom(benchmark::State& state)
{
    constexpr int64_t slice = 250;
    Evening evening;
    const Server::Room& room = *evening.program.Room();
    // Processor time and time that passes, in milliseconds: [1] while a window movie plays, [0] otherwise.
    double work[2] = {}, time[2] = {};
    const double pages = PageProcesses::ProcessorTime();
    int32_t changes = 0;
    for (auto _ : state)
        while (changes <= mavu::love::DATING_STAGE_ARRAYSIZE)
        {
            const auto stage = room.Stage();
            const uint64_t start = Clock::Now64();
            const bool played = evening.PlaysAWindowMovie();
            const double taken = Milliseconds([&] { evening.program.Pass(slice); });
            const bool plays = played || evening.PlaysAWindowMovie();
            work[plays] += taken;
            time[plays] += double(Clock::Now64() - start);
            changes += room.Stage() != stage;
        }
    const double ofPages = std::max(0.0, PageProcesses::ProcessorTime() - pages) / (time[false] + time[true]);
    state.counters["percent of a core"] = 100 * (work[false] / time[false] + ofPages);
    state.counters["with a movie"] = 100 * (work[true] / time[true] + ofPages);
    state.counters["percent of the time with a movie"] = 100 * time[true] / (time[false] + time[true]);
}
BENCHMARK(LivingRoom)->Apply(Once);

// Thirty people who do nothing, the heartbeats, and the demo's two crowds next door. The limit is 1.
void QuietRoom(benchmark::State& state)
{
    Evening evening;
    WholeProgram& program = evening.program;
    Server::Room& room =
        program.server.AddRoom({.id = 10001, .showNo = 1, .name = "Room", .womenFirst = true});
    BringStillCrowd(program.server, room);
    program.host.Open(room.ShowNo());
    program.ClearTheWay();
    for (auto _ : state)
        state.counters["percent of a core"] = PercentOfACore(program, 30'000);
}
BENCHMARK(QuietRoom)->Apply(Once);

// With gifts, movies and a couple that nobody sees. The limit is 1.
void MinimisedRoom(benchmark::State& state)
{
    if (QGuiApplication::platformName() == "offscreen")
        return state.SkipWithError("There is no display: start this by way of Tools/desktop.");
    Evening evening(Evening::In(uint32_t(state.range(0))));
    WholeProgram& program = evening.program;
    // The side room's banner has come by then.
    program.Pass(25'000);
    program.ClearTheWay();
    program.window->Minimize();
    program.Pass(2000);
    for (auto _ : state)
        state.counters["percent of a core"] = PercentOfACore(program, 120'000);
}
BENCHMARK(MinimisedRoom)->ArgName("room")->Arg(Demo::mainRoom)->Arg(Demo::sideRoom)->Apply(Once);

// --- The storm

// Types into the room's field, and looks whether the window's next frame has it.
class Typist final : public QObject
{
public:
    explicit Typist(WholeProgram& program) : m_hand(program.window)
    {
        for (const auto& element : Reach::Elements(*program.window))
            if (Query<IQVRichEdit>(element))
                m_field = element;
        if (!m_field)
            throw std::runtime_error("the room has no field to type into");
        m_field->SetFocus();
        SurfaceOf(program).installEventFilter(this);
        m_timer.SetInterval(110);
    }

    size_t keys = 0;
    size_t lateKeys = 0;
    // The time from each key until its frame is begun.
    std::vector<double> waits;

private:
    void Type()
    {
        constexpr uint32_t backspace = 8;
        m_typedAt = ProcessorTime<ofThisThread>();
        m_frames = 0;
        ++keys % 2 ? m_hand.Type(u"a") : m_hand.Key(backspace);
        lateKeys += m_field->HasFocus() ? 0 : 1;
    }

    bool eventFilter(QObject*, QEvent* event) override
    {
        if (!m_typedAt)
            return false;
        if (event->type() == QEvent::UpdateRequest)
            lateKeys += ++m_frames == 2;
        if (event->type() != QEvent::Paint)
            return false;
        // A frame may paint the window in several parts.
        const RECT caret = m_hand.GetCaret();
        const QRect place(caret.left, caret.top, caret.Width(), caret.Height());
        if (static_cast<QPaintEvent*>(event)->region().intersects(place))
            waits.push_back(ProcessorTime<ofThisThread>() - *std::exchange(m_typedAt, std::nullopt));
        return false;
    }

    GuiDriver m_hand;
    ComPtr<IQVElement> m_field;
    std::optional<double> m_typedAt;
    uint32_t m_frames = 0; // begun since then
    CKZTimerCallbackPtr m_timer{[this](uint32_t) { Type(); }};
};

double Percentile(std::vector<double> values, size_t percent)
{
    std::ranges::sort(values);
    return values.empty() ? NAN : values[(values.size() - 1) * percent / 100];
}

// The limits are 16 ms for 99 of 100 turns, and no late key. Turns in which next to nothing is done are not
// counted, or they would flatter the rest. The longest is the one that starts the web engine.
void TurnsInAStorm(benchmark::State& state)
{
    constexpr double nothing = 0.1;
    Evening evening(Evening::In(Demo::mainRoom, Storm::people));
    WholeProgram& program = evening.program;
    std::vector<double> turns;
    size_t withMovie = 0;
    for (auto _ : state)
    {
        const Storm storm(program.server, *program.Room()->crowd,
                          {.burstsPerSecond = uint32_t(state.range(0))});
        Typist typist(program);
        const double start = ProcessorTime();
        while (storm.CountSeconds() < 40)
        {
            const double began = ProcessorTime<ofThisThread>();
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
            QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
            if (const double taken = ProcessorTime<ofThisThread>() - began; taken > nothing)
            {
                turns.push_back(taken);
                withMovie += evening.PlaysAWindowMovie();
            }
        }
        state.counters["percent of a core"] = (ProcessorTime() - start) / 10 / double(storm.CountSeconds());
        state.counters["keys"] = double(typist.keys);
        state.counters["late keys"] = double(typist.lateKeys);
        state.counters["key to frame, 99 of 100, ms"] = Percentile(typist.waits, 99);
    }
    state.counters["turns"] = double(turns.size());
    state.counters["turn, 99 of 100, ms"] = Percentile(turns, 99);
    state.counters["turn, longest, ms"] = Percentile(turns, 100);
    state.counters["percent with a movie"] = 100 * double(withMovie) / double(turns.size());
}
BENCHMARK(TurnsInAStorm)->ArgName("burstsPerSecond")->Arg(50)->Arg(10)->Apply(Once);
} // namespace
