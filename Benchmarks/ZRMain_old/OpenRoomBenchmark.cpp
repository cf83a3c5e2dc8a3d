// What opening a full room costs, step by step, and what an open one costs while nothing happens, beside an
// empty window of the same size. That costs next to nothing without a display, so run this on one
// (Tools/desktop). The heads come from the cache, as they do at a second visit.
#include "Host/HostClient.h"
#include "Host/HostWindow.h"
#include "Platform/Core/HttpDownload.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVLabel.h"
#include "Tests/Fixtures/StillCrowd.h"
#include "Tests/Platform/OwnFolder.h"
#include "ZRMain_old/App/Include/IZRPluginCenter.h"
#include "ZRMain_old/App/Include/IZRSession.h"
#include "ZRMain_old/App/MainWnd/ZRMainWnd.h"
#include "ZRMain_old/App/ZRRoomEntry.h"
#include "ZRMain_old/Module.h"

#include <QApplication>
#include <QWidget>
#include <benchmark/benchmark.h>

#include <chrono>
#include <malloc.h>
#include <sys/resource.h>

namespace
{
constexpr uint32_t showNo = 888;

// What stands before a room opens; it lives as long as the process.
struct House
{
    static House& Get()
    {
        static int count = 1;
        static char name[] = "benchmark";
        static char* arguments[] = {name, nullptr};
        if (qEnvironmentVariableIsEmpty("DISPLAY"))
            qputenv("QT_QPA_PLATFORM", "offscreen");
        static const auto* const application = new QApplication(count, arguments);
        static const OwnFolder folder;
        static auto* const house = application ? new House : nullptr;
        return *house;
    }

    House()
    {
        BringStillCrowd(server, room);
        for (int32_t seatNo = 1; seatNo <= 8; seatNo += 2)
            room.SetLevel(room.Dating().vip_users(seatNo).uid(), 100 * uint32_t(seatNo) + 1);
        server.web.Listen();
        KZSetString(u"URL_Server", u"platform", Util::Convert::WSFromUtf8(server.web.Url()));
    }

    void RunUntil(const std::function<bool()>& done)
    {
        while (!done())
            loop.RunPending();
    }

    AsyncTask::MessageLoop loop;
    RoomServer server;
    Server::Room& room = server.AddRoom({.id = 10888, .showNo = showNo, .name = "Room", .womenFirst = true});
    HostClient host{{}, DllGetClassObject, server};
};

// Turns until the widget has been painted anew.
void WaitForPaint(House& house, QWidget& widget)
{
    struct Watch : QObject
    {
        bool eventFilter(QObject*, QEvent* event) override
        {
            isPainted = isPainted || event->type() == QEvent::Paint;
            return false;
        }
        bool isPainted = false;
    } watch;
    widget.installEventFilter(&watch);
    widget.update();
    house.RunUntil([&] { return watch.isPainted; });
}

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

class OpenRoom
{
public:
    explicit OpenRoom(House& house) : m_house(house)
    {
        m_window->Show();
        m_session->SetParentElement(m_window);
        m_session->Start(showNo, m_window, Make<IKZData>());
        house.RunUntil([this] { return IsFull(); });
        Paint();
    }
    ~OpenRoom()
    {
        m_house.RunUntil([] { return !CKZHttpDownload::IsAnyRunning(); });
        m_session->Stop();
        m_window->Destroy();
        m_house.RunUntil([this] { return m_session->GetRoom()->GetRoomState() == ZRRoomState::Out; });
        m_house.loop.RunPending();
    }

    void Paint()
    {
        m_window->Redraw();
        WaitForPaint(m_house, *QWidget::find(WId(m_window->GetHandle())));
    }
    void RebuildPlugins()
    {
        const auto center = m_session->GetPluginCenter();
        center->Uninit();
        center->Init(m_session->GetRoom(), m_session->GetMainWnd(), m_window);
    }

private:
    // The last guest and the first who waits are shown by name.
    bool IsFull() const
    {
        return std::ranges::all_of(std::array{u"seat_1_3", u"WaitingListItem"},
                                   [this](const char16_t* place)
                                   {
                                       const auto element = m_window->FindByName(place);
                                       return element &&
                                              !element->FindByName<IQVLabel>(u"name")->GetText().empty();
                                   });
    }

    House& m_house;
    const ComPtr<HostWindow> m_window = Make<HostWindow>();
    const ComPtr<IZRSession> m_session =
        Util::Core::CreateObject<IZRSession>("{C7DB093B-462D-40F6-B776-B9A0FA9178D3}"_guid);
};

// --- An open room in which nothing happens, with its heartbeats

void Idle(benchmark::State& state)
{
    House& house = House::Get();
    const OpenRoom room(house);
    house.RunUntil([] { return !CKZHttpDownload::IsAnyRunning(); });
    const auto processorTime = []
    {
        rusage usage;
        getrusage(RUSAGE_SELF, &usage);
        return usage.ru_utime.tv_sec + usage.ru_stime.tv_sec +
               1e-6 * double(usage.ru_utime.tv_usec + usage.ru_stime.tv_usec);
    };
    constexpr int64_t seconds = 20;
    for (auto _ : state)
    {
        const double before = processorTime();
        bool isOver = false;
        house.loop.PostDelayedTask([&] { isOver = true; }, seconds * 1000);
        house.loop.RunUntil([&] { return isOver; });
        state.counters["share of a core"] = (processorTime() - before) / seconds;
    }
}
// First, so that nothing is left over from other measurements.
BENCHMARK(Idle)->Iterations(1)->Unit(benchmark::kSecond);
// --- The opening

size_t HeapInUse()
{
    const auto heap = mallinfo2();
    return heap.uordblks + heap.hblkhd;
}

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

double Median(std::vector<double> values)
{
    std::ranges::sort(values);
    return values[values.size() / 2];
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
