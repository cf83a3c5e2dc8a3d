// How much memory the program keeps over time, on the hand-driven clock.
#include "Benchmarks/Endurance/Evening.h"
#include "Benchmarks/Endurance/Storm.h"
#include "Platform/Core/Clock.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Format.h"
#include "Platform/Core/Ini.h"
#include "Platform/Core/Text.h"
#include "Platform/Graphics/IQVImageObject.h"
#include "Platform/Gui/IQVText.h"
#include "Platform/Gui/Layout.h"
#include "Tests/Fixtures/Heap.h"
#include "Tests/Fixtures/Reach.h"
#include "Tests/Fixtures/Visits.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"

namespace
{
using Server::Demo;

double Kilobytes() { return double(HeapInUse()) / 1024; }

// The window is painted once a second, and whatever covers the room is closed. Heap use rises and falls with
// the date's movies, so this gives its lowest value in the last third of the time.
double LeastHeapAfter(WholeProgram& program, int64_t seconds)
{
    const uint64_t end = Clock::Now64() + uint64_t(seconds) * 1000;
    const uint64_t lastPart = end - uint64_t(seconds) * 1000 / 3;
    double least = INFINITY;
    program.TakeSteps(
        [&]
        {
            if (Clock::Now64() >= lastPart)
                least = std::min(least, Kilobytes());
            Reach::Modals().empty() ? program.Pass(1000) : program.TryToFreeRoom();
            return Clock::Now64() < end;
        });
    return least;
}

// The number of users for whom the client keeps an object, of about 1.5 kB each.
int64_t CountKnownPeople(const WholeProgram& program)
{
    const auto known = Util::Core::GetService<IZRUserMgr>();
    return std::ranges::count_if(program.server.Users(),
                                 [&](const auto& user) { return known->GetUser(user.first, false); });
}

// The demo's people win titles and balloons for hours, and the heap grows until everybody has some. So the
// room runs for half a day before the user comes and the measurement begins.
void LetTheDayPass(WholeProgram& program, uint32_t room)
{
    constexpr int64_t day = 12 * 3'600'000;
    program.host.Leave(u"晚上见");
    program.Pass(day);
    program.host.Open(room);
    if (!program.ClearTheWay())
        throw std::runtime_error("the room does not come back");
}

// The toolkit keeps every letter that it has drawn, for each font. It would take hours until every name has
// been on every list and seat, so all names are drawn once beforehand.
void WriteAllNames(WholeProgram& program, const OwnFolder& folder)
{
    const std::u16string file = folder.path + u"/Names.xml";
    FS::WriteFile(file, R"(<layouts><StandardWin name="Names" size="400,100">)"
                        R"(<Label name="Name" size="400,40"/></StandardWin></layouts>)");
    const auto window = Util::QV::CreateElementByXtml<IQVWin>(file + u"|Names");
    window->Show();
    const auto label = window->FindByName<IQVText>(u"Name");
    for (const auto font :
         {u"Font_11px", u"Font_12px", u"Font_13px", u"Font_14px", u"Font_16px", u"Font_18px", u"Title"})
    {
        label->SetFont(font);
        for (const auto& [uid, user] : program.server.Users())
        {
            label->SetText(Util::Convert::WSFromUtf8(user.profile.name()));
            program.Settle();
        }
    }
    window->Destroy();
}

// The same with the emoji that stand for pictures: all of them come to some 8 MB.
void DrawAllEmoji()
{
    Util::Ini::Read(Util::Convert::WSFromUtf8(FS::ReadFile(u"platformres:Emoji.ini").value_or("")),
                    [](auto folder, auto name, auto)
                    { Make<IQVImageObject>()->Load(Format(u"platformres:%s/%s.png", folder, name)); });
}

// The heap may grow by the user objects of new people. It also swings by some 100 kB with the hats, wings and
// gifts that are shown just then, so look for a trend over the hours. The web engine's share swings by a
// megabyte or so, which would hide a small leak: so this also runs with empty pages.
void EightHours(benchmark::State& state)
{
    constexpr int64_t hour = 3600;
    Clock::DriveByHand();
    const auto room = uint32_t(state.range(0));
    Evening evening(Evening::In(room), state.range(1));
    WholeProgram& program = evening.program;
    LetTheDayPass(program, room);
    WriteAllNames(program, evening.folder);
    DrawAllEmoji();
    for (auto _ : state)
    {
        const double first = LeastHeapAfter(program, hour);
        const int64_t people = CountKnownPeople(program);
        std::string growth = "kB more, hour by hour:";
        for (int32_t hours = 2; hours <= 8; ++hours)
        {
            state.counters["kB more"] = LeastHeapAfter(program, hour) - first;
            growth += ' ' + std::to_string(int64_t(state.counters["kB more"]));
        }
        state.counters["kB after an hour"] = first;
        state.counters["new people"] = double(CountKnownPeople(program) - people);
        state.SetLabel(growth);
    }
}
BENCHMARK(EightHours)
    ->ArgNames({"room", "pages"})
    ->ArgsProduct({{Demo::mainRoom, Demo::sideRoom}, {false, true}})
    ->Apply(Once);

// Movies are off, since their queue may grow. Client and server keep something for each person, and to meet
// all 20,000 takes hours. So the crowd is a hundred people, who are soon known: what grows after that comes
// from chat lines, gifts and arrivals.
void HeapInAStorm(benchmark::State& state)
{
    Clock::DriveByHand();
    Evening evening(Evening::In(Demo::mainRoom, 100), false);
    WholeProgram& program = evening.program;
    const Storm storm(program.server, *program.Room()->crowd, {.burstsPerSecond = 10, .hasMovies = false});
    for (auto _ : state)
    {
        std::string heaps = "kB, every five minutes:";
        for (int32_t part = 0; part < 12; ++part)
            heaps += ' ' + std::to_string(int64_t(LeastHeapAfter(program, 300)));
        state.SetLabel(heaps);
    }
}
BENCHMARK(HeapInAStorm)->Apply(Once);

// A visit must leave nothing behind. The first rooms are not counted: they start the module's services and
// fill the caches.
void ThousandRooms(benchmark::State& state)
{
    constexpr size_t first = 100;
    Clock::DriveByHand();
    Evening evening({}, state.range(0));
    WholeProgram& program = evening.program;
    size_t round = 0;
    while (round < first)
        VisitAndLeaveInAHurry(program, round++);
    const Leftovers before(program);
    const double heap = Kilobytes();
    for (auto _ : state)
        while (round < first + 1000)
            state.counters["rooms with all open"] += VisitAndLeaveInAHurry(program, round++);
    const Leftovers left(program);
    state.counters["objects"] = double(left.objects - before.objects);
    state.counters["windows"] = double(left.windows + left.widgets);
    state.counters["timers"] = double(left.timers);
    state.counters["page processes"] = double(left.pageProcesses);
    state.counters["kB more"] = Kilobytes() - heap;
}
BENCHMARK(ThousandRooms)->ArgName("pages")->Arg(false)->Arg(true)->Apply(Once);
} // namespace
