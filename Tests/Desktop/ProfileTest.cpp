#include "Tests/Desktop/DesktopTest.h"

TEST_F(DesktopTest, TheOwnCardIsDraggedTakesANewHeadAndLeadsIntoTheOtherRoom)
{
    Open();
    Click("ProfileCtrl/head");
    const Window card = Find("ProfileDetailWnd").window;
    ExpectOverRoom(card);
    const RECT before = PlaceOf(card);
    Point({before.left + 250, before.top + 20});
    Run("xdotool sleep 0.35 mousedown 1");
    SOON(Run("xdotool mousemove_relative -- -4 0").isEmpty() && PlaceOf(card).left < before.left - 40);
    Run("xdotool mouseup 1");
    Settle();

    // The photo lies where the dialog opens, so that its name is enough. While a path with folders is typed,
    // the dialog may replace it by one of the folders.
    QImage photo(400, 300, QImage::Format_RGB32);
    photo.fill(Qt::green);
    photo.save(Home() + "/photo.png");
    Click("PeeragesHead");
    SOON(Active() && Active() != card && Active() != room);
    EXPECT_TRUE(IsAbove(Active(), card)) << "the file dialog";
    Run("xdotool type photo.png");
    Key("Return");
    Click("btnSavePic");
    const POINT head = Find("PeeragesHead").Middle();
    SOON((Picture().pixel(head.x, head.y) & 0x808080) == 0x008000);

    Click("AdoreOtherTabButton");
    Click("AdoreOther/同城的晚上");
    SOON(Find("RoomID").text.find("520") != std::string::npos && !Look("ProfileDetailWnd"));
}
