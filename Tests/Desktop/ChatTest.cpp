#include "Tests/Desktop/DesktopTest.h"

TEST_F(DesktopTest, ThePickerGivesTheKeysBackAndStaysForMore)
{
    Open({.settings = "[Pay]\nFirstChargeOffer = 0\n[Host]\nPeople = 0"});
    Click("selectface");
    const Seen picker = Find("FaceSelWnd");
    SOON(IsAbove(picker.window, room) && Active() == picker.window);
    Click("TB_Chat");
    SOON(!Look("FaceSelWnd"));

    const auto pick = [&]
    {
        Click("selectface");
        Click(Find("FaceSelWnd").Middle());
        SOON(Active() == room && Find("ChatInput").hasFocus && !Find("send").isDisabled);
        EXPECT_TRUE(Look("FaceSelWnd"));
    };
    pick();
    Key("Escape");
    SOON(!Look("FaceSelWnd"));
    Key("Return");
    SOON(Find("send").isDisabled);

    pick();
    Click("send");
    SOON(!Look("FaceSelWnd") && Find("send").isDisabled);
}
