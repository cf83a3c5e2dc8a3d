#include "Platform/Windows/Shell.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Platform/OwnFolder.h"

#include <gtest/gtest.h>

#include <filesystem>

TEST(Shell, ALinkIsOneArgumentOfItsOpenerWhoseFailureIsTold)
{
    const OwnFolder own;
    const std::filesystem::path folder(own.path);
    FS::WriteFile(own.path + u"/xdg-open",
                  "#!/bin/sh\ncd " + folder.native() +
                      "\nprintf '%s\\n' \"$#\" \"$1\" \"ours: $QT_ENABLE_HIGHDPI_SCALING\" >part\n"
                      "/bin/mv part opened\n");
    std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
    const std::string path = getenv("PATH");
    setenv("PATH", folder.c_str(), 1);

    const std::u16string link = u"corvane://AddContact/?uin=1&name=a b;\"$(touch x)\" 'c' --help";
    EXPECT_TRUE(ShellExecuteW(link));
    AsyncTask::MessageLoop loop;
    EXPECT_TRUE(TurnUntil(loop, [&] { return FS::IsFileExist(own.path + u"/opened"); }));
    EXPECT_EQ(FS::ReadFile(own.path + u"/opened"), "1\n" + Util::Convert::Utf8FromWS(link) + "\nours: \n");
    for (const char16_t* wrong : {u"", u"--help", u"/bin/sh", u"file:///bin/sh", u"room 5"})
        EXPECT_FALSE(ShellExecuteW(wrong)) << Util::Convert::Utf8FromWS(wrong);

    // An opener that finds no program, and no opener at all.
    std::vector<std::u16string> failed;
    SetLinkFailure([&](std::u16string_view link) { failed.emplace_back(link); });
    FS::WriteFile(own.path + u"/xdg-open", "#!/bin/sh\nexit 3\n");
    std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
    EXPECT_TRUE(ShellExecuteW(u"odd:1"));
    EXPECT_TRUE(TurnUntil(loop, [&] { return !failed.empty(); }));
    FS::DeleteFile(own.path + u"/xdg-open");
    EXPECT_FALSE(ShellExecuteW(u"odd:2"));
    loop.RunPending();
    EXPECT_EQ(failed, (std::vector<std::u16string>{u"odd:1", u"odd:2"}));
    SetLinkFailure(nullptr);

    setenv("PATH", path.c_str(), 1);
}
