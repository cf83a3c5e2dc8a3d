#include "Platform/Windows/System.h"

#include "Platform/Gui/IQVEdit.h"
#include "Platform/Windows/Clipboard.h"
#include "Tests/Platform/Gui/GuiTest.h"

#include <QClipboard>
#include <QGuiApplication>

using SystemTest = GuiTest;

TEST_F(SystemTest, SharesTheClipboardWithTheInputs)
{
    Show(R"(<Edit name="edit" size="200,28"/>)");
    EXPECT_TRUE(SetClipboardText(u"\uFFFE飞机票"));
    EXPECT_EQ(GetClipboardText(), u"\uFFFE飞机票");
    EXPECT_TRUE(SetClipboardText(u"飞机票 🎉"));
    person->Click(u"edit");
    person->Key('V', QVMessage::Ctrl);
    person->Type(u"!");
    person->Key('A', QVMessage::Ctrl);
    person->Key('X', QVMessage::Ctrl);
    EXPECT_EQ(GetClipboardText(), u"飞机票 🎉!");
    SetClipboardText(std::u16string(2'000'000, u'字'));
    EXPECT_EQ(GetClipboardText().size(), 1'000'000u) << "the window would stand still while it reads more";
}

TEST_F(SystemTest, KnowsThePointersPlaceOnTheScreen)
{
    Show(R"(<Frame name="spot" pos="40,60" size="20,20"/>)");
    window->MoveToScreen(100, 200);
    person->Move(Find(u"spot"));
    EXPECT_EQ(GetCursorPos(), (POINT{150, 270}));
}

TEST_F(SystemTest, KeepsSeveralFormatsInTheirOrder)
{
    const uint32_t own = RegisterClipboardFormatW(u"Own Format");
    const std::string bytes("a\0\xFF\0", 4);
    ClipboardData data;
    data.SetData(own, std::string("replaced"));
    data.SetData(CF_HDROP, ClipboardData::Files{u"/tmp/你 好.png"});
    data.SetData(CF_DIB, CxImage(3, 2));
    data.SetData(CF_UNICODETEXT, std::u16string(u"two\r\nlines"));
    data.SetData(own, bytes);
    ASSERT_TRUE(SetClipboardData(data));

    const ClipboardData read = GetClipboardData();
    EXPECT_EQ(read.GetFormats(), (std::vector<uint32_t>{own, CF_HDROP, CF_DIB, CF_UNICODETEXT}));
    EXPECT_EQ(read.GetData<std::string>(own), bytes);
    EXPECT_EQ(read.GetData<ClipboardData::Files>(CF_HDROP), ClipboardData::Files{u"/tmp/你 好.png"});
    EXPECT_EQ(read.GetData<CxImage>(CF_DIB).Size(), (SIZE{3, 2}));
    EXPECT_EQ(read.GetData<std::u16string>(CF_UNICODETEXT), u"two\r\nlines");
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "two\nlines") << "as other programs here have them";
    SetClipboardText(u"other");
    EXPECT_EQ(read.GetData<std::string>(own), "") << "its source has gone";
}
