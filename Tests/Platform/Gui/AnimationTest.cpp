#include "Platform/Gui/IQVAnimation.h"
#include "Tests/Platform/Graphics/Pictures.h"
#include "Tests/Platform/Gui/GuiTest.h"

using AnimationTest = GuiTest;

TEST_F(AnimationTest, PlaysWhileItIsSeen)
{
    Show(R"(<Animation name="Face" size="20,10"/>)");
    const std::u16string file = folder.path + u"/face.png";
    FS::WriteFile(file, twoFrames);
    const auto face = Find<IQVAnimation>(u"Face");
    face->Load(file);
    const auto colour = [this] { return person->GetPixel({2, 5}); };
    EXPECT_EQ(colour(), 0xFFFF0000);
    Clock::Advance(69);
    EXPECT_EQ(colour(), 0xFFFF0000);
    Clock::Advance(1);
    EXPECT_EQ(colour(), 0xFF0000FF);
    Clock::Advance(120);
    EXPECT_EQ(colour(), 0xFFFF0000);

    face->SetHidden(true);
    Clock::Advance(1000);
    EXPECT_TRUE(loop.IsIdle());
    face->SetHidden(false);
    colour();
    EXPECT_FALSE(loop.IsIdle());

    face->Load(u"/no/such/file.gif");
    EXPECT_TRUE(loop.IsIdle());
    face->Load(u"");
}
