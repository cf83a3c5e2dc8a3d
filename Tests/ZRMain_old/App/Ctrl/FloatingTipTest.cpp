#include "ZRMain_old/App/Ctrl/FloatingTip/ZRFloatingTip.h"

#include "Tests/ZRMain_old/App/Ctrl/CtrlTest.h"

using FloatingTipTest = CtrlTest;

TEST_F(FloatingTipTest, IsThereUntilItIsClosed)
{
    ZRFloatingTip tip;
    EXPECT_TRUE(tip.Show(u"TA还没有上传照片", window, {20, 30}));
    EXPECT_TRUE(tip.Show(u"照片", window, {20, 30}));
    ASSERT_EQ(window->GetChildren().size(), 1u);
    const auto shown = window->GetChildren().front();
    EXPECT_EQ(shown->GetPos(), (POINT{20, 30}));
    const SIZE text = shown->FindByName(u"tipContent")->GetSize();
    EXPECT_EQ(shown->GetSize(), (SIZE{text.cx + 81, text.cy + 14}));
    person.LeavePicture("FloatingTip");

    tip.SetVisible(false);
    EXPECT_TRUE(shown->IsHidden());
    EXPECT_TRUE(tip.IsShown());
    tip.SetVisible(true);
    person.Click(u"close");
    EXPECT_FALSE(tip.IsShown());
    EXPECT_TRUE(window->GetChildren().empty());
}

TEST_F(FloatingTipTest, TellsOfAClickedLinkBeforeItCloses)
{
    const auto tip = Make<ZRFloatingTipCtrl>();
    ASSERT_EQ(tip->Create(window), S_OK);
    tip->AddItem(u"link", u"重新上传照片");
    bool wasThere = false;
    QVListener listener;
    listener.On(tip, ZRFloatingTipCtrl::LinkClicked, [&] { wasThere = !tip->IsDestroyed(); });
    person.Click(u"tipContent");
    EXPECT_TRUE(wasThere);
    EXPECT_TRUE(tip->IsDestroyed());
}

TEST_F(FloatingTipTest, MayBeClosedByWhoeverHearsOfALink)
{
    auto tip = Make<ZRFloatingTipCtrl>();
    ASSERT_EQ(tip->Create(window), S_OK);
    tip->AddItem(u"link", u"重新上传照片");
    QVListener listener;
    listener.On(tip, ZRFloatingTipCtrl::LinkClicked,
                [&]
                {
                    tip->Close();
                    tip = nullptr;
                });
    person.Click(u"tipContent");
    EXPECT_FALSE(tip);
    EXPECT_TRUE(window->GetChildren().empty());
}
