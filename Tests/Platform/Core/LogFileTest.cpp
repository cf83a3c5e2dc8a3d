#include "Platform/Core/LogFile.h"
#include "Platform/Core/Clock.h"
#include "Tests/Platform/OwnFolder.h"

#include <gtest/gtest.h>

TEST(LogFile, KeepsTheLastDaysAndNoDetails)
{
    const OwnFolder own;
    Clock::DriveByHand();
    const auto write = []
    {
        const CKZLogFile file;
        Util::Log::Write(Util::Log::Failure, u"ZRShell", u"m_nCount=%d 好", 5);
        Util::Log::Write(Util::Log::Detail, u"Perf", u"detail");
    };
    write();
    write();
    const auto files = [&] { return FS::ListFiles(own.path + u"/Corvane/Logs/ZRApp*"); };
    ASSERT_EQ(files().size(), 1u);
    const std::u16string first = files()[0].path;
    const std::string text = FS::ReadFile(first).value();
    EXPECT_EQ(std::count(text.begin(), text.end(), '\n'), 2);
    EXPECT_NE(text.find("ZRShell"), std::string::npos);
    EXPECT_TRUE(text.ends_with(": m_nCount=5 好\n"));

    for (int day = 0; day < 20; ++day)
    {
        Clock::Advance(24 * 3600 * 1000);
        write();
    }
    EXPECT_EQ(files().size(), 14u);
    EXPECT_FALSE(FS::IsFileExist(first));
}
