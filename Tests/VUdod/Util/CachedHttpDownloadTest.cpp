#include "VUdod/Base/Util/CachedHttpDownload.h"

#include "Platform/Core/Files.h"
#include "Tests/Fixtures/HostTest.h"
#include "Tests/Fixtures/HttpReceiver.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace
{
class CachedHttpDownloadTest : public HostTest
{
protected:
    CachedHttpDownloadTest()
    {
        web.Answer("/a", {.body = "first"});
        web.Answer("/b", {.body = "second"});
        web.Answer("/cut", {.body = "only half of it", .bytesSent = 5});
    }

    bool Wait(size_t count)
    {
        return TurnUntil(*Util::Misc::GetMainThreadLoop(), [&] { return contents.size() == count; });
    }

    HttpReceiver web;
    std::vector<std::string> contents;
    CachedHttpDownload download{[this](const std::u16string& file)
                                { contents.push_back(file.empty() ? "none" : FS::ReadFile(file).value()); }};
};
} // namespace

TEST_F(CachedHttpDownloadTest, FetchesAnAddressOnceAndHandsItOverAtOnceFromThenOn)
{
    EXPECT_TRUE(download.Download(web.Url("/a")));
    EXPECT_TRUE(contents.empty());
    ASSERT_TRUE(Wait(1));
    EXPECT_TRUE(download.Download(web.Url("/a")));
    EXPECT_THAT(contents, ElementsAre("first", "first"));
    EXPECT_EQ(web.Requests().size(), 1u);
}

TEST_F(CachedHttpDownloadTest, ANewAddressTakesThePlaceOfTheOneOnItsWay)
{
    web.Hold(true);
    download.Download(web.Url("/a"));
    ASSERT_TRUE(TurnUntil(*Util::Misc::GetMainThreadLoop(), [&] { return web.Requests().size() == 1; }));
    download.Download(web.Url("/b"));
    web.Hold(false);
    ASSERT_TRUE(Wait(1));
    EXPECT_THAT(contents, ElementsAre("second"));
    EXPECT_FALSE(FS::IsFileExist(CachedHttpDownload::GetCachePath(web.Url("/a"))));

    EXPECT_FALSE(download.Download(u""));
    EXPECT_THAT(contents, ElementsAre("second"));
}

TEST_F(CachedHttpDownloadTest, AskedForTheSameAgainGoesOn)
{
    web.Hold(true);
    download.Download(web.Url("/a"));
    ASSERT_TRUE(TurnUntil(*Util::Misc::GetMainThreadLoop(), [&] { return web.Requests().size() == 1; }));
    EXPECT_TRUE(download.Download(web.Url("/a")));
    web.Hold(false);
    ASSERT_TRUE(Wait(1));
    EXPECT_EQ(web.Requests().size(), 1u);
}

TEST_F(CachedHttpDownloadTest, KeepsNothingOfATransferThatFails)
{
    for (const auto& [path, code] : {std::pair("/cut", CKZHttpDownload::broken), std::pair("/missing", 404u)})
    {
        contents.clear();
        download.Download(web.Url(path));
        ASSERT_TRUE(Wait(1));
        EXPECT_THAT(contents, ElementsAre("none"));
        EXPECT_EQ(download.GetErrorCode(), code);
        EXPECT_FALSE(FS::IsFileExist(CachedHttpDownload::GetCachePath(web.Url(path))));
    }
}

TEST_F(CachedHttpDownloadTest, TriesAFailedAddressAgainByItselfAFewTimesInAnHour)
{
    download.Download(web.Url("/late"));
    ASSERT_TRUE(Wait(1));
    CachedHttpDownload other([](const std::u16string&) {});
    EXPECT_FALSE(other.Download(web.Url("/late"))) << "it waits, too";
    other.CancelDownload();
    for (int second = 0; second < 3600; second += 5)
    {
        Clock::Advance(5000);
        ASSERT_TRUE(TurnUntil(*Util::Misc::GetMainThreadLoop(), [&] { return !download.IsRunning(); }));
    }
    EXPECT_THAT(web.Requests().size(), testing::AllOf(testing::Gt(4u), testing::Lt(9u)));

    web.Answer("/late", {.body = "here"});
    contents.clear();
    Clock::Advance(2 * 3'600'000);
    ASSERT_TRUE(Wait(1));
    EXPECT_THAT(contents, ElementsAre("here"));
}

TEST_F(CachedHttpDownloadTest, MayBeDestroyedByItsReceiver)
{
    std::unique_ptr<CachedHttpDownload> own;
    int calls = 0;
    const auto once = [&](const std::u16string&)
    {
        ++calls;
        own.reset();
    };
    for (int expected : {1, 2}) // from the server, then from the disk
    {
        own = std::make_unique<CachedHttpDownload>(once);
        own->Download(web.Url("/a"));
        ASSERT_TRUE(TurnUntil(*Util::Misc::GetMainThreadLoop(), [&] { return calls == expected; }));
    }
}

TEST(DownloadCache, NamesFilesByTheAddress)
{
    const std::u16string path = CachedHttpDownload::GetCachePath(u"http://a/x");
    EXPECT_THAT(Util::Convert::Utf8FromWS(path),
                testing::MatchesRegex("GlobalSysTemp:DownloadCache.[0-9A-F]{3}.[0-9A-F]{3}.[0-9A-F]{26}"));
    EXPECT_NE(path, CachedHttpDownload::GetCachePath(u"http://a/X"));
}
