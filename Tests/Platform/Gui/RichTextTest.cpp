#include "Platform/Gui/IQVRichText.h"
#include "Tests/Platform/Gui/GuiTest.h"

using RichTextTest = GuiTest;

namespace
{
ComPtr<IKZData> MakeItem(std::u16string_view text)
{
    const auto item = Make<IKZData>();
    item->Set("content", text);
    item->Set("font", u"Font_14px");
    return item;
}
} // namespace

TEST_F(RichTextTest, TellsWhichItemWasClicked)
{
    Show(R"(<RichText name="Tip"/>)");
    const auto tip = Find<IQVRichText>(u"Tip");
    tip->AppendItem(u"text", MakeItem(u"加载失败，"));
    const int32_t end = tip->GetContentSize().cx;
    tip->AppendItem(u"link", MakeItem(u"重试"));
    EXPECT_EQ(tip->GetItem(0)->GetNumber<int32_t>("Type"), 1);
    EXPECT_EQ(tip->GetItem(1)->GetNumber<int32_t>("Type"), 2);
    EXPECT_FALSE(tip->GetItem(2));
    EXPECT_EQ(tip->AppendItem(u"picture", MakeItem(u"")), E_INVALIDARG);
    EXPECT_EQ(tip->GetSize(), tip->GetContentSize());

    std::vector<int32_t> clicked;
    listener.On(tip, QVEvent::ItemClick,
                [&](IKZData* data) { clicked.push_back(data->GetNumber<int32_t>("nIndex", -1)); });
    const auto click = [&](int32_t x)
    {
        person->Move(POINT{x, 10});
        person->Press();
        person->Release();
    };
    click(end - 3);
    EXPECT_EQ(person->GetCursor(), QVCursor::Default);
    click(end + 3);
    EXPECT_EQ(person->GetCursor(), QVCursor::Hand);
    EXPECT_EQ(clicked, (std::vector<int32_t>{1}));
}

TEST_F(RichTextTest, BreaksLinesAtItsWidth)
{
    Show(R"(<RichText name="Free"/><RichText name="Narrow" size="60,*"/>)");
    for (const char16_t* name : {u"Free", u"Narrow"})
        Find<IQVRichText>(name)->AppendText(u"一二三四五六七八九十", 0xFFFFFFFF);
    const SIZE free = Find(u"Free")->GetSize();
    const SIZE narrow = Find(u"Narrow")->GetSize();
    EXPECT_EQ(free.cx, 120);
    EXPECT_EQ(narrow, (SIZE{60, 2 * free.cy}));
}

TEST_F(RichTextTest, ANameTurnsNothingBesideIt)
{
    constexpr uint32_t red = 0xFFFF0000, green = 0xFF00FF00;
    Show(R"(<RichText name="Gift" size="300,20"/>)");
    const auto gift = Find<IQVRichText>(u"Gift");
    gift->AppendText(u"علي", red);
    gift->AppendText(u" + ", 0xFF0000FF);
    gift->AppendText(u"سارة", green);
    const auto leftmost = [this](uint32_t colour)
    {
        const uint32_t others = 0xFFFFFFFF & ~colour;
        for (int32_t x = 0; x < 300; ++x)
            for (int32_t y = 0; y < 20; ++y)
                if (const uint32_t pixel = person->GetPixel({x, y});
                    pixel & colour & 0xFFFFFF && !(pixel & others))
                    return x;
        return -1;
    };
    EXPECT_LT(leftmost(red), leftmost(green));
    gift->SetRunsLeft(true);
    EXPECT_GT(leftmost(red), leftmost(green));
}

TEST_F(RichTextTest, PiledAccentsStayInTheirText)
{
    Show(R"(<RichText name="Gift" pos="100,100"/>)");
    Find<IQVRichText>(u"Gift")->AppendText(
        u"Z" + std::u16string(30, u'\u0302') + std::u16string(30, u'\u0323'), 0xFFFFFFFF);
    const RECT text = Find(u"Gift")->GetRect();
    const uint32_t ground = person->GetPixel({0, 0});
    for (int32_t x = text.left; x < text.right; ++x)
        for (int32_t y = 0; y < 300; ++y)
            ASSERT_TRUE((y >= text.top && y <= text.bottom + 2) || person->GetPixel({x, y}) == ground) << y;
}
