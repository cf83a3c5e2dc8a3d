#include "Tests/Desktop/DesktopTest.h"

TEST_F(DesktopTest, APhotoOfTheCardOpensLargeOverTheRoom)
{
    Open();
    // The crowd goes on, and not every speaker has photos.
    const auto clickAPhoto = [this]
    {
        if (const auto photo = Look("VipInfoSubPage/ImageWall/image"))
            Click(photo->Middle());
    };
    SOON(Look("ImageViewerWnd") || (clickAPhoto(), false));
    const Seen viewer = Find("ImageViewerWnd");
    EXPECT_NEAR(viewer.Middle().x, Find("MainWnd").Middle().x, 1);
    EXPECT_NEAR(viewer.Middle().y, Find("MainWnd").Middle().y, 1);
    SOON(Active() == viewer.window && IsAbove(viewer.window, room));
    Key("Escape");
    SOON(!Look("ImageViewerWnd"));
}
