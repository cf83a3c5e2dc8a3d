#include "Platform/Gui/IQVAnimation.h"
#include "Platform/Gui/IQVFlash.h"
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

TEST_F(AnimationTest, SaysThatAMovieHasEndedUnlessItRepeats)
{
    Show(R"(<Flash name="Movie" size="20,10"/>)");
    const auto movie = Find<IQVFlash>(u"Movie");
    int ends = 0;
    listener.On(movie, QVEvent::MovieCall,
                [&](IKZData* data)
                {
                    ++ends;
                    EXPECT_EQ(data->GetText("request"), u"flashAnimateEnd");
                    EXPECT_EQ(movie->GetVariable("request"), u"flashAnimateEnd");
                });
    const std::pair<std::u16string, int> cases[] = {
        {u"platformmisc:animation\\advhat\\guodu.swf", 1},
        {u"http://example.com/gift.swf?sName=%E4%BD%A0&count=3", 1},
        {u"platformmisc:\\animation\\Empty.swf", 0},
        {u"platformmisc:animation\\advhat\\boy_lv5.swf", 0},
        {u"platformmisc:animation\\advhat\\girl_lv4_2.swf", 0},
        {folder.path, 0},
        {u"", 0},
    };
    for (const auto& [name, expected] : cases)
    {
        ends = 0;
        movie->Load(name);
        movie->Play();
        EXPECT_EQ(ends, 0) << "never from inside the call";
        loop.RunPending();
        EXPECT_EQ(ends, expected) << Util::Convert::Utf8FromWS(name);
    }
    EXPECT_EQ(movie->GetVariable("request"), u"");

    ends = 0;
    movie->Load(u"a.swf");
    movie->Play();
    movie->Stop();
    movie->Play();
    movie->Load(u"b.swf");
    loop.RunPending();
    EXPECT_EQ(ends, 0);

    // One player is destroyed inside its own event.
    listener.On(movie, QVEvent::MovieCall, [&] { movie->Destroy(); });
    movie->Play();
    loop.RunPending();
    EXPECT_TRUE(movie->IsDestroyed());
}
