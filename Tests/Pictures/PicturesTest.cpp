// The pictures of the README and of the guide for newcomers. When the room's look has changed, take them
// anew, look at each, and commit them:
//
//     ROOM_PICTURES=. ./test -R Pictures
#include "Server/Features/Gift/Shop.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/EveningTest.h"
#include "Tests/Fixtures/PageDriver.h"

#include <QPainter>
#include <QPainterPath>

namespace
{
// A newcomer who has closed what a first visit opens with.
class PicturesTest : public EveningTest
{
protected:
    void SetUp() override
    {
        WholeProgram::LeavePagesEmpty(false);
        Click(u"CloseClick");
        Click(u"closeBtn", u"FirstChargeGiftWindow");
        Click(u"BtnClose", u"TipsWindow");
        person.Move(Shown(u"RoomID"));
    }

    // True if nothing lies over the room that goes away by itself.
    bool IsCalm() const
    {
        return !Shown(u"EmotionFace") && !Shown(u"LotteryPushWindow") && program.IsRoomFree();
    }
    // The banner is the only web page in the room. Web pages load in real time.
    void AwaitBanner() { EXPECT_TRUE(PageDriver(Shown(u"EmbedStack")).WaitUntilDrawn()); }

    // Saves the picture at half its size, because these pictures stand side by side.
    static void LeaveHalf(const char* name, const QImage& picture)
    {
        GuiDriver::LeavePicture(
            name, picture.scaled(picture.size() / 2, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    }
    void LeaveMovie(const char* name, std::u16string_view frame)
    {
        constexpr int64_t untilInFullSwing = 1500;
        ASSERT_TRUE(Await([&] { return bool(Shown(frame)); }, 5 * minute)) << name;
        program.Perform({[&] { program.Pass(untilInFullSwing); }});
        const QImage room = person.Look();
        QRect middle(0, 0, 640, 620);
        middle.moveCenter(room.rect().center());
        LeaveHalf(name, room.copy(middle));
    }

    // A place reaches from the first of these elements to the last.
    using Place = std::vector<std::u16string_view>;

    // Dims all but the places, and numbers them as the guide's texts do.
    void LeaveStep(int step, const std::vector<Place>& places)
    {
        std::vector<QRect> areas;
        QPainterPath lit;
        for (const Place& place : places)
        {
            QRect area;
            for (const auto name : place)
                area |= AreaOf(name);
            areas.push_back(area.adjusted(-1, -1, 1, 1));
            lit.addRoundedRect(areas.back(), 9, 9);
        }

        const QColor gold(0xE9, 0xBD, 0x6F);
        QImage room = person.Look();
        QPainterPath dimmed;
        dimmed.addRect(room.rect());
        QPainter painter(&room);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.fillPath(dimmed - lit, QColor(0, 0, 0, 158));
        painter.strokePath(lit, QPen(gold, 3));
        QFont font("Noto Sans CJK SC", -1, QFont::Bold);
        font.setPixelSize(20);
        painter.setFont(font);
        for (size_t i = 0; i < areas.size(); ++i)
        {
            // On the corner, so that a small place stays free, and whole at the edge of the room.
            QRect disc(0, 0, 28, 28);
            disc.moveCenter({std::max(areas[i].left() - 5, 16), std::max(areas[i].top() - 5, 16)});
            painter.setPen(Qt::NoPen);
            painter.setBrush(gold);
            painter.drawEllipse(disc);
            painter.setPen(QColor(0x16, 0x17, 0x1E));
            painter.drawText(disc, Qt::AlignCenter, QString::number(i + 1));
        }
        painter.end();
        GuiDriver::LeavePicture("Resources/Pictures/NewbieGuide/" + std::to_string(step), room);
    }

private:
    static QRect AreaOf(std::u16string_view name)
    {
        const auto element = Shown(name);
        EXPECT_TRUE(element) << Util::Convert::Utf8FromWS(name);
        const RECT area = element ? element->GetRectInWindow() : RECT();
        return {area.left, area.top, area.Width(), area.Height()};
    }
};
} // namespace

TEST_F(PicturesTest, OfTheReadmeShowAGiftACardTheRoomAndACouple)
{
    program.server.Get<Server::WalletFeature>().Credit(me, 980);
    Click(u"Gift", u"GiftCtrl");
    Click(Util::Text::FromNumber(Server::Shop::purpleRose), u"GiftListContainer");
    Click(u"SendTo");
    Click(u"3号", u"SendToList");
    Click(u"GiveAway");
    LeaveMovie("docs/gift", u"GiftAnmFrame");

    RestOnHead(1, u"UserBriefCtrl");
    Click(u"head", u"UserBriefCtrl");
    LeaveHalf("docs/card", GuiDriver(FindWindow(u"ProfileDetailWnd")).Look());
    Click(u"CloseBtn", u"ProfileDetailWnd");

    person.Move(Shown(u"RoomID"));
    Click(u"CloseNotice");
    ASSERT_TRUE(Await([&] { return Shown(u"heart_1") && IsCalm(); }, 5 * minute));
    AwaitBanner();
    program.Perform({});
    person.LeavePicture("docs/room");

    LeaveMovie("docs/couple", u"HandAnmFrame");
}

TEST_F(PicturesTest, OfTheGuideNumberThePlacesThatTheTextsName)
{
    ASSERT_TRUE(Await([&] { return Shown(u"ImageWallCell", u"VipInfoSubPage") && IsCalm(); }));
    program.Perform({});
    LeaveStep(1, {{u"HostSeat"}, {u"femaleVipRow", u"maleVipRow"}, {u"BigScreen"}});
    LeaveStep(2, {{u"Profile"}, {u"WaitingList"}, {u"MyAudioCtrl"}});
    LeaveStep(4, {{u"RightTabCtrl", u"NoticeButton", u"RoomNoticeCtrl"}, {u"output"}, {u"input", u"send"}});
    LeaveStep(5, {{u"FavorRoom", u"FlyTicket"}, {u"ShowLotteryImg"}, {u"NewbieGuide"}});

    ASSERT_TRUE(Await([&] { return Shown(u"PKFrame") && Read(u"selfValue") != "0" && IsCalm(); }));
    person.Move(Shown(u"BtnCharmRanking"));
    program.Perform({});
    AwaitBanner();
    LeaveStep(3, {{u"GiftCtrl"}, {u"PKFrame", u"RankingListCtrl"}, {u"ProfileButtons"}});
}
