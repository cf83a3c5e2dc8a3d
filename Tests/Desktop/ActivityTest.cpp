#include "Tests/Desktop/DesktopTest.h"

#include <QFile>

namespace
{
class ActivityDesktopTest : public DesktopTest
{
protected:
    // Clicks at a point of the page until the wanted element appears, because a page tells neither where its
    // buttons are nor when it takes clicks.
    void ClickPageUntil(const QString& holder, POINT inHolder, const QString& wanted)
    {
        // The page's window may still be moving.
        const auto click = [&]
        {
            const RECT place = Find(holder).place;
            Click(POINT{place.left + inHolder.x, place.top + inHolder.y});
        };
        SOON(Look(wanted) || (click(), false));
    }
    bool HasWebEngine()
    {
        QFile maps("/proc/" + Run(QString("xdotool getwindowpid %1").arg(room)).trimmed() + "/maps");
        EXPECT_TRUE(maps.open(QIODevice::ReadOnly));
        return maps.readAll().contains("WebEngine");
    }
};
} // namespace

TEST_F(ActivityDesktopTest, APageDragsItsWindowAndAModalOneShadesTheRoom)
{
    Open({.options = {"--room", "520"}, .screen = "1920x1080"});
    ClickPageUntil("EmbedStack", {58, 52}, "ActivityWindow");
    const Window festival = Find("ActivityWindow").window;
    ExpectOverRoom(festival);
    const RECT before = PlaceOf(festival);
    const RECT whole = PlaceOf(room);
    EXPECT_EQ(before.left + before.right, whole.left + whole.right);
    EXPECT_EQ(before.top + before.bottom, whole.top + whole.bottom);

    const auto drag = [&]
    {
        Point({before.left + 250, before.top + 90});
        Run("xdotool mousedown 1 sleep 0.3 mousemove_relative 20 20 sleep 0.1 mousemove_relative 20 20 "
            "mouseup 1");
    };
    SOON((drag(), PlaceOf(festival).left > before.left));

    ClickPageUntil("ActivityWindow", {390, 362}, "ActivityWindow/许个心愿");
    const Window modal = Find("ActivityWindow/许个心愿").window;
    SOON(Active() == modal && Look("ActivityOverlay"));
    Key("Escape");
    SOON(!Look("ActivityWindow/许个心愿") && !Look("ActivityOverlay"));
    Click("TB_Hall");
    SOON(!Look("ActivityWindow"));
}

TEST_F(ActivityDesktopTest, TheSignInFollowsTheRoomAndTheHallLeadsToAnother)
{
    Open({.screen = "1920x1080"});
    Find("TipsWindow/BtnClose");
    EXPECT_FALSE(HasWebEngine());
    Click("SignTxt");
    const Window signIn = Find("ActivityWindow").window;
    SOON(HasWebEngine());
    ExpectOverRoom(signIn);
    Run(QString("xdotool windowmove %1 100 60 windowsize %1 1400 800").arg(room));
    SOON(PlaceOf(signIn) == RECT{520, 596, 1080, 860});

    Click("TB_Hall");
    SOON(!Look("ActivityWindow") && !Look("TipsWindow/BtnClose") && !Look("RoomID"));
    Click("Hall/进入房间");
    SOON(Find("RoomID").text.find("520") != std::string::npos && Find("TB_Room").isChosen);
    Find("SignTxt");
}
