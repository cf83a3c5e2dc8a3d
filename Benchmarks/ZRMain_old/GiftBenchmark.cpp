// What the gifts' pop-up costs with a hundred gifts in a full room, beside the building of its bare elements
// (at most twice that); and what the service takes for a push, beside the parsing of its bytes (at most three
// times). The two of a pair take turns, and the time is this thread's, so a busy machine changes little.
#include "Benchmarks/ProcessorTime.h"
#include "Benchmarks/ZRMain_old/OpenRoom.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/Layout.h"
#include "Server/Features/Gift/Shop.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "ZRMain_old/App/Plugin/Gift/ZRGift.h"

#include <benchmark/benchmark.h>

namespace
{
constexpr uint32_t giftCount = 100;

// A hundred gifts, as the server has fewer. Each has a picture of its own to download, and none has a
// built-in one.
class HundredGifts : public ZRGift_old
{
public:
    bool RequestGiftList() override
    {
        std::vector<ZRGiftInfo> list;
        for (uint32_t id = 100; id < 100 + giftCount; ++id)
        {
            const auto& article = Server::Shop::Articles()[id % Server::Shop::Articles().size()];
            list.push_back(
                {.giftId = id,
                 .name = Util::Convert::WSFromUtf8(article.name),
                 .picUrl = Format(u"%s/gift/picture/%u?%u", House::Get().server.web.Url(), article.id, id),
                 .price = int32_t(id),
                 .stock = id % 3});
        }
        House::Get().loop.PostTask([self = ComPtr<HundredGifts>(this), list]
                                   { self->Fire(&IZRGiftEvt::OnGetGiftList, list, 100); });
        return true;
    }
};

ComPtr<IQVElement> BuildBareElements(IQVElement* parent)
{
    const auto build = [](std::u16string_view node, IQVElement* into)
    { return Util::QV::CreateElementByXtml(u"platformxtml_old:Gift.xml|" + std::u16string(node), into); };
    const auto panel = build(u"SelectPanel", parent);
    const auto list = panel->FindByName(u"GiftList");
    list->BeginUpdate();
    build(u"StockFrame", list);
    for (uint32_t i = 0; i < giftCount; ++i)
        build(u"GiftListItem", list);
    list->EndUpdate();
    return panel;
}

// Each turn is a new room, whose first opening finds no picture read.
void GiftPopup(benchmark::State& state)
{
    House& house = House::Get();
    const auto usual = Util::Core::GetService<IZRGift>();
    house.host.platform->AddService(IZRGift::iid, Query<IZRGift>(Make<HundredGifts>()));
    double first = 0, pictures = 0, second = 0, building = 0, downloads = 0;
    for (auto _ : state)
    {
        OpenRoom room(house);
        const auto button = room.Window().FindByName(u"GiftCtrl")->FindByName<IQVPushButton>(u"Gift");
        const auto push = [&]
        {
            button->SetPushed(!button->IsPushed());
            button->Fire(QVEvent::PushedChange);
        };
        house.RunUntil([] { return !CKZHttpDownload::IsAnyRunning(); });

        ComPtr<IQVElement> bare;
        const auto parent = room.Window().FindByName(u"MainFrame");
        building += Milliseconds<ofThisThread>([&] { bare = BuildBareElements(parent); });
        bare->Destroy();

        first += Milliseconds<ofThisThread>(push);
        if (room.Window().FindByName(u"GiftList")->GetChildren().size() != giftCount + 1)
            state.SkipWithError("the page is not full");
        pictures += Milliseconds<ofThisThread>([&] { room.ShareOfACore(500); });
        push();

        second += Milliseconds<ofThisThread>(push);
        downloads += CKZHttpDownload::IsAnyRunning();
        house.loop.RunPending();
        downloads += CKZHttpDownload::IsAnyRunning();
    }
    state.counters["bare elements, ms"] = building / double(state.iterations());
    state.counters["first opening, times that"] = first / building;
    state.counters["second opening, times that"] = second / building;
    state.counters["painting and pictures after the first, ms"] = pictures / double(state.iterations());
    state.counters["later downloads"] = downloads;
    house.host.platform->AddService(IZRGift::iid, usual);
}
BENCHMARK(GiftPopup)->Iterations(20)->Unit(benchmark::kMillisecond);

void GiftPush(benchmark::State& state)
{
    House& house = House::Get();
    // With the server's gifts and movies, and one listener.
    const auto gifts = Make<ZRGift_old>();
    ComPtr<IZRSvrPush> receiver;
    for (const KZExtension& extension : Util::Core::GetExtensionPoint(IZRSvrPush::iid)->Extensions().All())
        receiver = Query<IZRSvrPush>(extension.object);
    gifts->RequestGiftList();
    gifts->RequestGiftConfig();
    house.RunUntil([&] { return !gifts->GetGiftWordConfig().empty() && !CKZHttpDownload::IsAnyRunning(); });
    EventSink<IZRGiftEvt> events;
    int64_t heard = 0;
    events->OnPushGift = [&](const ZRPushedGift& gift) { heard += !gift.picUrl.empty(); };
    events.SetEvtSrc(Query<IZRGift>(gifts));

    mavu::love::SendGiftPush push;
    mavu::love::SendGiftReq& record = *push.mutable_send_gift_req();
    record.set_room_id(house.room.Id());
    record.set_uid(4001);
    record.set_to_uid(2001);
    record.set_sender("不加糖的骑士");
    record.set_receiver("宋雨桐");
    record.set_gift_id(Server::Shop::candy);
    record.set_number(10);
    record.set_openid("");
    record.set_openkey("");
    record.set_appid(0);
    *push.mutable_to_user_info() = house.server.FindUser(2001)->Numbers();
    const std::string bytes = push.SerializeAsString();
    const auto body = Make<IKZBuffer>(bytes);

    constexpr int64_t batch = 2000;
    double handling = 0, parsing = 0;
    for (auto _ : state)
    {
        handling += Milliseconds<ofThisThread>(
            [&]
            {
                for (int64_t i = 0; i < batch; ++i)
                    receiver->OnSvrPush(body, Push::SendGift);
            });
        parsing += Milliseconds<ofThisThread>(
            [&]
            {
                for (int64_t i = 0; i < batch; ++i)
                    benchmark::DoNotOptimize(mavu::love::SendGiftPush().ParseFromString(bytes));
            });
    }
    if (heard != state.iterations() * batch)
        state.SkipWithError("not every push was told");
    state.counters["times the parsing"] = handling / parsing;
}
BENCHMARK(GiftPush)->Iterations(100)->Unit(benchmark::kMillisecond);
} // namespace
