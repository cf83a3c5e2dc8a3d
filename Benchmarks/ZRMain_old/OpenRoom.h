#pragma once

#include "Benchmarks/Application.h"
#include "Benchmarks/ProcessorTime.h"
#include "Host/HostClient.h"
#include "Host/HostWindow.h"
#include "Platform/Core/HttpDownload.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVLabel.h"
#include "Tests/Fixtures/StillCrowd.h"
#include "Tests/Platform/OwnFolder.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "ZRMain_old/App/Include/IZRPluginCenter.h"
#include "ZRMain_old/App/Include/IZRSession.h"
#include "ZRMain_old/Module.h"

#include <QWidget>

#include <benchmark/benchmark.h>

inline constexpr uint32_t showNo = 888;

// What must exist before a room opens: the server with its people, and the host. It lives as long as the
// process.
struct House
{
    static House& Get()
    {
        StartApplication(!qEnvironmentVariableIsEmpty("DISPLAY"));
        static const OwnFolder folder;
        static auto* const house = new House;
        return *house;
    }

    House()
    {
        BringStillCrowd(server, room);
        // Hats that stand still: those from level 400 on are movies.
        for (int32_t seatNo = 1; seatNo <= 8; seatNo += 2)
            room.SetLevel(room.Dating().vip_users(seatNo).uid(), 101 + 100 * uint32_t(seatNo % 3));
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

// Once at 100 and once at 150 percent; the benchmark's argument is the density.
inline void AtBothDensities(benchmark::internal::Benchmark* benchmark)
{
    benchmark->ArgName("dpi")->Arg(96)->Arg(144)->Iterations(1)->Unit(benchmark::kSecond);
}

// Turns until the widget has been painted anew.
inline void WaitForPaint(House& house, QWidget& widget)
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

// A full room in its window, on the real clock.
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
    IZRPluginCenter& Center() const { return *m_session->GetPluginCenter(); }
    IQVWin& Window() const { return *m_window; }
    // How much of one core the process takes while it is left to itself for so long: 1 is all of it.
    double ShareOfACore(int64_t milliseconds)
    {
        const double before = ProcessorTime();
        bool isOver = false;
        m_house.loop.PostDelayedTask([&] { isOver = true; }, milliseconds);
        m_house.loop.RunUntil([&] { return isOver; });
        return (ProcessorTime() - before) / double(milliseconds);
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
