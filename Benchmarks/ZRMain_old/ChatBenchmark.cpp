// The room's chat, from the host's conversation on. A burst of 1,000 messages beside the toolkit's text
// browser with the same lines, in processor time: the limit for "ratio" is 0.2, with one paint. And whether
// the heap stays flat over 100,000 lines of all kinds.
#include "Benchmarks/Median.h"
#include "Benchmarks/ProcessorTime.h"
#include "Benchmarks/ZRMain_old/OpenRoom.h"
#include "Benchmarks/ZRMain_old/TextBrowser.h"
#include "Platform/Gui/Listener.h"
#include "Platform/Gui/Private/Window.h"
#include "Server/Features/Chat/ChatFeature.h"
#include "Server/Features/Gift/GiftFeature.h"
#include "Server/Features/Gift/Shop.h"
#include "Server/Features/Peerage/PeerageFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/Heap.h"
#include "VUdod/Include/ZR/Core/HostEvents.h"

#include <benchmark/benchmark.h>

using namespace mavu::love;

namespace
{
constexpr uint32_t burst = 1000;

void Receive(uint32_t push, IKZBuffer* body)
{
    Util::Core::FireExtensions(&IZRSvrPush::OnSvrPush, body, push);
}

// A line by the host, a guest or somebody else in turn, so that some names have icons. With its face the line
// is 30 units long.
ComPtr<IKZBuffer> Said(House& house, uint32_t number, uint32_t face = SampleLine::face)
{
    const SampleLine line(number, 29);
    return RoomChat::Write(
        RoomChat::Line(house.room.Id(), 2000 + number % 18, line.nick, line.text + Format(u"{%u}", face)));
}

void ChatBurst(benchmark::State& state)
{
    House& house = House::Get();
    OpenRoom room(house);
    room.ShareOfACore(1500);
    const auto view = room.Window().FindByName(u"ChatViewEx");
    double paints = 0;
    QVListener listener;
    listener.OnMessage(view, QVMsg::Paint, [&](QVMessage&) { ++paints; });
    TextBrowser browser(100, view->GetSize());

    std::vector<ComPtr<IKZBuffer>> bodies;
    std::vector<SampleLine> lines;
    for (uint32_t number = 0; number < burst; ++number)
        bodies.push_back(Said(house, number)), lines.emplace_back(number, 29);
    std::vector<double> ours, theirs;
    for (auto _ : state)
    {
        ours.push_back(Milliseconds<ofThisThread>(
            [&]
            {
                for (const auto& body : bodies)
                    Receive(RoomChat::Said, body);
                house.loop.RunPending();
                QVWindow::Of(room.Window()).Picture();
            }));
        theirs.push_back(Milliseconds<ofThisThread>(
            [&]
            {
                for (const SampleLine& line : lines)
                    browser.Append(line);
                browser.Paint();
            }));
    }
    state.counters["ours ms"] = Median(ours);
    state.counters["browser ms"] = Median(theirs);
    state.counters["ratio"] = Median(ours) / Median(theirs);
    state.counters["paints"] = paints / double(state.iterations());
}
BENCHMARK(ChatBurst)->Iterations(7)->Unit(benchmark::kMillisecond);

// The first 20,000 fill the caches.
void ChatHeapOver100000Lines(benchmark::State& state)
{
    House& house = House::Get();
    OpenRoom room(house);
    room.ShareOfACore(1500);
    auto& chat = house.server.Get<Server::ChatFeature>();
    const Server::User& self = *house.server.ClientsIn(house.room).front();
    Server::User& man = *house.server.FindUser(2005);
    Server::User& woman = *house.server.FindUser(2001);
    Server::User& peer = house.server.AddUser(9001, "国王", GENDER_MALE);
    house.server.Get<Server::PeerageFeature>().SetSpent(peer, Server::PeerageFeature::PriceOf(7));
    MemberInfoListPush arrival;
    *arrival.add_add_member_list() = house.room.Record(peer);
    auto& gifts = house.server.Get<Server::GiftFeature>();
    Server::FlowerBed& flowers = house.server.Get<Server::WalletFeature>().Of(man).flowers;

    auto talk = [&, number = 0u](uint32_t count) mutable
    {
        for (; count > 0; --count, ++number)
        {
            switch (number % 20)
            {
            case 0: chat.AnnounceCouple(house.room, man, woman); break;
            case 1: Receive(Push::MemberInfoList, Server::ToBuffer(arrival)); break;
            case 2:
                flowers.SetTime(flowers.timeOfOne), gifts.Treat(man, woman, Server::Shop::flower, 1);
                break;
            case 3: chat.Prompt(self, "第" + std::to_string(number) + "条"); break;
            case 4: Receive(RoomChat::Said, Said(house, number, number / 20 % 90)); break;
            default: Receive(RoomChat::Said, Said(house, number));
            }
            if (number % 25 == 0)
                house.loop.RunPending();
        }
        room.ShareOfACore(500);
        return double(HeapInUse()) / 1024;
    };
    for (auto _ : state)
    {
        state.counters["KiB before"] = talk(20'000);
        state.counters["KiB halfway"] = talk(50'000);
        state.counters["KiB after"] = talk(50'000);
    }
}
BENCHMARK(ChatHeapOver100000Lines)->Iterations(1)->Unit(benchmark::kSecond);
} // namespace
