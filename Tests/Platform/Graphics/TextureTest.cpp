#include "Platform/Graphics/Canvas.h"
#include "Platform/Graphics/IQVImageObject.h"

#include "Tests/Platform/Graphics/Pictures.h"

#include <gtest/gtest.h>

namespace
{
TexturePtr OneColour(int32_t width, int32_t height, uint32_t colour)
{
    const auto texture = CreateTexture(width, height);
    const auto pixels = GetTexturePixels(texture);
    for (int32_t y = 0; y < height; ++y)
        std::ranges::fill(pixels.Row(y), colour);
    return texture;
}

uint32_t PixelAt(const TexturePtr& texture, int32_t x, int32_t y)
{
    return GetTexturePixels(texture).Row(y)[x];
}
} // namespace

TEST(Texture, ShowsItsPixelsAsTheFilterSays)
{
    struct
    {
        uint32_t colour;
        uint32_t filter;
        uint32_t shown;
    } const cases[] = {
        {0x80400000, OwnAlpha, 0xFF40007F},
        {0x80400000, 0, 0xFF400000},
        {0xFFFF00FF, ColourKey | 0xFF00FF, 0xFF0000FF},
        {0xFFFF00FE, ColourKey | 0xFF00FF, 0xFFFF00FE},
    };
    for (const auto& [colour, filter, shown] : cases)
    {
        const auto texture = OneColour(4, 4, colour);
        SetTextureFilter(texture, filter);
        const auto canvas = CreateCanvas(4, 4);
        FillCanvas(canvas, {0, 0, 4, 4}, 0xFF0000FF);
        DrawImage(canvas, texture, {0, 0, 4, 4});
        EXPECT_EQ(PixelAt(CanvasToTexture(canvas), 1, 1), shown) << std::hex << colour << ' ' << filter;
    }
}

TEST(Texture, AnswersForMissingOnes)
{
    EXPECT_FALSE(CreateTexture(0, 5));
    EXPECT_FALSE(CreateCanvas(-1, 5));
    EXPECT_FALSE(ResizeTexture(nullptr, 5, 5));
    EXPECT_FALSE(GetTexturePixels(nullptr));
    EXPECT_EQ(GetTextureSize(nullptr), SIZE());
    DrawImage(nullptr, OneColour(1, 1, 0), {0, 0, 1, 1});
    EXPECT_FALSE(CanvasToTexture(nullptr));
}

TEST(ImageObject, TakesAnyPictureAndRefusesTheRest)
{
    const auto encoded = Make<IQVEncodedImage>();
    const auto image = Make<IQVImageObject>();
    for (const auto& [bytes, size] : {std::pair(redSquare, SIZE{10, 10}), std::pair(twoFrames, SIZE{2, 1})})
    {
        EXPECT_TRUE(encoded->LoadBytes(bytes));
        image->SetImage(encoded);
        EXPECT_EQ(GetTextureSize(image->GetTexture()), size);
        EXPECT_EQ(PixelAt(image->GetTexture(), 0, 0), 0xFFFF0000);
    }
    EXPECT_FALSE(encoded->LoadBytes("rubbish"));
    EXPECT_FALSE(image->Load(u"/no/such/picture.png"));
    EXPECT_FALSE(image->GetTexture());
}

TEST(ImageObject, DrawsLinesSharplyAtAnySize)
{
    const auto encoded = Make<IQVEncodedImage>();
    encoded->LoadBytes(
        "<svg xmlns='http://www.w3.org/2000/svg' width='2' height='1'><rect width='1' height='1'/></svg>");
    const auto canvas = CreateCanvas(200, 100);
    DrawImage(canvas, encoded->GetTexture(), {0, 0, 200, 100});
    const auto drawn = CanvasToTexture(canvas);
    EXPECT_EQ(PixelAt(drawn, 98, 50), 0xFF000000);
    EXPECT_EQ(PixelAt(drawn, 101, 50), 0u);
}
