#include "Platform/Graphics/Canvas.h"
#include "Platform/Graphics/IQVTransform.h"
#include "Platform/Graphics/ScreenDpi.h"
#include "Platform/Graphics/TextLine.h"
#include "Platform/Gui/IQVLabel.h"
#include "Tests/Platform/Gui/GuiTest.h"

namespace
{
constexpr uint32_t red = 0xFFFF0000;
constexpr uint32_t green = 0xFF00FF00;
constexpr uint32_t blue = 0xFF0000FF;
constexpr uint32_t black = 0xFF000000;

class PaintTest : public GuiTest
{
protected:
    ~PaintTest() override { SetScreenDpi({96, 96}); }

    uint32_t At(int32_t x, int32_t y) { return person->GetPixel({x, y}); }
    // The smallest box around all pixels that are not black.
    RECT Ink(const RECT& within)
    {
        return BoxAround(within, [this](int32_t x, int32_t y) { return At(x, y) != black; });
    }
    static RECT BoxAround(const RECT& within, const auto& isInk)
    {
        RECT ink{within.right, within.bottom, within.left, within.top};
        for (int32_t y = within.top; y < within.bottom; ++y)
            for (int32_t x = within.left; x < within.right; ++x)
                if (isInk(x, y))
                    ink = {std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x + 1),
                           std::max(ink.bottom, y + 1)};
        return ink;
    }
};
} // namespace

TEST_F(PaintTest, WhatFadesIsOnePicture)
{
    Show(R"(<Frame name="Card" size="100,100" background="#FF0000" alpha="128">
                <Frame size="50,50" background="#00FF00"/></Frame>)");
    EXPECT_EQ(At(75, 75), 0xFF800000);
    EXPECT_EQ(At(25, 25), 0xFF008000) << "no red shines through the green";
    Find(u"Card")->SetAlpha(0);
    EXPECT_EQ(At(25, 25), black);
}

TEST_F(PaintTest, TheNearerElementCoversTheOther)
{
    Show(
        R"(<Frame name="First" size="50,50" background="#FF0000"/><Frame size="50,50" background="#00FF00"/>)");
    EXPECT_EQ(At(25, 25), green);
    Find(u"First")->SetZOrder(-1);
    EXPECT_EQ(At(25, 25), red);
    Find(u"First")->SetHidden(true);
    EXPECT_EQ(At(25, 25), green);
}

TEST_F(PaintTest, AListenerDrawsOnWhatLiesUnderTheElement)
{
    Show(R"(<Frame size="100,100" background="#0000FF"/>
            <Frame size="60,60" clip="1"><Frame name="Wave" pos="20,20" size="60,60"/></Frame>
            <Frame pos="40,40" size="10,10" background="#00FF00"/>)");
    listener.OnMessage(Find(u"Wave"), QVMsg::Paint,
                       [](QVMessage& message)
                       {
                           const CanvasPtr canvas = message.paint->GetCanvas();
                           FillCanvas(canvas, {0, 0, 30, 60}, red);
                       });
    Find(u"Wave")->Redraw();
    EXPECT_EQ(At(30, 30), red);
    EXPECT_EQ(At(55, 30), blue) << "the rest stays as it was";
    EXPECT_EQ(At(30, 70), blue) << "nothing outside a parent that clips";
    EXPECT_EQ(At(45, 45), green) << "nothing above an element that is nearer";
    Find(u"Wave")->SetAlpha(128);
    EXPECT_EQ(At(30, 30), 0xFF7F0080);

    RECT dirty;
    listener.OnMessage(Find(u"Wave"), QVMsg::Paint,
                       [&](QVMessage& message) { dirty = message.paint->dirty; });
    Find(u"Wave")->RedrawRect({10, 10, 20, 15});
    At(0, 0);
    EXPECT_EQ(dirty, (RECT{10, 10, 20, 15}));
}

TEST_F(PaintTest, OnlyWhatChangedIsPaintedAnew)
{
    Show(R"(<Label name="A" size="50,20" text="一"/><Label name="B" pos="60,0" size="50,20" text="二"/>
            <Frame name="Hidden" hidden="1"><Label name="C" size="50,20" text="三"/></Frame>)");
    int painted = 0;
    for (const char16_t* name : {u"B", u"C"})
        listener.OnMessage(Find(name), QVMsg::Paint, [&](QVMessage&) { ++painted; });
    At(0, 0);
    EXPECT_EQ(std::exchange(painted, 0), 1);
    Find<IQVLabel>(u"A")->SetText(u"四");
    Find<IQVLabel>(u"C")->SetText(u"五");
    At(0, 0);
    EXPECT_EQ(painted, 0);
    Find(u"A")->SetPos(40, 0); // over B
    At(0, 0);
    EXPECT_EQ(painted, 1);
}

TEST_F(PaintTest, ATurnedElementIsShownAndHitWhereItIsSeen)
{
    Show(R"(<Frame name="Card" pos="50,100" size="100,20" background="#FF0000"/>)");
    const auto quarter = Make<IQVTransform>();
    quarter->SetAngles(0, 0, 90);
    Find(u"Card")->SetTransform(quarter);
    EXPECT_EQ(At(100, 70), red);
    EXPECT_EQ(At(60, 110), black);
    int clicks = 0;
    listener.On(Find(u"Card"), QVEvent::Click, [&] { ++clicks; });
    for (const POINT point : {POINT{100, 70}, POINT{60, 110}})
    {
        person->Move(point);
        person->Press();
        person->Release();
    }
    EXPECT_EQ(clicks, 1);
}

TEST_F(PaintTest, IsSharpAtEveryDensity)
{
    for (const int32_t percent : {100, 150, 200})
    {
        SCOPED_TRACE(percent);
        SetScreenDpi({96 * percent / 100, 96 * percent / 100});
        Show(
            R"(<Frame pos="1,1" size="1,101" background="#FF0000"/><Frame pos="2,1" size="99,101" background="#00FF00"/>)");
        EXPECT_EQ(person->GetPictureSize(), (SIZE{400 * percent / 100, 300 * percent / 100}));
        // Edges lie on pixels, and neighbours touch.
        for (int32_t x = 0; x < 12; ++x)
        {
            const uint32_t colour = At(x, 50);
            EXPECT_TRUE(colour == black || colour == red || colour == green)
                << x << ": " << std::hex << colour;
        }
        int clicks = 0;
        Find(u"")->SetName(u"It");
        listener.On(Find(u"It"), QVEvent::Click, [&] { ++clicks; });
        person->Click(u"It");
        EXPECT_EQ(clicks, 1);
    }
}

TEST_F(PaintTest, ATextWithALimitIsDrawnAsLongAsItWasMeasured)
{
    Show(R"(<Label name="Name" font="Font_13px" color="#FFFFFF" textwidth="51" text="北方的老船长"/>)");
    const RECT all{0, 0, 200, 60};
    const RECT shortened = Ink(all);
    Find<IQVLabel>(u"Name")->SetText(u"北方…");
    EXPECT_EQ(shortened, Ink(all));

    // A few letters can be many units long.
    std::u16string piled;
    for (int letter = 0; letter < 5; ++letter)
        piled += u"Z" + std::u16string(30, u'\u0302');
    Find<IQVLabel>(u"Name")->SetText(u"ZZZZZ");
    const int32_t width = Ink(all).Width();
    Find<IQVLabel>(u"Name")->SetText(piled);
    EXPECT_NEAR(Ink(all).Width(), width, 2);
}

TEST_F(PaintTest, TextsStandInTheMiddleWholeOrShortened)
{
    for (const int32_t percent : {100, 150, 200})
        for (const char* font : {"Font_11px", "Font_12px", "Font_14px", "Font_18px"})
        {
            SCOPED_TRACE(std::string(font) + " at " + std::to_string(percent));
            SetScreenDpi({96 * percent / 100, 96 * percent / 100});
            const auto scaled = [=](int32_t units) { return units * percent / 100; };
            Show(std::string(
                     R"(<Label name="Name" pos="20,20" size="80,24" color="#FFFFFF" text="国国" font=")") +
                 font + "\"/>");
            const RECT all{0, 0, scaled(200), scaled(60)};
            const RECT ink = Ink(all);
            EXPECT_NEAR(ink.top - scaled(20), scaled(44) - ink.bottom, 2) << "as much above as below";
            EXPECT_GE(ink.left, scaled(20));

            Find<IQVLabel>(u"Name")->SetText(u"一个长得无法全部显示的昵称");
            EXPECT_LE(Ink(all).right, scaled(100) + 1);
            EXPECT_EQ(Ink({0, scaled(20), all.right, scaled(44)}), Ink(all)) << "nothing sticks out";
        }
}

TEST_F(PaintTest, WhatLiesFarOutsideItsAncestorsIsPaintedThere)
{
    constexpr uint32_t red = 0xFFFF0000;
    Show(R"(<Frame name="Outer" size="10,10"><Frame name="Inner" size="10,10">
                <Frame name="Dot" size="60,4" background="#FF0000"/></Frame></Frame>
            <Frame name="Other" pos="0,100" size="10,10"/>)");
    const auto inner = Find<IQVFrame>(u"Inner");
    person->GetPixel({});
    Find(u"Dot")->SetPos(100, 20);
    EXPECT_EQ(person->GetPixel({110, 22}), red);
    inner->SetPos(100, 0);
    EXPECT_EQ(person->GetPixel({210, 22}), red);
    inner->SetParent(Find(u"Other"));
    EXPECT_EQ(person->GetPixel({210, 122}), red);

    const auto upright = Make<IQVTransform>();
    upright->SetAngles(0, 0, 90);
    Find(u"Dot")->SetTransform(upright);
    ASSERT_EQ(person->GetPixel({230, 145}), red);
    window->RedrawRect({225, 140, 235, 150});
    EXPECT_EQ(person->GetPixel({230, 145}), red);
}

TEST_F(PaintTest, LettersAreWholeAndPiledAccentsStayInTheirLine)
{
    for (const int32_t percent : {100, 150})
        for (const int32_t size : {12, 14, 18})
        {
            SCOPED_TRACE(std::to_string(size) + " at " + std::to_string(percent));
            SetScreenDpi({96 * percent / 100, 96 * percent / 100});
            const int32_t pixels = size * percent / 100;
            const RECT all{0, 0, 8 * pixels, 8 * pixels};
            Show(R"(<Label name="Name" pos="40,40" color="#FFFFFF" font="Font_)" + std::to_string(size) +
                 "px\"/>");
            const auto show = [&](std::u16string_view text)
            {
                Find<IQVLabel>(u"Name")->SetText(text);
                const RECT ink = Ink(all);
                window->Redraw();
                EXPECT_EQ(Ink(all), ink) << "nothing is left of another name, and nothing cut";
                return ink;
            };
            for (const std::u16string text :
                 {u"Ặ", u"Ǻ\u0301", u"gj\u0323", u"ې", u"إ\u0650", u"ຳ", u"国", u"😀"})
            {
                // On a canvas nothing cuts them.
                const CanvasPtr canvas = CreateCanvas(all.right, all.bottom);
                DrawText(canvas, {3 * pixels, 3 * pixels}, text, {.pixels = pixels}, 0xFFFFFFFF);
                const TexturePixels drawn = GetCanvasPixels(canvas);
                const RECT whole =
                    BoxAround(all, [&](int32_t x, int32_t y) { return drawn.Row(y)[size_t(x)] >> 24; });
                const RECT ink = show(text);
                EXPECT_EQ((SIZE{ink.Width(), ink.Height()}), (SIZE{whole.Width(), whole.Height()}))
                    << Util::Convert::Utf8FromWS(text);
            }
            const RECT plain = show(u"Z");
            const RECT piled = show(u"Z" + std::u16string(30, u'\u0302') + std::u16string(30, u'\u0323'));
            EXPECT_GE(piled.top, plain.top - pixels / 2);
            EXPECT_LE(piled.bottom, plain.bottom + pixels / 2);
            EXPECT_EQ(show(u"Z"), plain);
        }
}
