#include "Tests/Fixtures/PageProcesses.h"
#include "Tests/ZRMain_old/App/Plugin/ActivityLayer/ActivityTest.h"
#include "ZRMain_old/App/Include/IZRActivityLayerPlugin.h"

#include <random>

using namespace testing;

namespace
{
class HostileActivityTest : public ActivityTest
{
protected:
    // A window, a page in the panel, a page and a movie over the room, and the sign-in window.
    void OpenEveryKind(const std::string& page)
    {
        PushWindows({Entry("a", page)});
        PushEmbeds({Entry("a", page)});
        PushLayers({Entry("a", page), Entry("b", movie, R"("layerType": "flash")")});
        person.Click(u"SignButton");
    }
    void AwaitPages()
    {
        for (const auto& window : Windows())
            PageDriver(window).WaitUntilLoaded();
        PageDriver(Embeds().at(0)).WaitUntilLoaded();
        PageDriver(Layers().at(0)).WaitUntilLoaded();
    }
    void CloseEveryKind()
    {
        for (const auto& window : Windows())
            window->Close();
        for (const auto& embed : Embeds())
            embed->Close();
        PushLayers({Entry("a", "", R"("queue_type": 4)"), Entry("b", "", R"("queue_type": 4)")});
    }

    const std::string movie = roomServer.web.Url("/movies/Fireworks");
};
} // namespace

// The web engine is switched off, because it would start a process for each page.
TEST_F(HostileActivityTest, TenThousandMutatedDocumentsLeaveTheRoomAsItWas)
{
    Switch("WebViewMode=1");
    Enter();
    const char* const keys[] = {"id",
                                "url",
                                "title",
                                "width",
                                "height",
                                "modal",
                                "closeWhenSwitchToHall",
                                "topMargin",
                                "bottomMargin",
                                "initHide",
                                "status",
                                "queue_type",
                                "timeout",
                                "layerType",
                                "zOrder",
                                "layoutType",
                                "horzAlign",
                                "vertAlign",
                                "offsetx",
                                "offsety",
                                "nativeWidgetName",
                                "clientVersion"};
    const std::string values[] = {"null",
                                  "true",
                                  "0",
                                  "1",
                                  "3",
                                  "-1",
                                  "30000",
                                  "2147483647",
                                  "-2147483648",
                                  "2147483648",
                                  "18446744073709551616",
                                  "1e400",
                                  "0.5",
                                  "[]",
                                  "{}",
                                  R"("")",
                                  R"("%s%n\u0000")",
                                  R"("\ud800")",
                                  R"("a")",
                                  R"("adaptive")",
                                  R"("middleAlign")",
                                  R"("ContentFrame")",
                                  R"("ActivityLayerSubView")",
                                  R"("-,-max,9999999999-")",
                                  R"("file:///etc/passwd")",
                                  R"("data:text/html,x")",
                                  R"x("javascript:Close()")x",
                                  std::string(10'000, '[') + std::string(10'000, ']')};
    const std::string adaptive =
        R"("layoutType": "adaptive", "horzAlign": "rightAlign", "vertAlign": "bottomAlign")";
    const std::string page = Page();
    const std::tuple<std::string, std::string, std::string> seeds[] = {
        {"activityWindows", page, R"("modal": false)"},
        {"activityWindows", page, R"("modal": true)"},
        {"embedWindows", page, R"("order": 0)"},
        {"layers", page, adaptive},
        {"layers", movie, adaptive + R"(, "layerType": "flash", "queue_type": 1)"}};

    std::mt19937 dice(18);
    const auto pick = [&](const auto& list) -> auto& { return list[dice() % std::size(list)]; };
    size_t built = 0;
    const auto checkAndClose = [&]
    {
        std::vector<ComPtr<IQVElement>> all = Embeds();
        std::ranges::copy(Windows(), std::back_inserter(all));
        const size_t closable = all.size();
        std::ranges::copy(Layers(), std::back_inserter(all));
        for (const auto& element : all)
        {
            const RECT place = element->GetRect();
            EXPECT_THAT((std::array{place.Width(), place.Height()}), Each(AllOf(Ge(0), Le(4096))));
            EXPECT_THAT((std::array{place.left, place.top}), Each(AllOf(Ge(-100'000), Le(100'000))));
        }
        built += closable;
        for (const auto& element : std::span(all).first(closable))
            element->Close();
    };
    const auto plugin = Query<IZRActivityLayerPlugin>(center->GetPlugin(ZRPluginKey::ActivityLayer));
    for (int round = 0; round < 10'000 && !HasFailure(); ++round)
    {
        auto [list, url, more] = pick(seeds);
        for (uint32_t changes = 1 + dice() % 3; changes--;)
            more += std::string(", \"") + pick(keys) + "\": " + pick(values);
        std::string document = Document(list, {Entry("a", url, more)});
        if (dice() % 8 == 0)
            document[dice() % document.size()] = char(dice());
        SCOPED_TRACE(document.substr(0, 400));
        plugin->ShowWindows(Util::Convert::WSFromUtf8(document));
        loop.PostTask(checkAndClose);
        Turn(1);
        EXPECT_FALSE(IsShaded());
        if (round % 100 == 0)
            loop.RunPending();
    }
    EXPECT_GT(built, 1000u) << "many documents must get as far as a window";
    EXPECT_EQ(room->GetRoomState(), ZRRoomState::In);
    EXPECT_TRUE(Await([&] { return Turn(10'000), Places().empty(); })) << "every queue runs out";
}

TEST_F(HostileActivityTest, PagesThatCallEverythingWithRubbishEndOnlyThemselves)
{
    Enter();
    const std::string page = Page(R"(<script>
        const rubbish = [undefined, 1e99, {a: [true]}, "", "%s%n\0\ud800", "9".repeat(5000)];
        function callAll(names) {
            for (const name of names.filter(name => name in window))
                for (const value of rubbish)
                    window[name](value, value);
        }
        function rage() {
            callAll(["OpenUserInfoCard", "UpdateBalance", "GetLayoutByName", "OpenCorvaneUri", "OpenRoom",
                     "RegisterJsPush", "UnRegisterJsPush", "GetCurrentHostUid", "GetCurrentRoomId", "ShowWindows",
                     "ShowElement", "HideElement", "DestroyElement", "DragWindow", "Hide", "Show", "OpenChargeWindow"]);
            return "done";
        }
        </script>)");
    const auto work = [&](ComPtr<IQVElement> holder, const std::string& end)
    {
        PageDriver driver(holder);
        EXPECT_EQ(driver.Run("rage()"), "done");
        driver.Run(end);
        EXPECT_TRUE(Await([&] { return holder->IsDestroyed(); })) << end;
    };
    const std::string close = "callAll(['Close', 'CloseWindow', 'Show', 'Hide'])";
    PushWindows({Entry("a", page)});
    work(Windows().at(0), close);
    const WhileModal inside([&](IQVWin&) { work(Windows().at(0), close); });
    PushWindows({Entry("a", page, R"("modal": true)")});
    PushEmbeds({Entry("a", page)});
    work(Embeds().at(0), close);
    PushLayers({Entry("a", page)});
    work(Layers().at(0), "Close(); DestroyElement('a'); DestroyElement('a'); Show(); Close()");
    PushLayers({Entry("a", page)});
    const std::string replacement =
        Document("layers", {Entry("a", movie, R"("layerType": "flash", "queue_type": 0)")});
    work(Layers().at(0), "ShowWindows(`" + replacement + "`); Close()");

    EXPECT_FALSE(IsShaded() || window->IsDestroyed());
    EXPECT_EQ(room->GetRoomState(), ZRRoomState::In);
}

// Each page of each round starts a process, so the long run needs --gtest_also_run_disabled_tests.
struct ActivityRoundsTest : HostileActivityTest, WithParamInterface<int>
{
};
INSTANTIATE_TEST_SUITE_P(Short, ActivityRoundsTest, Values(2));
INSTANTIATE_TEST_SUITE_P(DISABLED_Long, ActivityRoundsTest, Values(100));

TEST_P(ActivityRoundsTest, NothingIsLeftAfterOpeningAndClosingEveryKindOrAfterAChangeOfRoom)
{
    roomServer.AddRoom({.id = 10520, .showNo = 520, .name = "Other"});
    EnterWithSignIn();
    // The page processes of earlier tests may still be ending.
    ASSERT_TRUE(Await([] { return PageProcesses::CountRenderers() == 0; }));
    const size_t widgets = GuiDriver::CountWidgets();
    const auto expectNothingLeft = [&]
    {
        EXPECT_TRUE(Windows().empty() && Embeds().empty() && Layers().empty() && !IsShaded());
        EXPECT_TRUE(Await([&] { return GuiDriver::CountWidgets() <= widgets; })) << GuiDriver::CountWidgets();
        EXPECT_TRUE(Await([] { return PageProcesses::CountRenderers() == 0; }));
    };

    const std::string page = Page();
    const std::string modal = Entry("modal", page, R"("modal": true)");
    for (int round = 0; round < GetParam(); ++round)
    {
        OpenEveryKind(page);
        // Every other round ends while its pages are still loading.
        const WhileModal inside(
            [&](IQVWin&)
            {
                if (round % 2)
                    AwaitPages();
            });
        PushWindows({modal});
        CloseEveryKind();
        loop.RunPending();
    }
    expectNothingLeft();

    OpenEveryKind(page);
    const WhileModal inside(
        [&](IQVWin&)
        {
            AwaitPages();
            EXPECT_THAT(Windows(), SizeIs(3));
            EXPECT_TRUE(Await([] { return PageProcesses::CountRenderers() >= 1; }));
            const auto old = center->GetPlugin(ZRPluginKey::ActivityLayer);
            Leave();
            PushWindows({Entry("late", page)});
            Query<IZRActivityLayerPlugin>(old)->ShowWindows(
                Util::Convert::WSFromUtf8(Document("layers", {Entry("late", page)})));
            EXPECT_THAT(Windows(), IsEmpty());
        });
    PushWindows({modal});
    EnterWithSignIn(520);
    expectNothingLeft();
}
