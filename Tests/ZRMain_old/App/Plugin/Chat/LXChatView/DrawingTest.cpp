#include "Tests/Platform/Graphics/Pictures.h"
#include "Tests/Platform/OwnFolder.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichImage/FaceMgrEx.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichImage/RichImgMgr.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/UIBase/Canvas.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace
{
constexpr uint32_t white = 0xFFFFFFFF;

std::vector<uint32_t> Pixels(const CCanvas& canvas)
{
    const uint32_t* const first = canvas.GetBits().Row(0).data();
    return {first, first + canvas.GetWidth() * canvas.GetHeight()};
}
} // namespace

TEST(CCanvas, DrawsWithItsPenAndBrushInsideItsClip)
{
    CCanvas canvas;
    canvas.FillAll(0);
    canvas.Noise(5);
    EXPECT_TRUE(canvas.Resize(4, 3));
    canvas.SetPenColor(0x0000FF);
    canvas.SetBrushColor(0xFF0000);
    canvas.SetClip({0, 0, 2, 3});
    canvas.Rectangle({0, 0, 3, 3});
    EXPECT_FALSE(canvas.Resize(4, 3));
    EXPECT_THAT(canvas.GetBits().Row(1), ElementsAre(0xFFFF0000, 0xFF0000FF, white, white));

    CCanvas other;
    other.Resize(3, 2);
    canvas.CopyToBuffer(other.GetBits(), {1, 0});
    EXPECT_THAT(other.GetBits().Row(1), ElementsAre(white, 0xFFFF0000, 0xFF0000FF));
    other.StretchTo(canvas.GetSurface(), {0, 0, 1, 1}, {0, 0, 4, 3});
    EXPECT_THAT(Pixels(canvas), testing::Each(white));
}

TEST(CCanvas, WorksOnItsPixels)
{
    CCanvas canvas;
    canvas.Resize(3, 1);
    canvas.GradientFill({-1, 0, 3, 1}, 0x000000, 0x000080, false);
    EXPECT_THAT(Pixels(canvas), ElementsAre(0xFF400000, 0xFF600000, 0xFF800000));
    canvas.Wave(true, 1.5, 1.5);
    EXPECT_THAT(Pixels(canvas), ElementsAre(0xFF400000, 0xFF400000, 0xFF000000));
    canvas.SetAlpha(0x80);
    EXPECT_EQ(Pixels(canvas).front(), 0x80200000);

    canvas.Resize(100, 100);
    const auto noisy = [&](int32_t level)
    {
        canvas.FillAll(0xFFFFFF);
        canvas.Noise(level);
        return 10'000 - std::ranges::count(Pixels(canvas), white);
    };
    EXPECT_EQ(noisy(0), 0);
    EXPECT_NEAR(noisy(1), 950, 100);
    EXPECT_NEAR(noisy(15), 6320, 300);
}

TEST(Faces, AllHaveAPictureAndSomeMove)
{
    CFaceMgrEx faces;
    faces.LoadFaces();
    ASSERT_EQ(faces.GetCount(), 85u);
    int moving = 0;
    for (int32_t number = 0; number < 85; ++number)
    {
        CGifDrawPlus picture;
        EXPECT_TRUE(picture.LoadImage(faces.FindFace(number)->path)) << number;
        moving += picture.GetFrameCount() > 1;
    }
    EXPECT_GE(moving, 6);
    faces.AddFace(90, faces.FindFace(3)->name, u"");
    EXPECT_TRUE(!faces.FindFace(3) && faces.FindFace(90) && !faces.FindFace(-1));
}

TEST(Pictures, AreFittedAndShared)
{
    const OwnFolder folder;
    CRichImgMgr pictures;
    const std::pair<SIZE, SIZE> cases[] = {{{1000, 500}, {486, 243}},
                                           {{300, 800}, {150, 400}},
                                           {{1000, 2000}, {486, 972}},
                                           {{5000, 1}, {486, 1}}};
    const std::u16string path = folder.path + u"/photo";
    for (const auto& [size, shown] : cases)
    {
        CxImage(size.cx, size.cy).Save(path, CxImage::Format::Bmp);
        const TRICHIMGPOS& first = *pictures.NewPlacement(path, u"", nullptr);
        EXPECT_EQ(first.picture->GetSize(), shown);
        const uint32_t second = pictures.NewPlacement(path, u"", nullptr)->id;
        pictures.ReleasePlacement(first.id, true);
        EXPECT_TRUE(pictures.FindPicture(path));
        pictures.ReleasePlacement(second, true);
        EXPECT_FALSE(pictures.FindPicture(path));
    }
}

TEST(Pictures, AreSavedAsTheEndingSaysOrNotAtAll)
{
    using enum CxImage::Format;
    const OwnFolder folder;
    const struct
    {
        bool isGif;
        std::u16string_view name;
        CxImage::Format written;
    } cases[] = {{false, u"a.jpg.png", Png},    {false, u"b.JPG", Jpeg},    {true, u"c.bmp", Bmp},
                 {true, u"d.gif", Gif},         {false, u"e.gif", Unknown}, {false, u"f.ico", Unknown},
                 {false, u"g.png.txt", Unknown}};
    for (const auto& [isGif, name, written] : cases)
    {
        const std::u16string source = FS::CombineQNC(folder.path, u"from-").append(name),
                             path = FS::CombineQNC(folder.path, name);
        FS::WriteFile(source, isGif ? std::string(twoFrames) : PlainPicture(white, 4));
        CGifDrawPlus picture;
        ASSERT_TRUE(picture.LoadImage(source));
        EXPECT_EQ(picture.SaveAs(path), written != Unknown);
        EXPECT_EQ(CxImageHelper::FindFormat(FS::ReadFile(path).value_or("")), written);
        EXPECT_EQ(picture.GetFrameDelay(), 100);
        EXPECT_EQ(picture.GetFrameDelay(picture.NextFrame()), isGif ? 120 : 100);
    }
    EXPECT_EQ(FS::ReadFile(folder.path + u"/d.gif"), twoFrames);
}
