#include "Platform/Windows/System.h"
#include "Tests/Fixtures/OpenWindows.h"
#include "Tests/ZRMain_old/App/Plugin/ActivityLayer/ActivityTest.h"
#include "VUdod_old/Protocol/activity.pb.h"

using namespace testing;

namespace
{
class ActivityWindowTest : public ActivityTest
{
protected:
    ActivityWindowTest()
    {
        FillRoom();
        Enter();
    }

    // Whether a click reaches the room.
    bool CanQueue()
    {
        person.Click(u"UpDownSeat");
        Turn();
        return serverRoom.IsWaiting(self);
    }

    const std::string page = Page();
    const std::string modal = R"("modal": true)";
};
} // namespace

TEST_F(ActivityWindowTest, AKnownIdKeepsItsWindowAndIsShownAgain)
{
    PushWindows({Entry("", page + "?a=1", R"("width": 456, "height": 496, "title": "爵位说明")")});
    const auto first = Windows().at(0);
    EXPECT_EQ(AwaitRequest("/test/0?a=1&" + UserParameters()), signedIn);
    PageDriver driver(first);
    driver.Run("window.mark = 'same'; Hide()");
    EXPECT_FALSE(first->IsShown());

    PushWindows({Entry("", Page(), modal)});
    EXPECT_FALSE(first->IsShown() || IsShaded());
    PushWindows({Entry("", Page())});
    EXPECT_THAT(Windows(), ElementsAre(first));
    EXPECT_TRUE(first->IsShown());
    EXPECT_EQ(first->GetSize(), (SIZE{456, 496}));
    EXPECT_EQ(GuiDriver(first).GetText(u"title"), u"爵位说明");
    EXPECT_EQ(driver.Run("mark"), "same");

    GuiDriver(first).Click(u"closebutton");
    PushWindows({Entry("", page)});
    EXPECT_EQ(Windows().at(0)->GetSize(), (SIZE{200, 100}));

    PushWindows({Entry("huge", page, R"("width": 4000, "height": 3000)")});
    const RECT huge = Windows().at(1)->GetScreenRect();
    EXPECT_EQ(huge, (RECT{0, 0, GetScreenSize().cx, GetScreenSize().cy}))
        << "its close button is out of reach";
}

TEST_F(ActivityWindowTest, OnlyTheEndOfTheModalWindowLiftsTheShadeAndLetsTheNextOneIn)
{
    int runs = 0;
    for (const char* id : {"first", "second"})
    {
        const WhileModal inside(
            [&](IQVWin&)
            {
                ++runs;
                EXPECT_THAT(Embeds(), SizeIs(runs)) << "the rest of the document does not wait";
                PushWindows({Entry("refused", page, modal), Entry("plain", page)});
                ASSERT_THAT(Windows(), SizeIs(2));
                GuiDriver(Windows()[1]).Click(u"closebutton");
                EXPECT_THAT(Windows(), SizeIs(1)) << "what is opened meanwhile takes input";
                EXPECT_TRUE(IsShaded());
                EXPECT_FALSE(CanQueue());
                GuiDriver(Windows()[0]).Click(u"closebutton");
                EXPECT_THAT(Windows(), IsEmpty()) << "however small it was meant to be";
            });
        Push(R"({"v2": {"activityWindows": [)" + Entry(id, page, modal + R"(, "width": 0, "height": 0)") +
             R"(], "embedWindows": [)" + Entry(id, page) + "]}}");
        EXPECT_FALSE(IsShaded());
    }
    EXPECT_EQ(runs, 2);
    EXPECT_TRUE(CanQueue());
}

TEST_F(ActivityWindowTest, AModalWindowHoldsUpEarlierOnesButNobodyWhileItHides)
{
    PushWindows({Entry("earlier", page)});
    bool hasMadeWay = false;
    const WhileModal inside(
        [&](IQVWin&)
        {
            GuiDriver(Windows()[0]).Click(u"closebutton");
            ASSERT_THAT(Windows(), SizeIs(2));
            const auto hiding = Windows()[1];
            PageDriver driver(hiding);
            driver.Run("Hide(); Show()");
            EXPECT_TRUE(IsShaded());
            driver.Run("Hide()");
            EXPECT_TRUE(CanQueue());

            const WhileModal next([&](IQVWin&) { hasMadeWay = hiding->IsDestroyed() && IsShaded(); });
            PushWindows({Entry("next", page, modal)});
        });
    PushWindows({Entry("hiding", page, modal)});
    EXPECT_TRUE(hasMadeWay);
    EXPECT_FALSE(IsShaded());
}

TEST_F(ActivityWindowTest, TheCardAndThePayWindowThatAModalPageOpensTakeInput)
{
    const auto openAndClose =
        [this](IQVWin& wish, const char* button, std::u16string_view name, std::u16string_view closeButton)
    {
        const auto isOpen = [&] { return FindWindow(name) && FindWindow(name)->IsShown(); };
        PageDriver(&wish).Click(button);
        ASSERT_TRUE(Await([&] { return Turn(), isOpen(); })) << button;
        GuiDriver(FindWindow(name)).Click(closeButton);
        Turn();
        EXPECT_FALSE(isOpen()) << button;
    };
    const WhileModal inside(
        [&](IQVWin& wish)
        {
            openAndClose(wish, "#card", u"ProfileDetailWnd", u"CloseBtn");
            openAndClose(wish, "#recharge", u"PayWindow", u"closebutton");
            EXPECT_FALSE(CanQueue());
        });
    PushWindows(
        {Entry("wish", roomServer.web.Url("/activity/wish"), modal + R"(, "width": 420, "height": 284)")});
}

TEST_F(ActivityWindowTest, EmbeddedPagesStandInTheirOrderAndEndThemselvesAlone)
{
    PushEmbeds({Entry("a", page, R"("order": 9, "topMargin": 10, "bottomMargin": 6)"), Entry("", page),
                Entry("b", Page("<button onclick='CloseWindow(); CloseWindow()'>"), R"("initHide": true)")});
    ASSERT_THAT(Embeds(), SizeIs(2));
    const auto first = Embeds()[0];
    const auto second = Embeds()[1];
    EXPECT_FALSE(IsSeen(second));
    PageDriver(second).Run("Show()");
    EXPECT_EQ(first->GetRect(), (RECT{44, 10, 244, 110}));
    EXPECT_EQ(second->GetRect(), (RECT{44, 116, 244, 216}));

    PushEmbeds({Entry("a", Page(), R"("initHide": true, "width": 50)")});
    EXPECT_EQ(second->GetPos().y, 0);
    PushEmbeds({Entry("a", Page(), R"("width": 50)")});
    EXPECT_EQ(first->GetRect(), (RECT{44, 10, 244, 110}));

    PageDriver(second).Click("button");
    EXPECT_TRUE(Await([&] { return second->IsDestroyed(); }));
    Turn();
    EXPECT_FALSE(window->IsDestroyed() || hostWindow->IsDestroyed());
    PushEmbeds({Entry("b", page)});
    EXPECT_THAT(Embeds(), SizeIs(2));
}

TEST_F(ActivityWindowTest, AnEmbeddedPageThatIsLostGivesItsRoomBack)
{
    PushEmbeds({Entry("a", roomServer.web.Url("/web/missing.html")), Entry("b", "http://127.0.0.1:9/"),
                Entry("c", Page("<script>location = '" + Foreign(page) + "'</script>")),
                Entry("d", Foreign(page), R"("width": 77)")});
    ASSERT_TRUE(Await([&] { return Embeds().size() == 1; }));
    PageDriver(Embeds()[0]).WaitUntilLoaded();
    Turn();
    EXPECT_EQ(Embeds().at(0)->GetSize().cx, 77) << "a foreign page that was asked for stays";

    PushEmbeds({Entry("a", page)});
    EXPECT_EQ(PageDriver(Embeds().at(1)).GetText("p"), "page");
}

TEST_F(ActivityWindowTest, PagesComeByHttpAloneAndAForeignHostGetsNoCookies)
{
    for (const char* address :
         {"file:///etc/passwd", "data:text/html,x", "javascript:Close()", "", "about:blank"})
    {
        PushWindows({Entry("a", address), Entry("b", address, modal)});
        PushEmbeds({Entry("a", address)});
    }
    EXPECT_TRUE(Windows().empty() && Embeds().empty() && !IsShaded());

    PushEmbeds({Entry("own", page)});
    EXPECT_EQ(AwaitRequest("/test/0?" + UserParameters()), signedIn);
    PushWindows({Entry("a", Foreign(page + "?window"))});
    PushEmbeds({Entry("a", Foreign(page + "?embed"))});
    PushLayers({Entry("a", Foreign(page + "?layer"))});
    for (const std::string kind : {"window", "embed", "layer"})
        EXPECT_EQ(AwaitRequest("/test/0?" + kind + "&" + UserParameters()), "");
}

TEST_F(ActivityWindowTest, WhatTheUserHasClosedStaysClosedWhenTheLineBreaks)
{
    mavu::love::ActEntranceConfigRsp activities;
    for (const std::string list : {"activityWindows", "embedWindows"})
    {
        auto& slot = *activities.add_configs();
        slot.set_value_1(0), slot.set_value_2(0), slot.set_value_4(""), slot.set_value_5("");
        slot.set_enabled(true);
        slot.set_config_json(Document(list, {Entry("a", Page("<button onclick='CloseWindow()'>"))}));
    }
    const auto answer = [&] { return server.Reply(Command::GetActEntranceConfig, activities); };
    Leave();
    server.Hold(Command::GetActEntranceConfig);
    Enter();
    server.Reply(Command::GetActEntranceConfig, "", 39001);
    Turn(1000);
    EXPECT_TRUE(answer()) << "who was refused asks again";
    Turn();
    ASSERT_THAT(Windows(), SizeIs(1));
    ASSERT_THAT(Embeds(), SizeIs(1));
    GuiDriver(Windows()[0]).Click(u"closebutton");
    PageDriver(Embeds()[0]).Click("button");
    ASSERT_TRUE(Await([&] { return Embeds().empty(); }));

    const size_t balances = server.Count(Command::GetBalance);
    server.Refuse();
    Turn(10'000);
    server.Refuse(false);
    Turn(10'000);
    EXPECT_GT(server.Count(Command::GetBalance), balances) << "nobody has noticed the gap";
    while (answer())
        Turn();
    EXPECT_THAT(Windows(), IsEmpty());
    EXPECT_THAT(Embeds(), IsEmpty());
}
