#include "Tests/ZRMain_old/App/Plugin/ActivityLayer/ActivityTest.h"
#include "ZRMain_old/App/Include/IActivityNewEvent.h"
#include "ZRMain_old/App/Include/IZRActivityLayerPlugin.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityLayer.h"

using namespace testing;

namespace
{
class LayerTest : public ActivityTest
{
protected:
    LayerTest()
    {
        FillRoom();
        Enter();
    }

    // A show is known by its width, and lasts a second unless it is told otherwise.
    std::string Show(int32_t width, int32_t queueType, const std::string& more = R"("timeout": 1000)")
    {
        return Entry("a", page,
                     R"("width": )" + std::to_string(width) + R"(, "queue_type": )" +
                         std::to_string(queueType) + ", " + more);
    }
    int32_t Shown() { return Places().empty() ? 0 : Places()[0].Width(); }
    ComPtr<IZRActivityLayerPlugin> Plugin()
    {
        return Query<IZRActivityLayerPlugin>(center->GetPlugin(ZRPluginKey::ActivityLayer));
    }

    const std::string page = Page();
    const std::string movie = roomServer.web.Url("/movies/Fireworks");
};
} // namespace

TEST_F(LayerTest, ShowsOfOneIdMeetAsTheirQueueTypeSays)
{
    const std::pair<int32_t, std::vector<int32_t>> cases[] = {
        {0, {3}}, {1, {3, 2}}, {2, {1, 2, 3}}, {3, {1, 2}}, {4, {}}, {5, {1, 2}}, {-1, {1, 2}}};
    for (const auto& [type, expected] : cases)
    {
        PushLayers({Show(1, 2), Show(2, 2), Show(3, type)});
        std::vector<int32_t> seen;
        for (; Shown() && seen.size() < 5; Turn(1000))
            seen.push_back(Shown());
        EXPECT_EQ(seen, expected) << "queue type " << type;
    }
    PushLayers({Show(4, 3)});
    EXPECT_EQ(Shown(), 0) << "the id has shown something before";
    PushLayers({Show(4, 4), Show(5, 3)});
    EXPECT_EQ(Shown(), 5);
}

TEST_F(LayerTest, EachShowIsAnnouncedBeforeItBeginsAndOnlyDocumentPushesCount)
{
    std::vector<std::string> heard;
    ExtensionPtr<IActivityNewEvent> news;
    news->OnNew = [&](int32_t kind, std::u16string_view id)
    { heard.push_back(Util::Convert::Utf8FromWS(Format(u"%d %s %d", kind, id, Shown()))); };
    PushLayers({Show(1, 2), Entry("", page), Show(2, 4), Entry("chargeV2", "")});
    mavu::love::AnimationPush other;
    other.set_type(3);
    other.set_content(Document("layers", {Show(1, 2)}));
    server.Push(Push::Animation, other);
    Turn();
    EXPECT_THAT(heard, ElementsAre("0 a 0", "0 chargeV2 0"));
    EXPECT_THAT(Layers(), IsEmpty());
}

TEST_F(LayerTest, HidingTakesTheTimeOutAwayAndLeavesTheQueue)
{
    PushLayers({Show(1, 2), Show(2, 2)});
    Turn(900);
    Plugin()->ShowLayer(u"a", true);
    Turn(900);
    EXPECT_EQ(Shown(), 1) << "to show it starts its time anew";
    Plugin()->ShowLayer(u"a", false);
    Turn(5000);
    EXPECT_EQ(Shown(), 0);
    Plugin()->ShowLayer(u"a", true);
    Plugin()->ShowLayer(u"unknown", false);
    Turn(5000);
    EXPECT_EQ(Shown(), 1);

    PageDriver(Layers().at(0)).Run("Hide(); Close()");
    EXPECT_TRUE(Await([&] { return Shown() == 2; }));
}

TEST_F(LayerTest, TellsOnceWhenItsLastShowIsOver)
{
    const auto layer = Make<ZRActivityLayer>();
    layer->Init(Plugin(), center->GetRegion(ZRRegion::MainFrame));
    EventSink<IZRActivityLayerEvt> events;
    std::vector<ZRActivityLayer*> ended;
    events->OnShowEnd = [&](ZRActivityLayer* source) { ended.push_back(source); };
    events.SetEvtSrc(layer);
    const ZRActivityLayerInfo show{
        .url = Util::Convert::WSFromUtf8(page), .queueType = ZRActivityLayerInfo::Append, .timeout = 100};
    layer->AddLayer(show);
    layer->AddLayer(show);
    Turn(199);
    EXPECT_THAT(ended, IsEmpty());
    Turn(1);
    PageDriver(Find(u"ActivityLayerSubView")).Run("Close()");
    Turn(1000);
    EXPECT_THAT(ended, ElementsAre(layer.Get()));
    layer->Close();
}

TEST_F(LayerTest, CloseEndsOnlyTheShowThatAsked)
{
    // The same address again is loaded again, and so each show asks once.
    const std::string asks =
        Page("<button onclick='Close(); closeLayer(); CloseWindow(); setTimeout(() => Close())'>end");
    PushLayers({Entry("a", asks, R"("width": 101)"), Entry("a", asks, R"("width": 102)"),
                Entry("a", asks, R"("width": 103)")});
    PageDriver driver(Layers().at(0));
    for (const int32_t next : {102, 103, 0})
    {
        driver.Run("window.isOld = true");
        driver.Click("button");
        ASSERT_TRUE(Await([&] { return Shown() == next; })) << Shown();
        EXPECT_EQ(driver.Run("typeof isOld"), next ? "undefined" : "boolean");
        Turn();
        EXPECT_EQ(Shown(), next);
    }
    EXPECT_FALSE(window->IsDestroyed());
}

TEST_F(LayerTest, WhatCannotBeShownOrHasWanderedOffKeepsNobodyWaiting)
{
    const std::string flash = R"("layerType": "flash")";
    const std::string elsewhere = Foreign(Page("<script>Close(); DestroyElement('a')</script>"));
    PushLayers({Entry("a", "file:///etc/passwd"), Entry("a", "data:text/html,x"), Entry("a", ""),
                Entry("a", "javascript:Close()"), Entry("a", Foreign(movie), flash), Entry("a", "", flash)});
    EXPECT_THAT(Layers(), IsEmpty());

    PushLayers({Entry("a", roomServer.web.Url("/web/missing.xml"), flash),
                Entry("a", roomServer.web.Url("/web/room.css"), flash),
                Entry("a", roomServer.web.Url("/web/missing.html")), Entry("a", "http://127.0.0.1:9/"),
                Entry("a", Page("<script>location = '" + elsewhere + "'</script>")), Show(7, 2)});
    EXPECT_TRUE(Await([&] { return Shown() == 7; }));
    EXPECT_EQ(AwaitRequest(elsewhere.substr(elsewhere.find("/test"))), "");
    EXPECT_EQ(PageDriver(Layers().at(0)).GetText("p"), "page");
    EXPECT_EQ(Shown(), 7);

    PushLayers({Entry("a", roomServer.web.Url("/web/missing.html"), R"("queue_type": 0)")});
    EXPECT_TRUE(Await([&] { return !Shown(); }));
    Plugin()->ShowLayer(u"a", true);
    EXPECT_EQ(Shown(), 0) << "there is nothing that could end it again";
}

TEST_F(LayerTest, AThousandShowsOfOneIdUseOneView)
{
    PushLayers({Show(1, 0)});
    const auto layer = Layers().at(0);
    PageDriver driver(layer);
    driver.WaitUntilLoaded();
    const size_t widgets = GuiDriver::CountWidgets();
    PushLayers(std::vector(990, Entry("a", page, R"("queue_type": 1)")));
    // The last page has to load, although those before it came from another host, or were given up and
    // failed.
    const std::string addresses[] = {page, Foreign(page), "http://127.0.0.1:9/"};
    for (size_t i = 0; i < 9; ++i)
    {
        PushLayers({Entry("a", addresses[i % 3], R"("queue_type": 0)")});
        loop.RunPending();
    }
    PushLayers({Entry("a", Page("<p>last"), R"("queue_type": 0)")});
    EXPECT_TRUE(driver.Shows("p", "last"));
    EXPECT_THAT(Layers(), ElementsAre(layer));
    EXPECT_EQ(Shown(), 200);
    EXPECT_EQ(GuiDriver::CountWidgets(), widgets);
}

TEST_F(LayerTest, TheRoomIsSeenThroughAPageAndClickedBesideItAndUnderAMovie)
{
    const auto button = Find(u"UpDownSeat");
    const RECT place = button->GetRectInWindow();
    const POINT empty{place.right - 20, place.top + 10};
    const POINT painted{place.left + 20, place.top + 10};
    const uint32_t ground = person.GetPixel(empty);
    const auto over = [&](const std::string& colour, int32_t zOrder)
    {
        return Entry(
            colour, Page("<div style='position: fixed; inset: 0 50% 0 0; background: " + colour + "'>"),
            R"("layoutType": "adaptive", "nativeWidgetName": "UpDownSeat", "horzAlign": "leftAlign", )"
            R"("vertAlign": "topAlign", "height": 34, "zOrder": )" +
                std::to_string(zOrder));
    };
    PushLayers({over("lime", 1), over("blue", INT32_MIN),
                Entry("movie", movie, R"("layerType": "flash", "width": 0, "zOrder": 2147483647)")});
    for (const auto& layer : {Layers().at(0), Layers().at(1)})
        PageDriver(layer).WaitUntilLoaded();
    EXPECT_TRUE(Await([&] { return person.GetPixel(painted) == 0xFF00FF00; }));
    Plugin()->ShowLayer(u"lime", false);
    EXPECT_TRUE(Await([&] { return person.GetPixel(painted) == 0xFF0000FF; }));
    EXPECT_EQ(person.GetPixel(empty), ground);
    AwaitDownloads();
    Turn(1000);
    LeavePicture("Activity-see-through");

    person.Click(button);
    Turn();
    EXPECT_FALSE(serverRoom.IsWaiting(self)) << "the page takes the clicks in its rectangle";
    person.RightClick(Find(u"seat_1_3")->FindByName(u"head"));
    Turn();
    ASSERT_TRUE(person.GetPopup()) << "the seat's menu";
    person.GetPopup()->Close();
    Plugin()->DestroyLayer(u"blue");
    person.Click(button);
    Turn();
    EXPECT_TRUE(serverRoom.IsWaiting(self));
    EXPECT_THAT(Places(), ElementsAre(window->GetRectInWindow())) << "the movie has played all the while";

    Turn(4000);
    Plugin()->ShowLayer(u"movie", true);
    EXPECT_THAT(Places(), IsEmpty()) << "an ended one would never end again";
}

using LayerPlaceTest = ScaledActivityTest;
INSTANTIATE_TEST_SUITE_P(At, LayerPlaceTest, bothDensities);

TEST_P(LayerPlaceTest, LayersKeepTheirPlacesWhenTheRoomIsSized)
{
    Enter();
    const auto at = [](const std::string& anchor, const std::string& across, const std::string& down)
    {
        return R"("layoutType": "adaptive", "offsetx": 5, "offsety": 7, "nativeWidgetName": ")" + anchor +
               R"(", "horzAlign": ")" + across + R"(Align", "vertAlign": ")" + down + R"(Align")";
    };
    const std::string layouts[] = {R"("offsetx": 10, "offsety": -20, "nativeWidgetName": "VipSeats")",
                                   R"("width": 2001, "height": 101)",
                                   R"("height": 0, "offsetx": 50)",
                                   at("VipSeats", "left", "bottom"),
                                   at("VipSeats", "right", "top"),
                                   at("nobody", "middle", "middle"),
                                   R"("offsetx": 2147483647, "offsety": -2147483648)"};
    const std::string page = Page();
    for (const std::string& layout : layouts)
        PushLayers({Entry(std::to_string(&layout - layouts), page, layout)});

    for (const auto [width, height] : {SIZE{1280, 720}, SIZE{1400, 800}})
    {
        hostWindow->SetRect({30, 20, 30 + width, 20 + height});
        Turn(9);
        const auto box = [](int32_t x, int32_t y) { return RECT{x, y, x + 200, y + 100}; };
        const RECT seats = Find(u"VipSeats")->GetRectInWindow();
        EXPECT_THAT(Places(),
                    ElementsAre(box(width / 2 - 90, height / 2 - 70),
                                RECT{width / 2 - 1000, height / 2 - 51, width / 2 + 1001, height / 2 + 50},
                                RECT{0, 0, width, height}, box(seats.left + 5, seats.bottom - 107),
                                box(seats.right - 205, seats.top + 7), box(width / 2 - 95, height / 2 - 43),
                                AllOf(Field(&RECT::left, Gt(width)), Field(&RECT::bottom, Lt(0)))));
    }
}
