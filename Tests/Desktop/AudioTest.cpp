#include "Tests/Desktop/DesktopTest.h"

TEST_F(DesktopTest, TheListOfAModalWindowOpensAboveItAndTakesAClick)
{
    Open();
    Click("myAudioSetting");
    ExpectOverRoom(Find("AudioSettingWnd").window);
    SOON(Active() == Find("AudioSettingWnd").window);
    Settle();
    const RECT list = Find("micSelector").place;
    const POINT secondRow{list.left + 200, list.bottom + 40};
    const auto behind = Picture().pixel(secondRow.x, secondRow.y);
    Click("micSelector");
    SOON(Picture().pixel(secondRow.x, secondRow.y) != behind);
    Click(secondRow);
    SOON(Picture().pixel(secondRow.x, secondRow.y) == behind);
    SOON(Find("micSelector").text == "耳机麦克风");
    Click("confirm");
    SOON(!Look("AudioSettingWnd"));

    Click("myAudioSetting");
    EXPECT_EQ(Find("micSelector").text, "耳机麦克风");
}
