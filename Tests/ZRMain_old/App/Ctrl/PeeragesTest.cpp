#include "Platform/Core/Digits.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/WhileModal.h"
#include "ZRMain_old/App/Ctrl/Adore/ZRProfileUtils.h"
#include "ZRMain_old/App/Ctrl/Peerages/ZRPeeragesChatCtrl.h"
#include "ZRMain_old/App/Ctrl/Peerages/ZRPeeragesTipCtrlLogic.h"
#include "ZRMain_old/App/Include/ZRPayment.h"

using Util::Convert::Utf8FromWS;

class PeeragesTest : public ScaledFeatureTest
{
protected:
    // Seven lit badges over seven dim ones.
    PeeragesTest()
    {
        Enter();
        sheet->SetRect({300, 60, 1000, 220});
        sheet->SetStyle(u"Card");
        sheet->SetZOrder(-5);
        sheet->Create(Find(u"MainFrame"));
        for (int32_t index = 0; index < 14; ++index)
        {
            badges[index] = Make<IQVImage>();
            badges[index]->SetPos(10 + index % 7 * 60, 10 + index / 7 * 50);
            badges[index]->Create(sheet);
            EXPECT_TRUE(logics[index].Init(badges[index], Peerage(index % 7 + 1, index < 7), false, false));
        }
    }

    static ZRPeeragesInfo Peerage(uint32_t level, bool isLit = true)
    {
        return {
            .effective = 1, .level = level, .timeEffective = isLit, .monthCon = 1234567, .name = u"<b>%s"};
    }
    // The lines of the tip that is up.
    std::string Tip()
    {
        const auto popup = person.GetPopup();
        const auto tip = popup && popup->IsShown() ? popup->FindByName(u"sizePanel") : Find(u"sizePanel");
        std::string lines;
        for (const auto name : {u"peeragesName", u"payCount", u"expireTime"})
            if (const auto line = tip ? tip->FindByName<IQVLabel>(name) : nullptr; IsSeen(line))
                lines += Utf8FromWS(line->GetText()) + "|";
        return lines;
    }
    void RestOn(size_t badge)
    {
        person.Move(Find(u"RoomID"));
        Turn(1000);
        person.Move(badges[badge]);
        Turn(500);
    }

    const ComPtr<IQVFrame> sheet = Make<IQVFrame>();
    ComPtr<IQVImage> badges[14];
    ZRPeeragesTipCtrlLogic logics[14];
};
INSTANTIATE_TEST_SUITE_P(At, PeeragesTest, bothDensities);

TEST_P(PeeragesTest, EveryLevelHasItsBadgesAndItsPrice)
{
    std::set<std::vector<uint32_t>> looks;
    for (const auto& badge : badges)
    {
        EXPECT_EQ(badge->GetSize(), (SIZE{56, 37}));
        const RECT place = badge->GetScreenRect();
        const RECT origin = hostWindow->GetScreenRect();
        std::vector<uint32_t> pixels;
        for (int32_t y = place.top; y < place.bottom; y += 2)
            pixels.push_back(
                person.GetPixel({place.left + place.Width() * 25 / 56 - origin.left, y - origin.top}));
        looks.insert(pixels);
    }
    EXPECT_EQ(looks.size(), 14u);
    for (const int32_t level : {2, 7})
    {
        const auto line = Make<ZRPeeragesChatCtrl>();
        EXPECT_EQ(line->SetPeerage(u"early", level), E_FAIL);
        line->Create(sheet);
        line->SetPos(440, level * 10 - 10);
        EXPECT_EQ(line->SetPeerage(level == 2 ? u"慢半拍的向日葵" : std::u16string(1000, u'W'), level), S_OK);
    }
    RestOn(13);
    EXPECT_EQ(Tip(), "<b>%s勋章|近30天消费2,000,000金豆可获得|");
    LeavePicture("Peerages-badges");
    ZRPaySwitch::SetGiftSwitch(true);
    RestOn(0);
    EXPECT_EQ(Tip(), "<b>%s勋章|近30天消费100,000星豆可获得|");

    for (const ZRPeeragesInfo& none : {Peerage(0), Peerage(8), ZRPeeragesInfo{.level = 3}})
    {
        EXPECT_FALSE(logics[0].Init(badges[0], none, false, false));
        EXPECT_TRUE(badges[0]->IsHidden());
        EXPECT_EQ(Tip(), "");
    }
    EXPECT_EQ(Util::Text::GroupDigits(0) + u" " + Util::Text::GroupDigits(999) + u" " +
                  Util::Text::GroupDigits(1000),
              u"0 999 1,000");
}

TEST_P(PeeragesTest, ATipGoesWithItsBadgeItsPersonAndItsRoom)
{
    ZRPeeragesInfo own = Peerage(3);
    own.failTime = 1'800'014'400; // noon
    for (const bool hasOwnWindow : {false, true})
    {
        sheet->SetHidden(false);
        logics[8].Init(badges[8], own, true, hasOwnWindow);
        RestOn(8);
        EXPECT_THAT(Tip(), testing::StartsWith("<b>%s勋章|近30天已消费1,234,567星豆|有效期至：2027-1-1"));
        LeavePicture("Peerages-own-tip");
        logics[8].Init(badges[8], own, true, hasOwnWindow);
        EXPECT_NE(Tip(), "") << "nothing has changed";
        logics[8].Init(badges[8], Peerage(3), true, hasOwnWindow);
        EXPECT_EQ(Tip(), "");
        RestOn(8);
        EXPECT_EQ(Tip(), "<b>%s勋章|近30天已消费1,234,567星豆|") << "no date of an earlier tip";
        sheet->SetHidden(true);
        EXPECT_EQ(Tip(), "");
    }
    sheet->SetHidden(false);
    RestOn(8);
    const auto tip = logics[8].GetFloatingFrame();
    Leave();
    EXPECT_TRUE(tip->IsDestroyed());
}

TEST_P(PeeragesTest, TheRulesAndTheFirstBubbleAreAsLargeAsTheirTexts)
{
    const auto expectWhole = [&](IQVWin& popup, std::string_view picture)
    {
        const RECT text = popup.FindByName(u"multiLine")->GetRectInWindow();
        EXPECT_TRUE(text.Width() > 200 && text.right < popup.GetSize().cx &&
                    text.bottom < popup.GetSize().cy);
        GuiDriver(&popup).LeavePicture(picture);
    };
    const WhileModal rules(
        [&](IQVWin& popup)
        {
            expectWhole(popup, "Adore-rules");
            GuiDriver(&popup).Click(u"confirmBtn");
            EXPECT_TRUE(popup.IsDestroyed());
        });
    ZRProfileUtils::ShowAdoreInfoWnd(window);

    const WhileModal bubble(
        [&](IQVWin& popup)
        {
            expectWhole(popup, "Adore-first");
            Turn(3999);
            EXPECT_FALSE(popup.IsDestroyed());
            Turn(1);
            EXPECT_TRUE(popup.IsDestroyed());
        });
    ZRProfileUtils::ShowAdoreMsgBox(window, u"你的喜欢已送出，她也喜欢你时，你们就能成为好友", 4000);
}
