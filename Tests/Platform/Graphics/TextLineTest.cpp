#include "Platform/Graphics/TextLine.h"

#include <QString>

#include <gtest/gtest.h>

namespace
{
std::vector<uint32_t> Drawn(const FontSpec& font, std::u16string_view text)
{
    const CanvasPtr canvas = CreateCanvas(60, 30);
    DrawText(canvas, {0, 0}, text, font, 0xFFFFFFFF);
    const TexturePixels pixels = GetCanvasPixels(canvas);
    return {pixels.Row(0).data(), pixels.Row(0).data() + 60 * 30};
}

// The clusters as they stand, from the left; a picture's room is "_". They must leave no gap.
std::u16string FromTheLeft(std::u16string_view text, bool runsLeft = false)
{
    const TextRuler ruler({.pixels = 20});
    const auto clusters = ruler.Measure(text);
    std::vector<TextLine::Part> parts;
    for (const auto& cluster : clusters)
        parts.push_back(
            {cluster.text == u"_" ? u"" : std::u16string_view(cluster.text), cluster.width, {&ruler}});
    const TextLine line(parts, runsLeft);
    std::map<int32_t, size_t> byLeft;
    for (size_t part = 0; part < parts.size(); ++part)
        byLeft[line.GetPlaces()[part].left] = part;
    std::u16string shown;
    int32_t end = 0;
    for (const auto& [left, part] : byLeft)
    {
        EXPECT_EQ(left, end);
        end = line.GetPlaces()[part].right;
        shown += clusters[part].text;
    }
    return shown;
}
} // namespace

TEST(TextLine, DrawsEachStyleDifferently)
{
    const FontSpec specs[] = {{.pixels = 16},
                              {.pixels = 16, .isBold = true},
                              {.pixels = 16, .isItalic = true},
                              {.pixels = 16, .isUnderlined = true},
                              {.pixels = 16, .isStruckOut = true},
                              {.face = u"Noto Serif CJK SC", .pixels = 16}};
    std::set<std::vector<uint32_t>> pictures;
    for (const FontSpec& spec : specs)
        pictures.insert(Drawn(spec, u"你好a"));
    EXPECT_EQ(pictures.size(), std::size(specs));
}

TEST(TextLine, EachScriptRunsItsOwnWay)
{
    const struct
    {
        std::u16string_view text, shown;
        bool runsLeft = false;
    } cases[] = {{u"你好abc", u"你好abc"},
                 {u"abc שלום!", u"abc םולש!"},
                 {u"שלום!", u"!םולש", true},
                 {u"你 سلام_لا 😀 3", u"你 3 😀 ال_مالس"},
                 {u"ab سلام 12 x", u"ab 12 مالس x"}};
    for (const auto& [text, shown, runsLeft] : cases)
        EXPECT_EQ(FromTheLeft(text, runsLeft), shown);
    EXPECT_EQ(Drawn({.pixels = 20}, u"a\u202Ebc"), Drawn({.pixels = 20}, u"abc")) << "whatever a name holds";
}

TEST(TextLine, AnEmojiDoesNotTellWhichWayATextRuns)
{
    for (const std::u16string emoji : {u"😀", u"🇸🇦", u"🆗", u"🅰️", u"㊗️"})
    {
        EXPECT_TRUE(TextLine::RunsLeft(emoji + u" שלום abc"));
        EXPECT_FALSE(TextLine::RunsLeft(emoji + u" abc שלום"));
    }
}

TEST(TextLine, AKeyWithoutItsCapIsADigit)
{
    EXPECT_EQ(Drawn({.pixels = 20}, u"3\uFE0F"), Drawn({.pixels = 20}, u"3"));
}

TEST(TextLine, LettersOfAWordJoin)
{
    const TextRuler ruler({.pixels = 20});
    const auto widthOf = [&](std::u16string_view text)
    {
        double width = 0;
        for (const TextRuler::Cluster& cluster : ruler.Measure(text))
            width += cluster.width;
        return width;
    };
    EXPECT_LT(widthOf(u"ببب"), widthOf(u"ب ب ب") - 2 * widthOf(u" ") - 5);
    EXPECT_NE(Drawn({.pixels = 20}, u"بب"), Drawn({.pixels = 20}, u"ب\u200Cب")) << "which keeps them apart";
}

TEST(TextLine, ALetterIsAsWideBesideAWordThatRunsTheOtherWay)
{
    const TextRuler ruler({.pixels = 20});
    for (const auto text : {u"שלוםЖ", u"Жשלום", u"שלום…٣٤"})
        for (const TextRuler::Cluster& cluster : ruler.Measure(text))
            EXPECT_NEAR(cluster.width, ruler.Measure(cluster.text)[0].width, 0.1);
}

// To open all fonts takes half a second for each script and size.
TEST(TextLine, ForAScriptThatFewHaveNotEveryFontIsOpened)
{
    static int inVain;
    inVain = 0;
    const auto previous = qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString& text)
                                                 { inVain += text.contains("OpenType support missing"); });
    const std::u16string_view scripts = u"अঅਅઅଅஅఅಅഅඅកܐޖߊ";
    Drawn({.pixels = 17}, scripts);
    qInstallMessageHandler(previous);
    EXPECT_LE(inVain, std::ssize(scripts));
}
