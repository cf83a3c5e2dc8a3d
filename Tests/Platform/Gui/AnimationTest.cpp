#include "Platform/Gui/IQVAnimation.h"
#include "Tests/Fixtures/Heap.h"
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

TEST_F(AnimationTest, ASmallFileStaysSmall)
{
    constexpr size_t largest = 8 << 20;
    FS::WriteFile(folder.path + u"/badge", LongGif(3000));

    Show(R"(<Animation name="Badge" size="400,300"/>)");
    person->GetPixel({});
    const size_t before = HeapInUse();
    Find<IQVAnimation>(u"Badge")->Load(folder.path + u"/badge");
    EXPECT_EQ(person->GetPixel({50, 150}), 0xFFFF0000);
    EXPECT_LT(HeapInUse(), before + largest);
    Clock::Advance(70);
    EXPECT_EQ(person->GetPixel({50, 150}), 0xFF0000FF);
}
