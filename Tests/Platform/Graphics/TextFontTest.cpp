#include "Platform/Graphics/TextFont.h"

#include <gtest/gtest.h>

namespace
{
std::vector<uint32_t> Drawn(const FontSpec& spec, std::u16string_view text)
{
    const CanvasPtr canvas = CreateCanvas(60, 30);
    TextFont(spec).Draw(canvas, {0, 0}, text, 0xFFFFFFFF);
    const TexturePixels pixels = GetCanvasPixels(canvas);
    return {pixels.Row(0).data(), pixels.Row(0).data() + 60 * 30};
}
} // namespace

TEST(TextFont, DrawsEachStyleDifferently)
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

TEST(TextFont, DrawsAJoinedEmojiAsOneAndInColour)
{
    const TextFont font({.pixels = 16});
    EXPECT_EQ(font.Measure(u"你好").cx, 32);
    EXPECT_EQ(font.Measure(u"👨‍👩‍👧").cx, font.Measure(u"👨").cx);
    for (const std::u16string_view emoji : {u"😄", u"❤️"})
        EXPECT_TRUE(std::ranges::any_of(Drawn({.pixels = 16}, emoji), [](uint32_t pixel)
                                        { return (pixel >> 16 & 255) > (pixel & 255) + 100; }));
}

TEST(TextFont, RemembersWhatIsInUseAndForgetsTheRest)
{
    const TextFont font({});
    const std::weak_ptr often = font.Shape(u"a"), once = font.Shape(u"b");
    for (char16_t c = 0x4E00; c < 0x4E00 + 5000; ++c)
    {
        font.Shape({&c, 1});
        ASSERT_EQ(font.Shape(u"a"), often.lock());
    }
    EXPECT_TRUE(once.expired());
}
