#include "Platform/Graphics/CxImage.h"

#include "Tests/Platform/Graphics/Pictures.h"

#include <gtest/gtest.h>

namespace
{
// Red on the left, green on the right.
CxImage TwoColours()
{
    CxImage picture(20, 10);
    for (int32_t y = 0; y < 10; ++y)
        for (int32_t x = 0; x < 20; ++x)
            picture.Row(y)[x] = x < 10 ? 0xFFFF0000 : 0xFF00FF00;
    return picture;
}
} // namespace

TEST(CxImage, ReadsWhatItWrote)
{
    using Format = CxImage::Format;
    const std::pair<Format, Format> written[] = {{Format::Bmp, Format::Bmp},
                                                 {Format::Jpeg, Format::Jpeg},
                                                 {Format::Png, Format::Png},
                                                 {Format::Webp, Format::Webp},
                                                 {Format::Gif, Format::Png}};
    for (const auto& [asked, found] : written)
    {
        const CxImage read = CxImage::Decode(TwoColours().Encode(asked));
        EXPECT_EQ(read.GetFormat(), found);
        ASSERT_EQ(read.Size(), (SIZE{20, 10}));
        EXPECT_NEAR(int(read.Row(5)[2] >> 16 & 0xFF), 255, 3);
        EXPECT_NEAR(int(read.Row(5)[17] >> 8 & 0xFF), 255, 3);
    }
}

TEST(CxImage, RefusesBrokenFiles)
{
    std::string cut = TwoColours().Encode(CxImage::Format::Png);
    cut.resize(cut.size() / 3);
    for (const std::string_view broken :
         {std::string_view(), std::string_view("no picture"), std::string_view(cut), twoFrames.substr(0, 20),
          std::string_view("<svg width='9'")})
        EXPECT_TRUE(CxImage::Decode(broken).IsEmpty()) << broken.size();
    EXPECT_TRUE(CxImage::Load(u"/no/such/file.png").IsEmpty());
}

TEST(CxImage, ReadsAllFramesOfAGif)
{
    EXPECT_EQ(CxImageHelper::FindFormat(twoFrames), CxImage::Format::Gif);
    const auto frames = CxImageHelper::LoadGif(twoFrames);
    ASSERT_EQ(frames.size(), 2u);
    EXPECT_EQ(frames[0].delay, 7);
    EXPECT_EQ(frames[1].delay, 12);
    EXPECT_EQ(frames[0].picture.Row(0)[0], 0xFFFF0000);
    EXPECT_EQ(frames[0].picture.Row(0)[1] >> 24, 0u);
    EXPECT_EQ(frames[1].picture.Row(0)[1], 0xFF0000FF);
}

TEST(CxImage, CutsAndResamples)
{
    const CxImage right = TwoColours().Crop({10, 0, 99, 5});
    EXPECT_EQ(right.Size(), (SIZE{10, 5}));
    EXPECT_EQ(right.Row(4)[0], 0xFF00FF00);
    EXPECT_TRUE(TwoColours().Crop({30, 0, 40, 5}).IsEmpty());

    const CxImage small = TwoColours().Resample(4, 2);
    EXPECT_EQ(small.Size(), (SIZE{4, 2}));
    EXPECT_EQ(small.Row(1)[0], 0xFFFF0000);
    EXPECT_TRUE(TwoColours().Resample(0, 2).IsEmpty());
}
