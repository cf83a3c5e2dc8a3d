// What the lists cost in processor time, painted, beside the same for a small room or a short list. The two
// sides of each ratio take turns, so that a busy machine slows them alike.
#include "Benchmarks/Median.h"
#include "Benchmarks/ProcessorTime.h"
#include "Benchmarks/ZRMain_old/OpenRoom.h"
#include "Platform/Gui/IQVListView.h"
#include "Platform/Gui/IQVTabCtrl.h"
#include "Server/Features/Audience/AudienceFeature.h"
#include "Server/People.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Protocol/gift.pb.h"
#include "ZRMain_old/App/Plugin/WealthList/ZRWealthListCtrl.h"
#include "ZRMain_old/App/ZRSession.h"

#include <benchmark/benchmark.h>

using namespace mavu::love;

namespace
{
class Audience
{
public:
    Audience() { window->Show(); }
    ~Audience()
    {
        // The session is stopped, and its replies and downloads run out, while the window still
        // exists.
        Leave();
        window->Destroy();
    }

    // A room that holds so many people once the user is in it. The first ones are the same in every room.
    Server::Room& AddRoom(uint32_t people)
    {
        Server::Room& room = server.AddRoom({.id = people, .showNo = people, .name = "Room"});
        // The default seed gives the same throws in every room, and people * 100'000 is even, so
        // the genders alternate alike too.
        std::mt19937 dice;
        // A room of 20 takes uids from 2,000,000 and one of 20,000 from 2,000,000,000, so the two
        // do not share people. The + 1 leaves one place for the client's own user.
        for (uint64_t uid = people * 100'000ull; room.Count() + 1 < people; ++uid)
        {
            const GENDER gender = uid % 2 ? GENDER_MALE : GENDER_FEMALE;
            Server::User& user = server.AddUser(uid, "", gender);
            Server::Invent(user, gender, dice);
            server.Enter(user, room);
            if (room.Count() <= 10)
                room.SetWealthRank(user, uint32_t(room.Count()));
        }
        return room;
    }
    void Enter(const Server::Room& room)
    {
        Leave();
        session->SetParentElement(window);
        session->Start(room.ShowNo(), window, Make<IKZData>());
        house.RunUntil([this] { return bool(window->FindByName(u"RightTabCtrl")); });
        Settle();
    }
    void Leave()
    {
        // Stop is also called before the first Start, as Enter begins with Leave, and again from
        // the destructor.
        session->Stop();
        Settle();
    }

    // Looks the list up anew each time, because ShowVisitors destroys the page that held the
    // former one. Do not keep the result across that call.
    ComPtr<IQVListView> Visitors() { return window->FindByName<IQVListView>(u"VisitorListView"); }
    // The heads are in the cache from the second time on.
    double ShowVisitors()
    {
        const auto tabs = window->FindByName<IQVTabCtrl>(u"RightTabCtrl");
        if (const auto page = window->FindByName(u"VisitorListPage"))
            page->Destroy();
        // Lets the loop deal with the destruction before the measuring starts, so that it does not
        // count towards the new page.
        Frame();
        const double time = Milliseconds(
            [&]
            {
                tabs->SelectTab(1);
                Frame();
            });
        // The page has 20 rows in the small room and in the large one, so their times can be
        // compared.
        if (Visitors()->GetItemCount() != 20)
            throw std::runtime_error("the page has not come");
        Settle();
        return time;
    }
    // From the server's change to the painted list.
    double Rename(Server::Room& room, size_t row)
    {
        Server::User& user = *server.FindUser(room.List().Range(row, 1).front());
        std::vector<double> times;
        // The names run from "Name 0" to "Name 49", so each push differs from the one before, and
        // the median leaves out single slow ones.
        for (int push = 0; push < 50; ++push)
            times.push_back(Milliseconds(
                [&]
                {
                    user.profile.set_name("Name " + std::to_string(push));
                    room.TouchMember(user.Uid());
                    Frame();
                }));
        return Median(times);
    }

    // Replies and pushes arrive, and the window is painted as it is for a person.
    void Frame()
    {
        // A task can post a further one, so the loop is run three times. The number is fixed, and
        // nothing checks that the loop is empty afterwards.
        house.loop.RunPending();
        house.loop.RunPending();
        house.loop.RunPending();
    }
    void Settle()
    {
        // The first frame lets downloads start, the wait lets them end, and the second frame
        // paints what they brought.
        Frame();
        house.RunUntil([] { return !CKZHttpDownload::IsAnyRunning(); });
        Frame();
    }

    House& house = House::Get();
    RoomServer& server = house.server;
    const ComPtr<HostWindow> window = Make<HostWindow>();
    const ComPtr<ZRSession> session = Make<ZRSession>();
};

// The limit is 1.2.
void Visitors_PushInAFullRoom(benchmark::State& state)
{
    Audience audience;
    Server::Room* const rooms[] = {&audience.AddRoom(20), &audience.AddRoom(20'000)};
    std::vector<double> times[2];
    for (auto _ : state)
        for (const size_t size : {0, 1})
        {
            audience.Enter(*rooms[size]);
            audience.ShowVisitors();
            times[size].push_back(audience.Rename(*rooms[size], 3));
        }
    state.counters["in a room of 20, ms"] = Median(times[0]);
    // A median of 1.5 ms in the small room and 1.8 ms in the large one gives 1.2, just the limit.
    state.counters["times that in one of 20,000"] = Median(times[1]) / Median(times[0]);
}
BENCHMARK(Visitors_PushInAFullRoom)->Iterations(15)->Unit(benchmark::kMillisecond);

// The limit is 0.2.
void Visitors_PushForARowOutOfSight(benchmark::State& state)
{
    Audience audience;
    Server::Room& room = audience.AddRoom(20);
    audience.Enter(room);
    // The time of this showing is dropped, as the heads may not be in the cache yet.
    audience.ShowVisitors();
    std::vector<double> first, push;
    for (auto _ : state)
    {
        first.push_back(audience.ShowVisitors());
        audience.Visitors()->SetScrollPos(70);
        audience.Settle();
        push.push_back(audience.Rename(room, 18));
        // A push for a hidden row must neither scroll the list nor change its length, or the time
        // measured is that of something else.
        if (audience.Visitors()->GetItemCount() != 20 || audience.Visitors()->GetScrollPos() != 70)
            state.SkipWithError("the list is not as it was");
    }
    state.counters["first showing, ms"] = Median(first);
    state.counters["a push, times that"] = Median(push) / Median(first);
}
BENCHMARK(Visitors_PushForARowOutOfSight)->Iterations(15)->Unit(benchmark::kMillisecond);

// The limit is 2.
void Wealth_LongReply(benchmark::State& state)
{
    constexpr uint64_t firstUid = 5'000'000;
    Audience audience;
    Server::Room& room = audience.AddRoom(20);
    audience.Enter(room);
    const auto center = audience.session->GetPluginCenter();
    const auto region = center->GetRegion(ZRRegion::WealthList);

    const auto beyondParsing = [&](uint32_t count)
    {
        std::vector<Server::AudienceFeature::Wealth> ranking;
        GetWealthRankRsp reply;
        for (uint32_t place = 0; place < count; ++place)
        {
            // Wealth falls by one from place to place, from 500,000 to 490,001 with 10,000
            // entries, so no two are equal and the order is fixed.
            ranking.push_back({firstUid + place, 500'000 - place});
            UserWealth& entry = *reply.add_user_wealths();
            entry.set_uid(ranking.back().uid);
            entry.set_wealth(ranking.back().beans);
        }
        audience.server.Get<Server::AudienceFeature>().SetWealthRanking(room, ranking);
        const std::string bytes = reply.SerializeAsString();
        const double parsing = Milliseconds([&] { GetWealthRankRsp().ParseFromString(bytes); });

        // The server answers at once, and its reply waits for the loop.
        const auto old = region->GetChildren().front();
        // The old list is looked up before the new one is created, since the region's front child
        // might be another afterwards.
        const auto list = Make<ZRWealthListCtrl>();
        list->SetPlugin(center->GetPlugin(ZRPluginKey::WeathList));
        list->Create(region);
        old->Destroy();
        const double time = Milliseconds([&] { audience.Frame(); });
        if (list->FindByName<IQVListView>(u"ListScroll")->GetItemCount() != int32_t(count))
            state.SkipWithError("the list has not come");
        // What remains is the work on the reply beyond its parsing. The parsing is measured once
        // per call, so a single result can be off, and the medians are taken over 100 rounds.
        return time - parsing;
    };
    std::vector<double> few, many;
    for (auto _ : state)
    {
        few.push_back(beyondParsing(20));
        many.push_back(beyondParsing(10'000));
    }
    const auto users = Util::Core::GetService<IZRUserMgr>();
    // This comes after all the rounds, so the lookups do not weigh on the times.
    for (uint64_t uid = firstUid; uid < firstUid + 10'000; ++uid)
        state.counters["profiles asked for"].value += bool(users->GetUser(uid, false));
    state.counters["20 entries, ms"] = Median(few);
    state.counters["10,000, times that"] = Median(many) / Median(few);
}
BENCHMARK(Wealth_LongReply)->Iterations(100)->Unit(benchmark::kMillisecond);
} // namespace
