// What the room window costs while everybody on twelve guests' seats speaks: one frame of the waves, painted,
// and the share of one core that 60 of them take in a second. Beside it, a window in which everybody is
// silent; and eight speaking seats with and without a face on each, a new one whenever the last has gone.
#include "Benchmarks/Application.h"
#include "Benchmarks/ProcessorTime.h"
#include "Host/HostClient.h"
#include "Host/HostWindow.h"
#include "Platform/Core/Clock.h"
#include "Platform/Core/HttpDownload.h"
#include "Platform/Graphics/ScreenDpi.h"
#include "Server/Features/EmotionFace/EmotionFaceFeature.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "ZRMain_old/App/ZRSession.h"
#include "ZRMain_old/Module.h"

#include <benchmark/benchmark.h>

namespace
{
constexpr uint32_t roomId = 10888;
constexpr uint64_t firstGuest = 2001;

struct Screen
{
    explicit Screen(int64_t dpi)
    {
        StartApplication();
        Clock::DriveByHand();
        SetScreenDpi({int32_t(dpi), int32_t(dpi)});
    }
};

class Room
{
public:
    Room(int64_t dpi, int32_t seatsPerRow)
        : m_screen(dpi),
          m_there(
              m_server.AddRoom({.id = roomId, .showNo = 888, .name = "Room", .seatsPerRow = seatsPerRow})),
          m_guestsEnd(firstGuest + 2 * uint64_t(seatsPerRow))
    {
        using namespace mavu::love;
        m_server.web.Listen();
        for (int32_t seat = 1; seat <= 2 * seatsPerRow; ++seat)
        {
            const uint64_t uid = firstGuest + uint64_t(seat) - 1;
            m_server.Enter(
                m_server.AddUser(uid, "Somebody", seat > seatsPerRow ? GENDER_FEMALE : GENDER_MALE), m_there);
            m_there.Sit(uid, seat);
            m_there.SetVoice(uid, true);
        }
        m_window->Show();
        m_session->SetParentElement(m_window);
        m_session->Start(888, m_window, Make<IKZData>());
        for (int second = 0; second < 10; ++second)
            Frame(1000);
        while (CKZHttpDownload::IsAnyRunning())
            m_loop.RunPending();
    }
    ~Room()
    {
        m_session->Stop();
        Clock::Advance(1000);
    }

    void LetAllSpeak()
    {
        for (uint64_t uid = firstGuest; uid < m_guestsEnd; ++uid)
            m_host.audio->Room(roomId).av->FindUserAudio(uid)->SetState(AudioState::Speaking, 1);
    }
    void LetAllSendFaces()
    {
        for (uint64_t uid = firstGuest; uid < m_guestsEnd; ++uid)
            m_server.Get<Server::EmotionFaceFeature>().Send(*m_server.FindUser(uid), 1 + m_faces++ % 9);
    }
    bool ShowsFace() { return !m_window->FindByName(u"EmotionFace")->IsHidden(); }
    // Time goes on, and the window is painted as it is for a person.
    void Frame(uint64_t milliseconds = 16)
    {
        Clock::Advance(milliseconds);
        m_loop.RunPending();
    }

private:
    Screen m_screen;
    AsyncTask::MessageLoop m_loop;
    RoomServer m_server;
    Server::Room& m_there;
    const uint64_t m_guestsEnd;
    uint32_t m_faces = 0;
    HostClient m_host{{}, DllGetClassObject, m_server};
    const ComPtr<HostWindow> m_window = Make<HostWindow>();
    const ComPtr<ZRSession> m_session = Make<ZRSession>();
};

void Run(benchmark::State& state, bool speak)
{
    Room room(state.range(0), 6);
    if (speak)
        room.LetAllSpeak();
    // The first cycle draws the waves.
    for (int i = 0; i < 200; ++i)
        room.Frame();
    for (auto _ : state)
        room.Frame();
    using benchmark::Counter;
    state.counters["of a core at 60/s"] =
        Counter(1 / 60.0, Counter::kIsIterationInvariantRate | Counter::kInvert);
}

void EverybodySpeaks(benchmark::State& state) { Run(state, true); }
void EverybodyIsSilent(benchmark::State& state) { Run(state, false); }

// The limit is 4, at which eight faces every three seconds take 2 percent of a core. Both in turns, so that a
// busy machine slows them alike.
void FacesBesideWavesAlone(benchmark::State& state)
{
    Room room(state.range(0), 4);
    room.LetAllSpeak();
    const auto threeSeconds = [&](bool withFaces)
    {
        const double start = ProcessorTime();
        if (withFaces)
            room.LetAllSendFaces();
        for (int frame = 0; frame < 190; ++frame)
        {
            room.Frame();
            if (frame == 100 && room.ShowsFace() != withFaces)
                state.SkipWithError("the faces are not as they should be");
        }
        return ProcessorTime() - start;
    };
    threeSeconds(false);
    double waves = 0;
    double faces = 0;
    for (auto _ : state)
    {
        waves += threeSeconds(false);
        faces += threeSeconds(true);
    }
    state.counters["times the waves alone"] = faces / waves;
}
} // namespace

BENCHMARK(EverybodySpeaks)
    ->ArgName("dpi")
    ->Arg(96)
    ->Arg(144)
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(EverybodyIsSilent)->ArgName("dpi")->Arg(96)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(FacesBesideWavesAlone)
    ->ArgName("dpi")
    ->Arg(96)
    ->Arg(144)
    ->Iterations(10)
    ->Unit(benchmark::kMillisecond);
