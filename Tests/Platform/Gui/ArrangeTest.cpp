#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/IQVPanel.h"
#include "Tests/Platform/Gui/GuiTest.h"

#include <ostream>

static std::ostream& operator<<(std::ostream& out, const RECT& rect)
{
    return out << rect.left << "," << rect.top << " to " << rect.right << "," << rect.bottom;
}

class ArrangeTest : public GuiTest
{
protected:
    RECT RectOf(std::u16string_view name) { return Find(name)->GetRect(); }
};

TEST_F(ArrangeTest, PlacesAnElementByItsAnchorAndMargins)
{
    const struct
    {
        const char* attributes;
        RECT small; // in a parent of 400 × 300
        RECT large; // of 600 × 400
    } cases[] = {
        {R"(pos="10,20" size="50,30")", {10, 20, 60, 50}, {10, 20, 60, 50}},
        {R"(anchor="BOTTOMRIGHT" margins="0,0,10,20" size="50,30")",
         {340, 250, 390, 280},
         {540, 350, 590, 380}},
        {R"(anchor="CENTER" size="50,30")", {175, 135, 225, 165}, {275, 185, 325, 215}},
        {R"(anchor="BOTTOMCENTER" margins="0,0,0,-5" size="50,30")",
         {175, 275, 225, 305},
         {275, 375, 325, 405}},
        {R"(anchor="TOPLEFT,RIGHT" margins="10,20,30,0" size="0,30")", {10, 20, 370, 50}, {10, 20, 570, 50}},
        {R"(fill="1" margins="1,2,3,4")", {1, 2, 397, 296}, {1, 2, 597, 396}},
        {R"(pos="5,5")", {5, 5, 5, 5}, {5, 5, 5, 5}},
    };
    for (const auto& [attributes, small, large] : cases)
    {
        SCOPED_TRACE(attributes);
        Show(std::string("<Frame name=\"It\" ") + attributes + "/>");
        EXPECT_EQ(RectOf(u"It"), small);
        window->SetSize(600, 400);
        EXPECT_EQ(RectOf(u"It"), large);
    }
}

TEST_F(ArrangeTest, KeepsTheDistanceFromTheAnchoredEdgesWhenCodeMovesAnElement)
{
    Show(
        R"(<Frame name="Corner" anchor="BOTTOMRIGHT" size="50,30"/><Frame name="Middle" anchor="CENTER" size="20,20"/>)");
    Find(u"Corner")->SetPos(300, 200);
    Find(u"Middle")->SetRect({180, 130, 220, 170});
    EXPECT_EQ(RectOf(u"Corner"), (RECT{300, 200, 350, 230}));
    EXPECT_EQ(RectOf(u"Middle"), (RECT{180, 130, 220, 170}));
    window->SetSize(500, 400);
    EXPECT_EQ(RectOf(u"Corner"), (RECT{400, 300, 450, 330}));
    EXPECT_EQ(RectOf(u"Middle"), (RECT{230, 180, 270, 220}));
}

TEST_F(ArrangeTest, APanelStacksWhatIsShownAndFitsItsContent)
{
    Show(R"(
        <Panel name="Column" orient="V">
            <Frame name="A" size="50,10" margins="0,0,0,5"/>
            <Frame name="B" size="80,20"/>
            <Frame name="C" size="30,10" anchor="TOPRIGHT"/>
        </Panel>
        <Panel name="Row" orient="H" size="200,40" pos="0,100">
            <Frame name="D" size="50,10" margins="10,0,10,0" anchor="BOTTOMLEFT"/>
            <Frame name="E" size="10,10" anchor="TOPLEFT,RIGHT"/>
            <Frame name="F" size="30,40"/>
        </Panel>
        <Panel name="Rows" orient="WRAP" size="100,*" pos="0,200">
            <Frame size="40,10"/><Frame size="40,20"/><Frame name="G" size="40,10" margins="0,5,0,0"/>
        </Panel>)");
    EXPECT_EQ(RectOf(u"Column"), (RECT{0, 0, 80, 45}));
    EXPECT_EQ(RectOf(u"B"), (RECT{0, 15, 80, 35}));
    EXPECT_EQ(RectOf(u"C"), (RECT{50, 35, 80, 45}));
    EXPECT_EQ(RectOf(u"D"), (RECT{10, 30, 60, 40}));
    EXPECT_EQ(RectOf(u"E"), (RECT{70, 0, 170, 10})) << "takes what is left over";
    EXPECT_EQ(RectOf(u"F"), (RECT{170, 0, 200, 40}));
    EXPECT_EQ(RectOf(u"Rows"), (RECT{0, 200, 100, 235}));
    EXPECT_EQ(RectOf(u"G"), (RECT{0, 25, 40, 35}));

    Find(u"B")->SetHidden(true);
    EXPECT_EQ(RectOf(u"Column"), (RECT{0, 0, 50, 25}));
    Find(u"A")->Destroy();
    EXPECT_EQ(RectOf(u"C"), (RECT{0, 0, 30, 10}));
    Find(u"C")->SetSize(60, 60);
    EXPECT_EQ(RectOf(u"Column"), (RECT{0, 0, 60, 60}));
}

TEST_F(ArrangeTest, ATextWithoutASizeTakesWhatItNeeds)
{
    Show(
        R"(<Panel name="Row" orient="H"><Label name="Nick" text="小美"/><Label name="Level" text="9"/></Panel>
            <Label name="Long" size="60,*" pos="0,100" wrap="1" text="一二三四五六七八九十"/>)");
    const int32_t width = RectOf(u"Nick").Width();
    EXPECT_EQ(width, 24);
    Find<IQVLabel>(u"Nick")->SetText(u"小美小美");
    EXPECT_EQ(RectOf(u"Nick").Width(), 2 * width);
    EXPECT_EQ(RectOf(u"Level").left, 2 * width);
    EXPECT_EQ(RectOf(u"Long").Height(), 2 * RectOf(u"Nick").Height());
    Find<IQVLabel>(u"Nick")->SetTextWidth(30);
    EXPECT_EQ(RectOf(u"Level").left, width) << "one character and the dots";
}

TEST_F(ArrangeTest, TellsOnceOfEachRealChangeInsideTheCall)
{
    Show(R"(<Frame name="Outer" size="100,100"><Frame name="Inner" fill="1"/></Frame>)");
    int told = 0;
    listener.OnMessage(Find(u"Inner"), QVMsg::Sized, [&](QVMessage&) { ++told; });
    Find(u"Outer")->SetSize(100, 100);
    EXPECT_EQ(told, 0);
    Find(u"Outer")->SetSize(120, 100);
    EXPECT_EQ(told, 1);
    Find(u"Outer")->SetPos(5, 5);
    EXPECT_EQ(told, 1);
    Find(u"Inner")->SetHidden(true);
    EXPECT_EQ(told, 2);
    {
        const auto outer = Find(u"Outer");
        outer->BeginUpdate();
        outer->SetSize(10, 10);
        outer->SetSize(50, 50);
        EXPECT_EQ(told, 2);
        outer->EndUpdate();
    }
    EXPECT_EQ(told, 3);
}

TEST_F(ArrangeTest, GivesNoRoomToWhatCollapsesWhileItShowsNothing)
{
    Show(R"(<Panel orient="V" size="100,200">
                <Frame name="Region" size="100,60" background="#FF0000" collapse="1"/>
                <Frame name="Next" size="100,40"/>
            </Panel>)");
    EXPECT_EQ(Find(u"Next")->GetPos().y, 0);
    const auto content = Make<IQVLabel>();
    content->Create(Find(u"Region"));
    EXPECT_EQ(Find(u"Next")->GetPos().y, 60);
    content->SetHidden(true);
    EXPECT_EQ(Find(u"Next")->GetPos().y, 0);
    content->SetHidden(false);
    EXPECT_EQ(Find(u"Next")->GetPos().y, 60);
    content->Destroy();
    EXPECT_EQ(Find(u"Next")->GetPos().y, 0);
}

TEST_F(ArrangeTest, APanelThatGrowsWithAChildKeepsTheOrder)
{
    Show(R"(<Panel orient="V" anchor="CENTER">
                <Frame size="100,60"/>
                <Frame name="Last" size="100,40" hidden="1"/>
            </Panel>)");
    Find(u"Last")->SetHidden(false);
    EXPECT_EQ(Find(u"Last")->GetPos().y, 60);
}
