// What the hearts and the swords cost in a full room on the real clock, beside a still card: the share of one
// core (limit 0.1), their frames in a second while they move (60), and the box around all that is painted
// anew, as a share of their page (below 1).
#include "Benchmarks/Median.h"
#include "Benchmarks/ZRMain_old/OpenRoom.h"
#include "Platform/Core/Clock.h"
#include "Platform/Graphics/ScreenDpi.h"
#include "Platform/Gui/Listener.h"

#include <benchmark/benchmark.h>

namespace
{
// Notes when and where a window is painted.
class Paints
{
public:
    explicit Paints(IQVWin& window)
    {
        m_listener.OnMessage(&window, QVMsg::Paint,
                             [this](QVMessage& message) { Note(message.paint->dirty); });
    }

    // By the usual time between two frames, which the pauses do not change.
    double FramesInASecond() const { return m_gaps.empty() ? 0 : 1000 / Median(m_gaps); }
    double ShareOf(const RECT& page) const
    {
        return double(m_box.width() * m_box.height()) / (page.Width() * page.Height());
    }

private:
    void Note(const RECT& dirty)
    {
        constexpr uint64_t sameFrame = 5;
        m_box |= QRect(dirty.left, dirty.top, dirty.Width(), dirty.Height());
        const uint64_t now = Clock::Now64();
        if (now - m_last < sameFrame)
            return;
        if (m_last)
            m_gaps.push_back(double(now - m_last));
        m_last = now;
    }

    QVListener m_listener;
    QRect m_box;
    uint64_t m_last = 0;
    std::vector<double> m_gaps;
};

void OnTheBigScreen(benchmark::State& state, const char16_t* page, std::vector<int32_t> speakingSeats)
{
    House& house = House::Get();
    const auto giveTheWord = [&](bool isGiven)
    {
        house.room.SetStage(isGiven ? mavu::love::STAGE_INTRO : mavu::love::STAGE_UNSTARTED);
        for (const int32_t seatNo : speakingSeats)
            house.room.SetVoice(house.room.Dating().vip_users(seatNo).uid(), isGiven);
    };
    SetScreenDpi({int32_t(state.range(0)), int32_t(state.range(0))});
    giveTheWord(true);
    {
        OpenRoom room(house);
        // The seats have movements of their own.
        room.Window().FindByName(u"VipSeatsCtrl")->SetHidden(true);
        room.ShareOfACore(2000);
        Paints paints(room.Window());
        for (auto _ : state)
            state.counters["of a core"] = room.ShareOfACore(8000);
        state.counters["frames/s"] = paints.FramesInASecond();
        state.counters["of the page"] = paints.ShareOf(room.Window().FindByName(page)->GetScreenRect());
    }
    giveTheWord(false);
    SetScreenDpi({96, 96});
}
} // namespace

BENCHMARK_CAPTURE(OnTheBigScreen, card, u"VipInfoSubPage", {1})->Apply(AtBothDensities);
BENCHMARK_CAPTURE(OnTheBigScreen, hearts, u"DialogSubPage", {1, 5})->Apply(AtBothDensities);
BENCHMARK_CAPTURE(OnTheBigScreen, swords, u"PKSubPage", {1, 2})->Apply(AtBothDensities);
