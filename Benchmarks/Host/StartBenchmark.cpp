// The whole process, from its start to the painted room, beside an empty Qt window of the same size. Both are
// watched from outside, on the screen, so this needs a display with nothing else on it:
//
//     Tools/desktop build/release/bin/HostBenchmarks --benchmark_filter=Start
//
// The limits are 2.5 for "time" and 3 for "memory". On a busy machine both programs wait, which flatters
// "time": there, compare changes by "work", the processor time of the main thread.
#include "Benchmarks/Median.h"

#include <QFile>
#include <QGuiApplication>
#include <QImage>
#include <QPixmap>
#include <QProcess>
#include <QScreen>
#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

using namespace std::chrono_literals;

namespace
{
using Time = std::chrono::steady_clock;

QImage Look(const QRect& area)
{
    return QGuiApplication::primaryScreen()
        ->grabWindow(0, area.x(), area.y(), area.width(), area.height())
        .toImage();
}

QRect Screen() { return QGuiApplication::primaryScreen()->geometry(); }

// Where two pictures differ.
QRect Difference(const QImage& a, const QImage& b)
{
    QRect area;
    for (int y = 0; y < a.height(); ++y)
        for (int x = 0; x < a.width(); ++x)
            if (a.pixel(x, y) != b.pixel(x, y))
                area |= QRect(x, y, 1, 1);
    return area;
}

// The number that follows the label in one of the system's files about a process.
double ReadNumber(const QProcess& process, const char* file, const char* label = "")
{
    QFile source(QString("/proc/%1/%2").arg(process.processId()).arg(file));
    source.open(QFile::ReadOnly);
    const QByteArray text = source.readAll();
    return std::strtod(text.mid(text.indexOf(label) + qsizetype(qstrlen(label))), nullptr);
}

class Program
{
public:
    // Starts the program once and gives it time, to learn what its finished window looks like.
    Program(const QString& name, const QStringList& arguments)
    {
        m_process.setProgram(QCoreApplication::applicationDirPath() + '/' + name);
        m_process.setArguments(arguments);
        const QImage bare = Look(Screen());
        m_process.start();
        std::this_thread::sleep_for(2s);
        place = Difference(bare, Look(Screen()));
        const QImage line = Look(TitleLine());
        for (int x = 0; x < line.width(); ++x)
            if (x == 0 || line.pixel(x, 0) != line.pixel(x - 1, 0))
                m_edges.emplace_back(x, line.pixel(x, 0));
        End();
    }

    // False when the window does not show.
    bool Measure()
    {
        const auto start = Time::now();
        m_process.start();
        while (!IsPainted() && Time::now() < start + 20s)
            std::this_thread::sleep_for(1ms);
        milliseconds.push_back(std::chrono::duration<double, std::milli>(Time::now() - start).count());
        work.push_back(ReadNumber(m_process, "schedstat"));
        megabytes.push_back(ReadNumber(m_process, "status", "VmHWM:") / 1024);
        const bool hasShown = IsPainted();
        End();
        return hasShown;
    }

    QRect place;
    std::vector<double> milliseconds;
    std::vector<double> work; // processor time of the main thread
    std::vector<double> megabytes;

private:
    // One row of pixels, through the room's name, which comes with the room. To capture more, a thousand
    // times a second, would slow down the program that is measured.
    QRect TitleLine() const { return {place.left(), place.top() + 20, place.width(), 1}; }

    // A window that still waits for its room shows few of these edges. Not all are needed, as the number of
    // people in the room may differ.
    bool IsPainted() const
    {
        const QImage line = Look(TitleLine());
        const size_t found = std::ranges::count_if(m_edges, [&](const auto& edge)
                                                   { return line.pixel(edge.first, 0) == edge.second; });
        return 3 * found > 2 * m_edges.size();
    }

    void End()
    {
        m_process.kill();
        m_process.waitForFinished();
        do
            std::this_thread::sleep_for(100ms);
        while (IsPainted());
    }

    QProcess m_process;
    std::vector<std::pair<int, QRgb>> m_edges; // where the line changes its colour, and to which
};

void Start(benchmark::State& state)
{
    if (qEnvironmentVariableIsEmpty("DISPLAY"))
        return state.SkipWithError("There is no display: start this by way of Tools/desktop.");
    int count = 1;
    char name[] = "benchmark";
    char* arguments[] = {name, nullptr};
    const QGuiApplication application(count, arguments);

    // At the first visit, the guide and the first-charge offer shade the room. No later visit looks like
    // that, so the first is not measured.
    const Program firstVisit("room", {});
    Program room("room", {});
    Program empty("empty_window",
                  {QString::number(room.place.width()), QString::number(room.place.height())});
    // Both are started by turns, so that other load on the machine slows down both.
    for (auto _ : state)
    {
        if (!room.Measure() || !empty.Measure())
            return state.SkipWithError("A window did not show.");
        state.SetIterationTime(room.milliseconds.back() / 1000);
    }
    state.counters["room ms"] = Median(room.milliseconds);
    state.counters["empty ms"] = Median(empty.milliseconds);
    state.counters["room MB"] = Median(room.megabytes);
    state.counters["empty MB"] = Median(empty.megabytes);
    state.counters["time"] = Median(room.milliseconds) / Median(empty.milliseconds);
    state.counters["work"] = Median(room.work) / Median(empty.work);
    state.counters["memory"] = Median(room.megabytes) / Median(empty.megabytes);
}
BENCHMARK(Start)->Iterations(31)->UseManualTime()->Unit(benchmark::kMillisecond);
} // namespace
