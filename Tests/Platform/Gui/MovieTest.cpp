#include "Platform/Core/DownloadCache.h"
#include "Platform/Core/HttpDownload.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVFlash.h"
#include "Platform/Gui/Private/Movie/Projector.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Fixtures/LogRecords.h"
#include "Tests/Platform/Graphics/Pictures.h"
#include "Tests/Platform/Gui/GuiTest.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <random>
#include <set>
#include <sys/inotify.h>
#include <sys/stat.h>

using namespace testing;
using Util::Convert::Utf8FromWS;
using Util::Convert::WSFromUtf8;

namespace
{
constexpr uint32_t black = 0xFF000000;
constexpr uint32_t red = 0xFFFF0000;
constexpr uint32_t green = 0xFF00FF00;

// A second long, on a stage of 200 × 100.
std::string Movie(const std::string& things, const std::string& attributes = "")
{
    return R"(<movie size="200,100" time="1000" )" + attributes + ">" + things + "</movie>";
}

std::string Dot(const std::string& attributes = "")
{
    return R"(<picture name="heart" colour="#FF0000" size="20" )" + attributes + "/>";
}

std::string Times(int count, const std::string& text)
{
    std::string all;
    while (count--)
        all += text;
    return all;
}

// The player fills a black window of 400 × 300.
class MovieTest : public GuiTest
{
protected:
    MovieTest()
    {
        Clock::DriveByHand();
        Show(R"(<Flash name="Movie" fill="1"/>)");
        player = Find<IQVFlash>(u"Movie");
        listener.On(player, QVEvent::MovieCall,
                    [this](IKZData* call)
                    {
                        ++ends;
                        EXPECT_EQ(call->GetText("request"), u"flashAnimateEnd");
                        EXPECT_EQ(player->GetVariable("request"), u"flashAnimateEnd");
                    });
    }

    std::u16string Cache(const std::string& content, std::u16string name = {})
    {
        const std::u16string file = cache + u"/" + (name.empty() ? Util::Text::FromNumber(++m_files) : name);
        FS::WriteFile(file, content);
        return file;
    }
    void Play(const std::u16string& movie)
    {
        ends = 0;
        log.Clear();
        player->Load(movie);
        player->Play();
        EXPECT_EQ(ends, 0) << "never from inside the call";
    }
    uint32_t At(int32_t x, int32_t y) { return person->GetPixel({x, y}); }
    std::string Look()
    {
        person->Save(folder.path + u"/look.png");
        return FS::ReadFile(folder.path + u"/look.png").value();
    }

    const std::u16string cache = FS::ConvertToPureFile(downloadCacheFolder);
    ComPtr<IQVFlash> player;
    int ends = 0;
    LogRecords log;

private:
    int m_files = 0;
};
} // namespace

TEST_F(MovieTest, SaysOnceThatItHasEndedUnlessItLoops)
{
    constexpr uint64_t never = 60'000;
    constexpr uint64_t plainGift = 3600;
    FS::WriteFile(folder.path + u"/outside", Movie(Dot()));
    for (const bool isHidden : {false, true})
    {
        const struct
        {
            std::u16string movie;
            uint64_t time;
            std::string fault = {};
        } cases[] = {
            {Cache(Movie(Dot())), 1000},
            {u"platformmisc:animation\\advhat\\Guodu.swf", 1000},
            {FS::ConvertToPureFile(u"platformmisc:") + u"\\animation\\peerages\\3.swf?username=A", 4200},
            {Cache(Movie(Dot(), R"(loop="1")")), never},
            {u"platformmisc:animation\\advhat\\girl_lv4_2.swf", never},
            {u"platformmisc:\\animation\\Empty.swf", never},
            {folder.path, never},
            {u"", never},
            {Cache("FWS\x0a"), 0, "an SWF file"},
            {Cache("ZWS\x0d"), 0, "an SWF file"},
            {Cache("CWS\x0a") + u"?sName=%E4%BD%A0&count=3", plainGift, "an SWF file"},
            {Cache(""), 0, "no movie"},
            {Cache(Movie("<group>")), 0, "line 1"},
            {u"platformmisc:animation\\peerages\\8.swf", 0, "not in the cache"},
            {cache + u"/missing?sName=", plainGift, "not in the cache"},
            {folder.path + u"/outside", 0, "not in the cache"},
            {u"http://example.com/gift.swf", 0, "not on the movie server"},
        };
        for (const auto& [movie, time, fault] : cases)
        {
            SCOPED_TRACE(Utf8FromWS(movie));
            player->SetHidden(isHidden);
            Play(movie);
            At(0, 0);
            if (time)
                Clock::Advance(time - 1);
            EXPECT_EQ(ends, 0);
            Clock::Advance(time ? 1 : 0);
            EXPECT_EQ(ends, time != never);
            Clock::Advance(never);
            EXPECT_EQ(ends, time != never);
            if (fault.empty())
                EXPECT_THAT(log.Take("QVFlash"), IsEmpty());
            else
                EXPECT_THAT(log.Take("QVFlash"), ElementsAre(HasSubstr(fault)));
        }
    }
    EXPECT_EQ(player->GetVariable("request"), u"");
}

TEST_F(MovieTest, WhatIsNoMovieLeavesTheCache)
{
    for (const auto& [content, stays] : {std::pair(Movie(Dot()), true),
                                         {"FWS\x0a", true},
                                         {"", false},
                                         {"<html>Please sign in</html>", false}})
    {
        const auto file = Cache(content);
        Play(file);
        At(0, 0);
        EXPECT_EQ(FS::IsFileExist(file), stays) << content;
    }
}

TEST_F(MovieTest, CanBeStoppedPlayedAgainAndDestroyedAtItsEnd)
{
    Play(Cache(Movie(Dot())));
    EXPECT_EQ(At(200, 150), red);
    player->Stop();
    EXPECT_EQ(At(200, 150), black);
    EXPECT_TRUE(loop.IsIdle());
    for (const int expected : {1, 2})
    {
        player->Play();
        EXPECT_EQ(At(200, 150), red);
        Clock::Advance(1000);
        EXPECT_EQ(ends, expected);
        EXPECT_EQ(At(200, 150), black);
    }

    Play(u"a.swf");
    player->Load(u"b.swf");
    Clock::Advance(0);
    EXPECT_EQ(ends, 0);

    listener.On(player, QVEvent::MovieCall,
                [this]
                {
                    player->Destroy();
                    player = nullptr;
                });
    player->Play();
    Clock::Advance(0);
    EXPECT_FALSE(Find(u"Movie"));
}

TEST_F(MovieTest, MovesByTheClockAndLeavesNoTrace)
{
    // The dot comes out of nothing, and the stage is twice its own size here.
    Play(Cache(Movie(Dot(R"(x="0:-80 800:80:even" alpha="100:0 101:1")"), R"(loop="1")")));
    for (int32_t time = 0; time < 2000; time += 10, Clock::Advance(10))
    {
        const int32_t x = 40 + std::min(time % 1000, 800) * 320 / 800;
        if (time % 1000 > 140)
        {
            ASSERT_EQ(At(x - 6, 150), red) << time;
            ASSERT_EQ(At(x - 40, 148), black) << time;
        }
        const std::string inParts = time % 250 ? (At(0, 0), "") : Look();
        if (inParts.empty())
            continue;
        window->Redraw();
        ASSERT_TRUE(inParts == Look()) << time;
    }

    player->SetHidden(true);
    At(0, 0);
    Clock::Advance(400);
    EXPECT_TRUE(loop.IsIdle()) << "what nobody sees costs nothing";
    player->SetHidden(false);
    EXPECT_EQ(At(200, 150), red) << "its time went on";
    EXPECT_FALSE(loop.IsIdle());
}

TEST_F(MovieTest, CopiesFollowEachOtherAndGroupsCarryTheirChildren)
{
    player->SetScaleMode(u"noscale");
    Play(Cache(Movie(R"(<group x="-50" wide="-1">)" + Dot(R"(x="30" copies="2" stepTurn="90")") + "</group>" +
                     Dot(R"(copies="3" stepX="30" stepTime="100" every="300" y="0:-30 300:30:even")"))));
    Clock::Advance(650);
    for (const POINT dot : {POINT{-80, 0}, {-50, 30}, {0, -20}, {30, 20}, {60, 0}})
        EXPECT_EQ(At(200 + dot.x, 150 + dot.y), red) << dot.x;
    EXPECT_EQ(At(200, 170), black);
}

TEST_F(MovieTest, LiesWhereItIsAlignedAndIsCutAtItsStage)
{
    // The heart is much larger than the stage.
    Play(Cache(Movie(R"(<picture name="heart" colour="#FF0000" size="500"/>)")));
    const struct
    {
        std::u16string align;
        std::u16string mode;
        RECT stage;
    } cases[] = {{u"CENTER", u"", {0, 50, 400, 250}},
                 {u"LT", u"noscale", {0, 0, 200, 100}},
                 {u"CENTER", u"noscale", {100, 100, 300, 200}},
                 {u"RB", u"noScale", {200, 200, 400, 300}},
                 {u"B", u"showAll", {0, 100, 400, 300}}};
    for (const auto& [align, mode, stage] : cases)
    {
        player->SetAlign(align);
        player->SetScaleMode(mode);
        for (int32_t y = 0; y < 300; y += 50)
            for (int32_t x = 0; x < 400; x += 100)
                for (const POINT at : {POINT{x, y}, {x + 99, y + 49}})
                {
                    const bool isOn =
                        x >= stage.left && x < stage.right && y >= stage.top && y < stage.bottom;
                    ASSERT_EQ(At(at.x, at.y), isOn ? red : black)
                        << Utf8FromWS(align + mode) << " " << at.x << "," << at.y;
                }
    }
}

TEST_F(MovieTest, SmoothsWhatItScalesWhateverWasPaintedBelow)
{
    player->SetBackground(Cache(PlainPicture(black, 8)));
    Play(Cache(Movie(Dot(R"(scale="8")"))));
    std::set<uint32_t> shades;
    for (int32_t x = 0; x < 400; ++x)
        shades.insert(At(x, 150));
    EXPECT_GT(shades.size(), 12u);
}

TEST_F(MovieTest, FetchesAnAddressAndDoesNotWaitForEver)
{
    HttpReceiver web;
    HttpReceiver stranger;
    const std::u16string before = KZLoadString(u"URL_Movies");
    KZSetString(u"URL_Movies", u"platform", web.Url(""));
    const auto fetch = [&] { EXPECT_TRUE(TurnUntil(loop, [] { return !CKZHttpDownload::IsAnyRunning(); })); };
    web.Answer("/dot?c=%2300FF00", {.body = Movie(R"(<picture name="heart" colour="{c}" size="20"/>)")});
    const std::u16string dot = web.Url("/dot?c=%2300FF00");

    Play(dot);
    Clock::Advance(5000);
    EXPECT_TRUE(TurnUntil(loop, [&] { return At(200, 150) == green; }));
    Clock::Advance(999);
    EXPECT_EQ(ends, 0) << "its time counts from its arrival";
    Clock::Advance(60'000);
    EXPECT_EQ(ends, 1);

    for (const std::u16string& address : {web.Url("/missing"), stranger.Url("/dot")})
    {
        Play(address);
        EXPECT_TRUE(TurnUntil(loop, [&] { return ends; }));
        Clock::Advance(60'000);
        EXPECT_EQ(ends, 1);
    }
    EXPECT_THAT(stranger.Requests(), IsEmpty());

    web.Hold(true);
    Play(dot);
    Clock::Advance(10'000);
    EXPECT_EQ(ends, 1);
    fetch();
    Play(dot);
    player->Stop();
    fetch();
    web.Hold(false);
    Clock::Advance(60'000);
    EXPECT_EQ(ends, 0);
    KZSetString(u"URL_Movies", u"platform", before);
}

TEST_F(MovieTest, FillsInTextsOnceAndCutsLongOnes)
{
    const auto look = [this](const std::string& say, const std::u16string& query = {})
    {
        Play(Cache(Movie(R"(<text size="180,30" say=")" + say + R"("/>)")) + query);
        return Look();
    };
    EXPECT_TRUE(look("{a}!", u"?a=A%26%3Cb%3E%0A%E4%BD%A0") == look("A&amp;&lt;b&gt; 你!"));
    EXPECT_TRUE(look("{a}", u"?a=%7Bb%7D&b=1") == look("{a}", u"?a=%7Bb%7D&b=2"));
    EXPECT_FALSE(look("{b}", u"?a=&b=1") == look("{b}", u"?a=&b=2"));
    const std::u16string name = u"?a=" + std::u16string(40, u'W');
    EXPECT_TRUE(look("{a}", name) == look("{a}", name + u"iii"));
    EXPECT_FALSE(look("{a}", name) == look(""));

    // A caller cannot change the parameters that Movies.ini sets.
    Play(u"platformmisc:animation/advhat/boy_lv5.swf?hat=none");
    At(0, 0);
    EXPECT_THAT(log.Take("QVFlash"), IsEmpty());
}

TEST_F(MovieTest, OpensNothingOutsideTheCacheAndTheResources)
{
    const std::u16string movie =
        Cache(Movie(R"(<head of="face" size="40"/><picture name="{name}" size="40"/>)"));
    Play(movie + u"?face=" + Cache(PlainPicture(green, 8), u"50%41 & co") + u"&other=1");
    EXPECT_EQ(At(200, 150), green);
    EXPECT_EQ(At(164, 114), black) << "a head is round";
    Play(movie + u"?face=" + FS::ConvertToPureFile(u"platformres:App/male_default.svg"));
    EXPECT_NE(At(200, 150), black);

    const std::u16string outside = cache + u"2";
    const std::u16string secret = outside + u"/secret.png";
    FS::WriteFile(secret, PlainPicture(green, 8));
    std::filesystem::create_symlink(secret, cache + u"/link");
    ASSERT_EQ(mkfifo(Utf8FromWS(cache + u"/pipe").c_str(), 0600), 0);
    const std::u16string drawing = Cache(R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8">)"
                                         R"(<image width="8" height="8" href=")" +
                                             Utf8FromWS(secret) + R"("/></svg>)",
                                         u"drawing.svg");
    const std::u16string upwards = WSFromUtf8(Times(20, "../")) + outside.substr(1) + u"/SECRET";

    const int watch = inotify_init1(IN_NONBLOCK);
    ASSERT_GE(inotify_add_watch(watch, Utf8FromWS(outside).c_str(), IN_OPEN), 0);
    for (const std::u16string& path : {secret, u"OSRoot:" + secret, cache + u"/../DownloadCache2/secret.png",
                                       cache + u"/link", cache + u"/pipe", drawing, upwards,
                                       u"platformres:" + upwards + u".png", std::u16string(u"/dev/zero")})
        for (const std::u16string& start : {movie + u"?face=", movie + u"?name=", std::u16string()})
        {
            Play(start + path);
            EXPECT_EQ(At(200, 150), black) << Utf8FromWS(start + path);
            char events[1024];
            EXPECT_LT(read(watch, events, sizeof events), 0) << Utf8FromWS(start + path);
        }
    close(watch);
}

TEST_F(MovieTest, RefusesWhatAsksForTooMuch)
{
    const std::pair<std::string, std::string> cases[] = {
        {Movie(Dot()) + std::string(64 << 10, ' '), "too large"},
        {R"(<!DOCTYPE movie [<!ENTITY a "b">]>)" + Movie(Dot()), "no movie"},
        {Movie(Times(9, "<group>") + Times(9, "</group>")), "too deeply"},
        {Movie(Times(9000, "<group>")), "too deeply"},
        {Movie(R"(<group copies="30">)" + Dot(R"(copies="30")") + "</group>"), "too many"},
        {Movie(Times(2, R"(<picture name="heart" size="2048"/>)")), "too much"},
        {Movie(Times(49, R"(<text say="a" size="9"/>)")), "too much"},
        {R"(<movie size="9" time="20001"/>)", "out of bounds"},
        {R"(<movie size="0,0" time="1"/>)", "out of bounds"},
        {Movie(Dot(R"(scale="0:nan 1:inf")")), "out of bounds"},
        {Movie(Dot(R"(x="5:0 5:1")")), "out of order"},
        {Movie(R"(<script size="9"/>)"), "no group"},
    };
    for (const auto& [content, fault] : cases)
    {
        Play(Cache(content));
        Clock::Advance(0);
        EXPECT_EQ(ends, 1) << fault;
        EXPECT_THAT(log.Take("QVFlash"), ElementsAre(HasSubstr(fault)));
    }

    // A frame paints at most four pictures of the window's size. Further ones are left out.
    const std::string last = R"(<picture name="heart" colour="#00FF00" size="500"/>)";
    for (const auto& [coats, colour] : {std::pair("2", green), std::pair("400", red)})
    {
        Play(Cache(Movie(R"(<picture name="heart" colour="#FF0000" size="500" copies=")" +
                         std::string(coats) + R"("/>)" + last)));
        EXPECT_EQ(At(200, 150), colour);
        EXPECT_EQ(log.Contains("left out"), colour == red);
    }
}

// If a frame had too much to paint, names and ribbons would be left out first, because they lie on top.
TEST_F(MovieTest, OurOwnAreWholeInEveryFrameAlsoOnALargeScreen)
{
    const QVMovie::Parameters parameters{{"hat", "pc_boy_cap5"}, {"crest", "crest7"}};
    for (const char16_t* const folder : {u"/Misc/animation", u"/Web/Movies"})
    {
        const auto files = FS::ListFiles(FS::GetResourceFolder() + folder + u"/*.xml");
        ASSERT_FALSE(files.empty());
        for (const auto& file : files)
            for (const double scale : {1.0, 1.5, 2.0, 3.0})
            {
                auto content = QByteArray::fromStdString(FS::ReadFile(file.path).value());
                const auto movie =
                    std::get<QVMovie>(QVMovie::Read(content.replace("{{gift}}", "qiche"), parameters));
                QVProjector projector(movie);
                const QRect stage({}, movie.stage * scale);
                projector.Aim(stage, stage);
                for (int time = 0; time < movie.duration; time += 33)
                    projector.Turn(uint64_t(time));
                EXPECT_THAT(log.Take("QVFlash"), IsEmpty()) << Utf8FromWS(file.path) << " at " << scale;
            }
    }
}

TEST_F(MovieTest, OutlivesMutatedMovies)
{
    const std::string numbers[] = {"0",      "1",      "-1",    "499", "2048", "20000",
                                   "-20000", "1e-300", "0.001", "nan", ""};
    std::mt19937 dice;
    int played = 0;
    for (const auto& file : FS::ListFiles(u"platformmisc:animation/*.xml"))
        for (int round = 0; round < 60; ++round)
        {
            std::string content = FS::ReadFile(file.path).value();
            for (int change = round % 2; change >= 0; --change)
            {
                const size_t at = dice() % content.size();
                const size_t digits = content.find_first_of("0123456789", at);
                if (round % 5 == 0)
                    content[at] = char(dice());
                else if (digits != content.npos)
                    content.replace(digits, content.find_first_not_of("0123456789.", digits) - digits,
                                    numbers[dice() % std::size(numbers)]);
            }
            Play(Cache(content) + u"?hat=pc_boy_cap5&crest=crest7&username=A");
            played += !log.Contains("is not played");
            for (const uint64_t time : {500, 900, 20'000})
            {
                At(0, 0);
                Clock::Advance(time);
            }
            ASSERT_EQ(ends,
                      1 - (content.find(R"(loop="1")") != content.npos && !log.Contains("is not played")))
                << content;
        }
    EXPECT_GT(played, 50) << "too few were sound enough to be drawn";
}
