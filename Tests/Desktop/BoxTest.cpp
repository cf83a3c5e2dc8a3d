#include "Tests/Desktop/DesktopTest.h"

namespace
{
class BoxTest : public DesktopTest
{
protected:
    // Opens message boxes, each inside the modal run of the one before, as happens when the answers of the
    // system's opener come late. The innermost box is the last.
    std::vector<Window> OpenBoxes(size_t count)
    {
        HoldLinks();
        for (size_t i = 0; i < count; ++i)
            Click("Feedback");
        SOON(HeldLinks() == count);
        ReleaseLinks();
        const auto isNoBox = [this](Window window)
        { return !Property(window, "_NET_WM_STATE").contains("MODAL"); };
        std::vector<Window> boxes;
        SOON((boxes = Stack(), std::erase_if(boxes, isNoBox), boxes.size() == count));
        SOON(Active() == Find("messagebox").window);
        std::ranges::sort(boxes);
        return boxes;
    }
};
} // namespace

TEST_F(BoxTest, OpensCentredAndStaysAboveTheRoom)
{
    // With "--host", no simulated host can take the user out of the queue while the box asks about it.
    Open({.options = {"--host"}, .screen = "1920x1080"});
    Run(QString("xdotool windowmove %1 40 300").arg(room));
    SOON(Find("MainWnd").place.left == 40);
    Click("我要上台");
    SOON(Find("UpDownSeat").text != "我要上台" && !Find("UpDownSeat").isDisabled);
    Click("聊天"); // or the next one would be the second half of a double click
    Click("UpDownSeat");
    const Seen box = Find("messagebox");
    EXPECT_EQ(PlaceOf(box.window), box.place);
    EXPECT_NEAR(box.Middle().x, Find("MainWnd").Middle().x, 1);
    EXPECT_NEAR(box.Middle().y, Find("MainWnd").Middle().y, 1);
    EXPECT_TRUE(Property(box.window, "WM_TRANSIENT_FOR").contains(QByteArray::number(room, 16)));
    EXPECT_TRUE(Property(box.window, "_NET_WM_STATE").contains("MODAL"));

    const Window stranger = OpenStranger();
    Click("MainWnd/closebutton");
    SOON(Active() == box.window && IsAbove(box.window, room) && IsAbove(box.window, stranger));
    ExpectOverRoom(box.window);

    SOON(Active() == box.window);
    Key("Return");
    Find("我要上台");
    SOON(Active() == room);
}

TEST_F(BoxTest, StaysInsideTheScreenAndHasNoBlackCorners)
{
    Open();
    Click("Feedback");
    const Seen box = Find("messagebox");
    EXPECT_THAT(Find("ID_StaticText").text, testing::HasSubstr("没有能打开这个链接的程序"));
    const Seen red = Find("ID_Button1");
    SOON(qRed(Picture().pixel(red.place.left + 8, red.Middle().y)) > 200);
    EXPECT_NE(Picture().pixel(box.place.left, box.place.top), 0xFF000000);
    Click("ID_Button1");
    SOON(!Look("messagebox"));

    HoldLinks();
    Click("Feedback");
    SOON(HeldLinks() == 1);
    Run(QString("xdotool windowmove %1 1000 500").arg(room));
    SOON(Find("MainWnd").place.left == 1000);
    ReleaseLinks();
    const RECT place = PlaceOf(Find("messagebox").window);
    EXPECT_EQ((POINT{place.right, place.bottom}), (POINT{1366, 768}));
}

TEST_F(BoxTest, WaitsWhileTheRoomIsMinimised)
{
    Open();
    HoldLinks();
    Click("Feedback");
    Click("MainWnd/minimizebutton");
    SOON(!IsOnScreen(room));
    ReleaseLinks();
    SOON(Look("messagebox"));
    const Window box = Look("messagebox")->window;
    EXPECT_FALSE(IsOnScreen(box));
    Run(QString("wmctrl -i -a %1").arg(room));
    SOON(IsOnScreen(box) && Active() == box);
}

TEST_F(BoxTest, TheInnermostComesForwardWhateverIsClicked)
{
    Open();
    const std::vector<Window> boxes = OpenBoxes(2);
    const Window stranger = OpenStranger();
    Click("RoomID");
    SOON(Active() == boxes[1] && IsAbove(boxes[1], boxes[0]) && IsAbove(boxes[1], stranger));
    Key("Escape");
    SOON(Active() == boxes[0]);
    Key("Escape");
    SOON(Active() == room && !Look("messagebox"));
}

TEST_F(BoxTest, ClosingTheRoomEndsTheProgramAtAnyDepth)
{
    for (const size_t depth : {1, 3})
    {
        Open();
        OpenBoxes(depth);
        Run(QString("wmctrl -i -c %1").arg(room));
        ExpectCleanEnd();
    }
}

TEST_F(BoxTest, CtrlCSigtermAndAClosedTerminalLeaveTheRoomFirst)
{
    for (const int signal : {SIGINT, SIGTERM, SIGHUP})
    {
        Open();
        OpenBoxes(2);
        Signal(signal);
        if (signal == SIGHUP)
            Signal(signal); // the terminal's shell passes it on once more
        ExpectCleanEnd();
    }
}

TEST_F(BoxTest, UnderNohupTheRoomOutlivesItsTerminal)
{
    const auto before = std::signal(SIGHUP, SIG_IGN); // what a program is started with
    Open();
    std::signal(SIGHUP, before);
    Signal(SIGHUP);
    Click("Feedback");
    Find("messagebox");
}
