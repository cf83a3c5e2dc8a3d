#include "Platform/Gui/IQVScrollView.h"
#include "Tests/Platform/Gui/GuiTest.h"

using ScrollViewTest = GuiTest;

TEST_F(ScrollViewTest, ScrollsByWheelAndByItsBar)
{
    Show(R"(<ScrollView name="View" size="200,100"><Frame name="Content" size="200,300"/></ScrollView>)");
    const auto view = Find<IQVScrollView>(u"View");
    const auto content = Find(u"Content");

    person->Wheel(view, -1);
    EXPECT_EQ(content->GetPos(), (POINT{0, -60}));
    person->Wheel(view, -100);
    EXPECT_EQ(view->GetScrollPos(), 200);
    view->SetScrollPos(0);

    const auto bar = view->GetScrollBar();
    const RECT place = bar->GetRectInWindow();
    person->Move(POINT{place.left + 2, place.top + 5});
    person->Press();
    person->Move(POINT{place.left + 2, place.top + 5 + (place.Height() - place.Height() / 3) / 2});
    person->Release();
    EXPECT_NEAR(view->GetScrollPos(), 100, 3);
    person->LeavePicture("Layer-scroll-bar");
    person->Move(POINT{place.left + 2, place.bottom - 2});
    EXPECT_NEAR(view->GetScrollPos(), 100, 3);
    person->Press();
    person->Release();
    EXPECT_NEAR(view->GetScrollPos(), 200, 3);

    // The bar disappears when the content becomes lower than the view.
    content->SetSize(200, 50);
    EXPECT_EQ(content->GetPos(), (POINT{0, 0}));
    EXPECT_TRUE(bar->IsHidden());
}

TEST_F(ScrollViewTest, ReachesEveryPartOfAVeryHighContent)
{
    Show(R"(<ScrollView name="View" size="200,100"><Frame size="200,100000100"/></ScrollView>)");
    const auto view = Find<IQVScrollView>(u"View");
    const RECT place = view->GetScrollBar()->GetRectInWindow();
    person->Move(POINT{place.left + 2, place.top});
    person->Press();
    person->Move(POINT{place.left + 2, place.bottom});
    person->Release();
    EXPECT_EQ(view->GetScrollPos(), 100'000'000);
}

TEST_F(ScrollViewTest, ShowsTheFieldThatTabLeadsTo)
{
    Show(R"(<ScrollView name="View" size="200,100">
                <Edit name="Low" pos="0,300" size="200,30"/><Edit name="High" size="200,30"/></ScrollView>)");
    constexpr uint32_t tab = 9;
    person->Key(tab);
    EXPECT_EQ(Find(u"Low")->GetPos(), (POINT{0, 70}));
    person->Key(tab);
    EXPECT_EQ(Find(u"High")->GetPos(), (POINT{0, 0}));
}

TEST_F(ScrollViewTest, LeavesTheWheelToTheOuterViewAtItsEnd)
{
    Show(R"(<ScrollView name="Outer" size="200,100">
                <ScrollView name="Inner" size="200,80"><Frame size="200,120"/></ScrollView>
                <Frame size="200,500"/>
            </ScrollView>)");
    const auto outer = Find<IQVScrollView>(u"Outer");
    const auto inner = Find<IQVScrollView>(u"Inner");
    person->Wheel(inner, -1);
    EXPECT_EQ(inner->GetScrollPos(), 40);
    EXPECT_EQ(outer->GetScrollPos(), 0);
    person->Wheel(inner, -1);
    EXPECT_EQ(outer->GetScrollPos(), 60);
}
