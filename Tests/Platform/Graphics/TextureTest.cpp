#include "Platform/Graphics/Canvas.h"
#include "Platform/Graphics/IQVImageObject.h"
#include "Platform/Graphics/ScreenDpi.h"

#include "Tests/Platform/Graphics/Pictures.h"
#include "Tests/Platform/OwnFolder.h"

#include <gtest/gtest.h>

#include <filesystem>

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

// With a resource folder of its own.
class DrawingTest : public testing::Test
{
protected:
    DrawingTest() { FS::SetResourceFolder(own.path + u"/Resources"); }
    ~DrawingTest() override { FS::SetResourceFolder(u""); }

    bool Loads(const std::u16string& path, std::string_view content)
    {
        EXPECT_TRUE(FS::WriteFile(path, content));
        FS::SetResourceFolder(FS::GetResourceFolder()); // with the new file
        return image->Load(path);
    }

    OwnFolder own;
    const ComPtr<IQVImageObject> image = Make<IQVImageObject>();
};
} // namespace

// A screen that is too small for the room has less than 96 dots per inch.
TEST(Texture, IsDrawnWholeAtEveryDensity)
{
    constexpr uint32_t red = 0xFFFF0000;
    const auto picture = OneColour(20, 20, 0xFF000000);
    const auto pixels = GetTexturePixels(picture);
    for (int32_t y = 0; y < 20; ++y)
        std::ranges::fill(pixels.Row(y).subspan(10), red);
    for (const int32_t dpi : {72, 96, 144})
    {
        SCOPED_TRACE(dpi);
        SetScreenDpi({dpi, dpi});
        const int32_t beyondMiddle = 12 * dpi / 96;
        EXPECT_EQ(PixelAt(ResizeTexture(picture, 20, 20), beyondMiddle, 0), red);
        const CanvasPtr canvas = CreateScaledCanvas(20, 20);
        DrawImage(canvas, picture, {0, 0, 20, 20});
        EXPECT_EQ(GetCanvasPixels(canvas).Row(0)[beyondMiddle], red);
    }
    SetScreenDpi({96, 96});
}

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
    const std::pair<std::string, SIZE> cases[] = {{PlainPicture(0xFFFF0000, 10), {10, 10}},
                                                  {std::string(twoFrames), {2, 1}}};
    for (const auto& [bytes, size] : cases)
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

TEST_F(DrawingTest, IsSharpAtAnySize)
{
    Loads(u"platformres:half.svg",
          "<svg xmlns='http://www.w3.org/2000/svg' width='2' height='1'><rect width='1' height='1'/></svg>");
    const auto canvas = CreateCanvas(200, 100);
    DrawImage(canvas, image->GetTexture(), {0, 0, 200, 100});
    const auto drawn = CanvasToTexture(canvas);
    EXPECT_EQ(PixelAt(drawn, 98, 50), 0xFF000000);
    EXPECT_EQ(PixelAt(drawn, 101, 50), 0u);
}

TEST_F(DrawingTest, IsAnotherPictureOnceItsFileIsWrittenAnew)
{
    const std::u16string file = own.path + u"/head.png";
    std::filesystem::file_time_type written;
    for (const uint32_t colour : {0xFFFF0000, 0xFF0000FF})
    {
        EXPECT_TRUE(FS::WriteFile(file, PlainPicture(colour, 10)));
        std::filesystem::last_write_time(file, written += std::chrono::seconds(1));
        EXPECT_TRUE(image->Load(file));
        EXPECT_EQ(PixelAt(image->GetTexture(), 0, 0), colour);
    }
}

TEST_F(DrawingTest, IsReadFromTheResourceFolderOnly)
{
    EXPECT_TRUE(Loads(u"platformres:red.svg", redSquare));
    for (const auto& elsewhere : {own.path + u"/red.svg", own.path + u"/Resources2/red.svg",
                                  std::u16string(u"platformres:../../red.svg")})
        EXPECT_FALSE(Loads(elsewhere, redSquare)) << Util::Convert::Utf8FromWS(elsewhere);

    const std::string plain(redSquare);
    const std::string gzipped("\x1F\x8B\x08\x00\x00\x00\x00\x00\x02\x03\xB3\x29\x2E\x4B\x57\x28\xCF\x4C"
                              "\x29\xC9\xB0\x55\x37\x54\x57\xC8\x48\xCD\x4C\xCF\x28\x01\x31\xF5\xED\x00"
                              "\x70\xED\xD5\x0F\x1B\x00\x00\x00",
                              44);
    const std::string posingAsWebp = "<!--    WEBP-->" + plain;
    const std::string pixelsOfAnotherKind = "P1 1 1 1\n";
    for (const auto& foreign : {plain, "\xEF\xBB\xBF" + plain, gzipped, posingAsWebp, pixelsOfAnotherKind})
    {
        EXPECT_FALSE(Loads(u"GlobalSysTemp:download", foreign)) << foreign;
        EXPECT_FALSE(Make<IQVEncodedImage>()->LoadBytes(foreign)) << foreign;
        EXPECT_TRUE(CxImage::Decode(foreign).IsEmpty()) << foreign;
    }
}
