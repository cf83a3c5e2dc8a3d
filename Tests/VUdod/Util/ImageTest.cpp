#include "VUdod/Base/Util/Image.h"

#include <gtest/gtest.h>

namespace
{
CxImage OneColour(uint32_t colour, CxImage::Alpha alpha, int32_t width = 2)
{
    CxImage picture(width, 2);
    for (int32_t y = 0; y < 2; ++y)
        std::ranges::fill(picture.Row(y), colour);
    picture.SetAlpha(alpha);
    return picture;
}
} // namespace

TEST(Image, TakesTheShapeOfAMask)
{
    using Alpha = CxImage::Alpha;
    struct
    {
        uint32_t target;
        uint32_t mask;
        uint32_t result;
    } const cases[] = {
        {0xFF102030, 0x00FFFFFF, 0x00000000},
        {0xFFFFFFFF, 0x80000000, 0x80808080},
        {0x40FFFFFF, 0x80000000, 0x40FFFFFF},
        {0xFF102030, 0xFF000000, 0xFF102030},
    };
    for (const auto& [target, mask, result] : cases)
    {
        CxImage picture = OneColour(target, Alpha::None);
        EXPECT_TRUE(ZRUtil::Image::ApplyAlphaMask(picture, OneColour(mask, Alpha::Plain)));
        EXPECT_EQ(picture.Row(1)[1], result);

        const auto texture =
            ZRUtil::Image::CreateTextureImage(OneColour(target, Alpha::Multiplied))->GetTexture();
        const auto maskTexture =
            ZRUtil::Image::CreateTextureImage(OneColour(mask, Alpha::Multiplied))->GetTexture();
        EXPECT_TRUE(ZRUtil::Image::ClipTextureAlpha(texture, maskTexture));
        EXPECT_EQ(GetTexturePixels(texture).Row(1)[1], result);
    }
}

TEST(Image, RefusesMasksThatDoNotFit)
{
    using Alpha = CxImage::Alpha;
    CxImage picture = OneColour(0xFFFFFFFF, Alpha::None);
    EXPECT_FALSE(ZRUtil::Image::ApplyAlphaMask(picture, OneColour(0, Alpha::Plain, 3)));
    EXPECT_FALSE(ZRUtil::Image::ApplyAlphaMask(picture, OneColour(0, Alpha::None)));
    EXPECT_FALSE(ZRUtil::Image::ClipTextureAlpha(CreateTexture(2, 2), CreateTexture(2, 3)));
    EXPECT_FALSE(ZRUtil::Image::ClipTextureAlpha(CreateTexture(2, 2), nullptr));
}

TEST(Image, MultipliesColoursOnce)
{
    using Alpha = CxImage::Alpha;
    for (const auto& [alpha, shown] :
         {std::pair(Alpha::Plain, 0x80808080), std::pair(Alpha::Multiplied, 0x80FFFFFF),
          std::pair(Alpha::None, 0x80FFFFFF)})
    {
        const auto image = ZRUtil::Image::CreateTextureImage(OneColour(0x80FFFFFF, alpha));
        EXPECT_EQ(GetTexturePixels(image->GetTexture()).Row(0)[0], shown);
    }
    EXPECT_FALSE(ZRUtil::Image::CreateTextureImage(CxImage()));
}
