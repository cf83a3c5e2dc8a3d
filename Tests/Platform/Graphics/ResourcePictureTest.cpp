#include "Platform/Core/Format.h"
#include "Platform/Core/Ini.h"
#include "Platform/Graphics/Canvas.h"
#include "Platform/Graphics/IQVImageObject.h"
#include "Platform/Graphics/PictureFile.h"
#include "Tests/Platform/Graphics/Pictures.h"
#include "Tests/Platform/Gui/GuiTest.h"

namespace
{
class ResourcePictureTest : public GuiTest
{
protected:
    ~ResourcePictureTest() override { FS::SetResourceFolder(u""); }

    static TexturePtr Load(std::u16string_view path)
    {
        const auto image = Make<IQVImageObject>();
        image->Load(path);
        return image->GetTexture();
    }
    static bool IsColourful(uint32_t pixel)
    {
        const auto [least, most] = std::minmax({pixel >> 16 & 255, pixel >> 8 & 255, pixel & 255});
        return most - least > 8;
    }
};
} // namespace

TEST_F(ResourcePictureTest, IsFoundAsPngInWhateverFormItIsKept)
{
    const std::u16string pictures = folder.path + u"/Resources/Pictures/";
    const std::string lines = "<svg xmlns='http://www.w3.org/2000/svg' width='7' height='7'/>";
    const std::pair<const char16_t*, std::string> files[] = {
        {u"Gift/all.png", PlainPicture(0xFFFF0000, 10)},
        {u"Gift/all.svg", lines},
        {u"Gift/Lines.svg", lines},
        {u"Gift/Lines.gif", std::string(twoFrames)},
        {u"Gift/moving.gif", std::string(twoFrames)},
        {u"Emoji.ini", "[Gift]\nall = 🌹\nmoving = 🌹\nRose = 🌹 a remark"}};
    for (const auto& [name, content] : files)
        FS::WriteFile(pictures + name, content);
    FS::SetResourceFolder(folder.path + u"/Resources");

    const std::pair<std::u16string, int32_t> widths[] = {
        {u"platformres:Gift/all.png", 10},   {u"platformRes:\\gift\\lines.PNG", 7},
        {u"platformres:Gift/moving.png", 2}, {u"platformres:gift\\rose.png", 128},
        {pictures + u"Gift/Rose.png", 128},  {u"platformres:Gift/Rose.svg", 0},
        {u"platformres:Face/Rose.png", 0},   {folder.path + u"/Gift/Rose.png", 0}};
    for (const auto& [path, width] : widths)
    {
        SCOPED_TRACE(Util::Convert::Utf8FromWS(path));
        EXPECT_EQ(GetTextureSize(Load(path)).cx, width);
        EXPECT_EQ(PictureFile::Exists(path), width != 0);
    }
}

// A sign that the font lacks comes out as an empty box, or as nothing.
TEST_F(ResourcePictureTest, EveryEmojiOfTheTableIsInColour)
{
    std::string sheet;
    Util::Ini::Read(Util::Convert::WSFromUtf8(FS::ReadFile(u"platformres:Emoji.ini").value()),
                    [&](auto section, auto name, auto)
                    {
                        const auto path = Format(u"platformres:%s/%s.png", section, name);
                        const auto pixels = GetTexturePixels(Load(path));
                        ptrdiff_t colourful = 0;
                        for (int32_t y = 0; y < pixels.Size().cy; ++y)
                            colourful += std::ranges::count_if(pixels.Row(y), IsColourful);
                        EXPECT_GT(colourful, 100) << Util::Convert::Utf8FromWS(path);
                        sheet += R"(<Image size="36,36" margins="2,2,2,2" picture=")" +
                                 Util::Convert::Utf8FromWS(path) + R"("/>)";
                    });
    Show(R"(<Panel orient="WRAP" fill="1">)" + sheet + "</Panel>", R"(size="600,400")");
    person->LeavePicture("emoji");
}

TEST_F(ResourcePictureTest, EmojiInTextsAreInColourToo)
{
    Show(R"(<Label text="😀" font="Font_18px" size="24,24"/>)");
    int colourful = 0;
    for (int32_t x = 0; x < 24; ++x)
        colourful += IsColourful(person->GetPixel({x, 12}));
    EXPECT_GT(colourful, 10);
}
