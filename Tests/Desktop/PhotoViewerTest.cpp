#include "Tests/Desktop/DesktopTest.h"

// The user leads the date, so that nobody else brings another guest's card onto the screen. In the demo, the
// first guest always has ten photos.
TEST_F(DesktopTest, APhotoOfTheCardOpensLargeOverTheRoom)
{
    Open({.options = {"--host"}});
    // The button reads so once the simulated host has made room.
    Click("我要当主持");
    Click("datingStage");
    Find("VipInfoSubPage/主持人");
    Click("femaleVipRow/micLocker");
    Find("VipInfoSubPage/PageNext");

    Click("VipInfoSubPage/ImageWall/image");
    const Seen viewer = Find("ImageViewerWnd");
    EXPECT_NEAR(viewer.Middle().x, Find("MainWnd").Middle().x, 1);
    EXPECT_NEAR(viewer.Middle().y, Find("MainWnd").Middle().y, 1);
    SOON(Active() == viewer.window && IsAbove(viewer.window, room));
    EXPECT_FALSE(Look("ImageViewerWnd/PagePrev"));
    Click("ImageViewerWnd/PageNext");
    Find("ImageViewerWnd/PagePrev");
    Key("Escape");
    SOON(!Look("ImageViewerWnd"));

    // When a second guest gets the microphone, a page with both guests replaces that with the card.
    Click("maleVipRow/micLocker");
    Find("DialogSubPage/maleItem");
    EXPECT_FALSE(Look("VipInfoSubPage"));
}
