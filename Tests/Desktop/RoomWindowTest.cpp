#include "Tests/Desktop/DesktopTest.h"

using RoomWindowTest = DesktopTest;

TEST_F(RoomWindowTest, OpensInsideTheScreenAtTheLargestScaleThatFits)
{
    const struct
    {
        SIZE screen;
        int dpi;
        const char* variable;
        int dpiTaken;
    } cases[] = {
        {{1366, 768}, 120, "", 105},
        {{1920, 1080}, 144, "", 144},
        {{1920, 1080}, 192, "", 148},
        {{1024, 600}, 96, "", 82},
        {{2560, 1600}, 96, "QT_SCALE_FACTOR=2", 192},
        {{1920, 1200}, 120, "QT_SCREEN_SCALE_FACTORS=1.5;1", 144},
    };
    for (const auto& [screen, dpi, variable, dpiTaken] : cases)
    {
        const QString size = QString("%1x%2").arg(screen.cx).arg(screen.cy);
        SCOPED_TRACE(size.toStdString() + " " + std::to_string(dpi) + " " + variable);
        Open({.screen = size, .dpi = dpi, .environment = QString(variable).split(' ', Qt::SkipEmptyParts)});
        const RECT place = PlaceOf(room);
        EXPECT_TRUE(place.left >= 0 && place.top >= 0 && place.right <= screen.cx &&
                    place.bottom <= screen.cy);
        EXPECT_EQ(Find("MainWnd").place, place) << "each pixel of the screen is one that we have painted";
        EXPECT_NEAR(Find("TitleBar").place.Height(), MulDiv(48, dpiTaken, 96), 1);
    }
}

TEST_F(RoomWindowTest, IsSizedDownToItsSmallestSizeAndUpToTheScreen)
{
    Open({.screen = "1920x1200", .dpi = 120, .environment = {"DOUBLE_CLICK_TIME=600000"}});
    EXPECT_TRUE(Property(room, "_NET_WM_ICON").contains("64 x 64"));
    Run(QString("xdotool windowsize %1 1 1").arg(room));
    SOON(PlaceOf(room).Width() == 1475 && PlaceOf(room).Height() == 875);
    SOON(Find("MainWnd").place == PlaceOf(room));

    const RECT small = PlaceOf(room);
    // As slow as a hand: the first press begins a drag, and the window manager keeps its release.
    Point(Find("RoomID").Middle());
    for (const QString step : {"mousedown", "mouseup", "click"})
    {
        Run("xdotool sleep 0.35 " + step + " 1"); // what has moved has to be seen first
        Settle();
    }
    SOON(Find("MainWnd").place == RECT{0, 0, 1920, 1200} && Find("MainWnd/maximizebutton").isChosen);
    Click("MainWnd/maximizebutton");
    SOON(PlaceOf(room) == small && !Find("MainWnd/maximizebutton").isChosen);
}

TEST_F(RoomWindowTest, FollowsThePointerOnlyWhileTheButtonIsDown)
{
    Open({.screen = "1920x1080"});
    const RECT before = PlaceOf(room);
    const POINT title = Find("RoomID").Middle();

    const POINT feedback = Find("Feedback").Middle();
    // The program stands still during the click, so it hears of the press only when the button is up again.
    Signal(SIGSTOP);
    Point(title);
    Run("xdotool click 1");
    Signal(SIGCONT);
    // While the window manager moves a window, it keeps the pointer for itself, and no tooltip comes or goes.
    // It does so for an instant in any case, and a single move of the pointer could get lost in that.
    int step = 0;
    SOON((Point({feedback.x + ++step % 2, feedback.y}), Look("意见反馈")));
    Point({title.x + 100, title.y + 100});
    SOON(!Look("意见反馈"));
    EXPECT_EQ(PlaceOf(room), before);

    Point({title.x + 20, title.y});
    Run("xdotool sleep 0.35 mousedown 1");
    // The drag starts where the pointer is when the program hears of the press, which may be here already.
    SOON((Point({title.x + 120 + ++step % 2 * 20, title.y + 100}), PlaceOf(room).left != before.left));
    Run("xdotool mouseup 1");
    Settle();
    SOON(Find("MainWnd").place == PlaceOf(room));
}
