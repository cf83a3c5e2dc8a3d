#include "Host/Services/HostLog.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Log.h"
#include "Tests/Platform/OwnFolder.h"

#include <filesystem>
#include <gtest/gtest.h>

TEST(HostLogTest, KeepsOneFileADayForAWeek)
{
    const OwnFolder folder;
    const std::u16string logs = folder.path + u"/Corvane/Logs/";
    const auto files = [&] { return FS::ListFiles(logs + u"*").size(); };
    FS::WriteFile(logs + u"ZRApp_old.log", "");
    FS::WriteFile(logs + u"Other_old.log", "");
    for (const char16_t* old : {u"ZRApp_old.log", u"Other_old.log"})
        std::filesystem::last_write_time(Util::Convert::Utf8FromWS(logs + old),
                                         std::filesystem::file_time_type::clock::now() -
                                             std::chrono::days(8));
    FS::WriteFile(logs + u"ZRApp_new.log", "");
    {
        const HostLog log;
        EXPECT_EQ(files(), 2u);
        Util::Log::Write(Util::Log::Failure, u"Area", u"first %s", u"Ann\n12:00:00 2 Area forged");
        Util::Log::Write(Util::Log::Detail, u"Area", u"detail");
        EXPECT_EQ(files(), 3u);
        Clock::Advance(24 * 3'600'000);
        Util::Log::Write(Util::Log::Information, u"Area", u"second");
        EXPECT_EQ(files(), 4u);
    }
    Util::Log::Write(Util::Log::Failure, u"Area", u"after the end");

    std::string all;
    for (const FS::FileInfo& file : FS::ListFiles(logs + u"ZRApp_2*"))
        all += FS::ReadFile(file.path).value();
    EXPECT_EQ(std::count(all.begin(), all.end(), '\n'), 2);
    EXPECT_NE(all.find("first Ann 12:00:00 2 Area forged\n"), std::string::npos);
    EXPECT_NE(all.find("second\n"), std::string::npos);
}

TEST(HostLogTest, GoesOnWhenThereIsRoomOnTheDiskAgain)
{
    const OwnFolder folder;
    const auto write = [](std::u16string_view text)
    { Util::Log::Write(Util::Log::Failure, u"Area", u"%s", text); };
    std::optional<HostLog> log(std::in_place);
    write(u"first");
    const std::u16string file = FS::ListFiles(folder.path + u"/Corvane/Logs/*").at(0).path;
    log.emplace();
    FS::DeleteFile(file);
    std::filesystem::create_symlink("/dev/full", Util::Convert::Utf8FromWS(file));
    write(u"lost");
    FS::DeleteFile(file);
    write(u"second");
    EXPECT_NE(FS::ReadFile(file).value_or("").find("second\n"), std::string::npos);
}
