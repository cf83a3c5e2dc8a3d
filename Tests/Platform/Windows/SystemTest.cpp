#include "Platform/Windows/System.h"

#include "Platform/Gui/IQVEdit.h"
#include "Platform/Windows/Clipboard.h"
#include "Tests/Platform/Gui/GuiTest.h"

using SystemTest = GuiTest;

TEST_F(SystemTest, SharesTheClipboardWithTheInputs)
{
    Show(R"(<Edit name="edit" size="200,28"/>)");
    EXPECT_TRUE(SetClipboardText(u"飞机票 🎉"));
    person->Click(u"edit");
    person->Key('V', QVMessage::Ctrl);
    person->Type(u"!");
    person->Key('A', QVMessage::Ctrl);
    person->Key('X', QVMessage::Ctrl);
    EXPECT_EQ(GetClipboardText(), u"飞机票 🎉!");
}

TEST_F(SystemTest, KnowsThePointersPlaceOnTheScreen)
{
    Show(R"(<Frame name="spot" pos="40,60" size="20,20"/>)");
    window->MoveToScreen(100, 200);
    person->Move(Find(u"spot"));
    EXPECT_EQ(GetCursorPos(), (POINT{150, 270}));
}
