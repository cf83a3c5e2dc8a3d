#include "Tests/Desktop/DesktopTest.h"

TEST_F(DesktopTest, AFirstVisitMeetsTheGuideAndThePagesOfTheLiveApp)
{
    Open({.screen = "1920x1080", .settings = "Guides = 1"});
    EXPECT_EQ(Find("guideStep").text, "1 / 5");
    Click("NextClick");
    SOON(Find("guideStep").text == "2 / 5");
    EXPECT_EQ(Stack().size(), 1u);
    EXPECT_FALSE(Look("TipsWindow") || Look("FirstChargeGiftFrame"));
    Click("CloseClick");
    Click("FirstChargeGiftWindow/closeBtn");
    SOON(!Look("FirstChargeGiftWindow") && !Look("NewbieGuideCtrl"));

    // The host has moved to the live app. The page about her makes its window lower, and lets the user drag
    // it.
    SOON((Point({0, 0}), Point(Find("HostSeat/head").Middle()), Run("sleep 1"), Look("LiveOnFlickBtn")));
    Click("LiveOnFlickBtn");
    const Window anchor = Find("FlickAnchorWnd").window;
    SOON(PlaceOf(anchor).Height() < 710);
    ExpectOverRoom(anchor);
    const RECT before = PlaceOf(anchor);
    const auto drag = [&]
    {
        Point({before.left + 200, before.top + 20});
        Run("xdotool mousedown 1 sleep 0.3 mousemove_relative 20 0 sleep 0.1 mousemove_relative 20 0 mouseup "
            "1");
    };
    SOON((drag(), PlaceOf(anchor).left > before.left));
    Click("FlickAnchorWnd/closebutton");
    SOON(!Look("FlickAnchorWnd"));
}

TEST_F(DesktopTest, TheGuidePageOfTheLiveAppCoversTheRoom)
{
    Open({.options = {"--room", "520"}, .settings = "Guides = 1"});
    const Window guide = Find("FlickGuideWnd").window;
    SOON(PlaceOf(guide) == PlaceOf(room));
    ExpectOverRoom(guide);
    Click("FlickGuideWnd/closebutton");
    SOON(!Look("FlickGuideWnd"));
}
