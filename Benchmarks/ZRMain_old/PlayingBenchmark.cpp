// What movies cost in a full room, with the painting of all that lies below them. Best on a display
// (Tools/desktop), where the pictures have to be handed over too.
#include "Benchmarks/Median.h"
#include "Benchmarks/ProcessorTime.h"
#include "Benchmarks/ZRMain_old/OpenRoom.h"
#include "Platform/Core/DownloadCache.h"
#include "Platform/Graphics/ScreenDpi.h"
#include "Platform/Gui/IQVFlash.h"
#include "Server/Features/Movie/MovieFeature.h"

#include <benchmark/benchmark.h>

namespace
{
// A full room with a movie player over it, at the density that is the benchmark's argument.
class Cinema
{
public:
    explicit Cinema(benchmark::State& state) : m_density(int32_t(state.range(0)))
    {
        player->Create(&room.Window());
        player->SetFillParent(true);
        Settle();
    }

    void Play(const std::u16string& movie)
    {
        player->Load(movie);
        player->Play();
        AwaitDownloads();
    }
    void Settle()
    {
        room.ShareOfACore(100);
        AwaitDownloads();
        room.ShareOfACore(1200);
    }

    House& house = House::Get();

private:
    struct Density
    {
        explicit Density(int32_t dpi) { SetScreenDpi({dpi, dpi}); }
        ~Density() { SetScreenDpi(before); }
        const SIZE before = ScreenDpi();
    };

    void AwaitDownloads()
    {
        house.RunUntil([] { return !CKZHttpDownload::IsAnyRunning(); });
    }

    const Density m_density;

public:
    OpenRoom room{house};
    const ComPtr<IQVFlash> player = Make<IQVFlash>();
};

// Reading the movie is included. The limit is a quarter of a core.
void WindowMovie(benchmark::State& state, const std::string& name)
{
    Cinema cinema(state);
    const std::string place =
        name.starts_with('/') ? cinema.house.server.web.Url(name) : "platformmisc:" + name;
    cinema.player->SetScaleMode(name.find("peerages") == name.npos ? u"" : u"noscale");
    for (auto _ : state)
    {
        cinema.Play(Util::Convert::WSFromUtf8(place) +
                    u"gift=qiche&sName=Adam&rName=Eve&count=9&man_name=Adam");
        state.counters["share of a core"] = cinema.room.ShareOfACore(3600);
    }
}
BENCHMARK_CAPTURE(WindowMovie, couple, "animation/dating/hand_effect_for_fresh.swf?")->Apply(AtBothDensities);
BENCHMARK_CAPTURE(WindowMovie, upgrade, "animation/peerages/up_to_7.swf?")->Apply(AtBothDensities);
BENCHMARK_CAPTURE(WindowMovie, gift, "/movies/Gift?")->Apply(AtBothDensities);
BENCHMARK_CAPTURE(WindowMovie, shower, "/movies/Shower?")->Apply(AtBothDensities);
BENCHMARK_CAPTURE(WindowMovie, parade, "/movies/Parade?")->Apply(AtBothDensities);
BENCHMARK_CAPTURE(WindowMovie, fireworks, "/movies/Fireworks?")->Apply(AtBothDensities);

// The limit is a tenth of a core; and nothing, while they are not seen.
void NineWings(benchmark::State& state)
{
    Cinema cinema(state);
    std::vector<Server::User*> seated;
    for (const auto& seat : cinema.house.room.Dating().vip_users())
        seated.push_back(cinema.house.server.FindUser(seat.uid()));
    const auto measure = [&](const char* name)
    {
        cinema.Settle();
        state.counters[name] = cinema.room.ShareOfACore(3000);
    };
    for (auto _ : state)
    {
        measure("without");
        for (Server::User* user : seated)
            Server::MovieFeature::GiveWings(*user);
        measure("share of a core");
        cinema.room.Window().FindByName(u"VipSeats")->SetHidden(true);
        measure("hidden");
        cinema.room.Window().FindByName(u"VipSeats")->SetHidden(false);
        cinema.room.Window().SetHidden(true);
        measure("in a hidden window");
    }
    for (Server::User* user : seated)
        user->properties.clear_property_list();
}
BENCHMARK(NineWings)->Apply(AtBothDensities);

// The most costly movies that the player still accepts. The limit for painting the whole window is the time
// of one frame.
void HostileMovie(benchmark::State& state, const std::string& things, int times)
{
    Cinema cinema(state);
    std::string content = R"(<movie size="1280,720" time="20000" turn="0:1 20000:359:even">)";
    for (int i = 0; i < times; ++i)
        content += Util::Convert::Utf8FromWS(Format(Util::Convert::WSFromUtf8(things), 20 + 6 * i));
    const std::u16string file = std::u16string(downloadCacheFolder) + u"/hostile";
    FS::WriteFile(file, content + "</movie>");
    const auto paint = [&] { return Milliseconds([&] { cinema.room.Paint(); }); };
    for (auto _ : state)
    {
        cinema.Play(file);
        state.counters["first, ms"] = paint();
        std::vector<double> frames(31);
        std::ranges::generate(frames, paint);
        state.counters["times a frame"] = Median(frames) / 33;
    }
}
BENCHMARK_CAPTURE(HostileMovie, coats,
                  R"(<picture name="glow" size="2000" copies="499" stepTurn="7" alpha="0.5"/>)", 1)
    ->Apply(AtBothDensities);
BENCHMARK_CAPTURE(HostileMovie, shrunk,
                  R"(<picture name="dusk" size="2000" scale="0.05" turn="89" copies="249"/>)", 2)
    ->Apply(AtBothDensities);
BENCHMARK_CAPTURE(HostileMovie, slivers,
                  R"(<picture name="dusk" size="720" wide="0.01" copies="499" stepX="1"/>)", 1)
    ->Apply(AtBothDensities);
BENCHMARK_CAPTURE(HostileMovie, letters,
                  R"(<text say="龘😀@龘😀@龘😀@" size="900,%d" copies="10" stepTurn="9"/>)", 48)
    ->Apply(AtBothDensities);
} // namespace
