#include "Platform/Core/Files.h"
#include "Platform/Core/Ini.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Xml.h"
#include "Tests/Platform/OwnFolder.h"

#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>
#include <sys/wait.h>
#include <unistd.h>

namespace
{
class FilesTest : public testing::Test
{
protected:
    OwnFolder own;
};
} // namespace

TEST_F(FilesTest, PathsBeginWithAnAliasAndTakeEitherSlash)
{
    FS::SetResourceFolder(own.path + u"/Resources");
    FS::WriteFile(own.path + u"/Resources/Pictures/App/Default.png", "");
    const std::pair<std::u16string, std::u16string> cases[] = {
        {u"platformres:app\\default.PNG", u"/Resources/Pictures/App/Default.png"},
        {u"platformRes:\\APP/Default.png", u"/Resources/Pictures/App/Default.png"},
        {u"platformres:App\\missing.png", u"/Resources/Pictures/App/missing.png"},
        {u"GlobalSysTemp:DownloadCache\\ABC", u"/Corvane/ZR/Temp/DownloadCache/ABC"},
        {u"UserSysWinTemp:\\ZRPictrue", u"/Temp/ZRPictrue"},
        {u"UserSysWinTemp:" + own.path + u"/Temp/TempPic\\1", u"/Temp/TempPic/1"},
        {u"OSRoot:\\" + own.path + u"\\a b", u"/a b"},
        {u"OSRoot:" + own.path + u"/a", u"/a"},
        {own.path + u"\\zr\\ZREnv.ini", u"/zr/ZREnv.ini"},
    };
    for (const auto& [path, real] : cases)
        EXPECT_EQ(FS::ConvertToPureFile(path), own.path + real);
    EXPECT_EQ(FS::CombineQNC(u"GlobalSysTemp:DownloadCache\\", u"\\ABC"),
              u"GlobalSysTemp:DownloadCache\\ABC");
    EXPECT_EQ(FS::CombineQNC(u"a", u"b"), u"a\\b");
    FS::SetResourceFolder(u"");
}

TEST_F(FilesTest, AKilledWriterLeavesTheOldFileOrTheNewOne)
{
    const std::u16string path = own.path + u"/cache/file";
    const std::string contents[] = {std::string(3'000'000, 'a'), std::string(2'000'000, 'b')};
    ASSERT_TRUE(FS::WriteFile(path, contents[0]));
    for (int round = 0; round < 10; ++round)
    {
        int ready[2];
        ASSERT_EQ(pipe(ready), 0);
        const pid_t writer = fork();
        if (writer == 0)
            for (size_t turn = 1;; ++turn)
            {
                FS::WriteFile(path, contents[turn % 2]);
                if (write(ready[1], "", 1) < 0)
                    _exit(1);
            }
        char byte;
        for (int writes = 0; writes <= round; ++writes)
            ASSERT_EQ(read(ready[0], &byte, 1), 1);
        kill(writer, SIGKILL);
        waitpid(writer, nullptr, 0);
        close(ready[0]);
        close(ready[1]);
        const auto found = FS::ReadFile(path);
        EXPECT_TRUE(found == contents[0] || found == contents[1]) << "bytes: " << found.value_or("").size();
    }
}

TEST_F(FilesTest, MovesCopiesAndListsFiles)
{
    const std::u16string logs = own.path + u"/Logs/";
    ASSERT_TRUE(FS::WriteFile(logs + u"ZRApp1.log", "one"));
    ASSERT_TRUE(FS::WriteFile(logs + u"other.log", "other"));
    EXPECT_TRUE(FS::CopyFile(logs + u"ZRApp1.log", own.path + u"/new/copy"));
    EXPECT_TRUE(FS::MoveFile(own.path + u"/new/copy", logs + u"other.log"));
    EXPECT_EQ(FS::ReadFile(logs + u"other.log"), "one");
    EXPECT_FALSE(FS::IsFileExist(own.path + u"/new/copy"));
    EXPECT_FALSE(FS::MoveFile(own.path + u"/missing", logs + u"other.log"));
    EXPECT_EQ(FS::ReadFile(logs + u"other.log"), "one");
    EXPECT_FALSE(FS::ReadFile(logs));
    EXPECT_FALSE(FS::IsFileExist(logs));

    const auto found = FS::ListFiles(logs + u"\\ZRApp*");
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].path, logs + u"ZRApp1.log");
    EXPECT_LE(found[0].created, found[0].lastWritten);
    EXPECT_GT(found[0].created, 1'500'000'000u);
}

TEST_F(FilesTest, DeletesAFolderButNotWhatItsLinksLeadTo)
{
    FS::WriteFile(own.path + u"/kept/file", "kept");
    FS::WriteFile(own.path + u"/gone/deep/file", "");
    const std::filesystem::path folder(own.path);
    std::filesystem::create_directory_symlink(folder / "kept", folder / "gone/link");
    EXPECT_TRUE(FS::DeleteDirectory(own.path + u"/gone"));
    EXPECT_FALSE(FS::IsDirectory(own.path + u"/gone"));
    EXPECT_EQ(FS::ReadFile(own.path + u"/kept/file"), "kept");
}

TEST_F(FilesTest, ReadsSwitchesFromASettingsFileOfAnyContent)
{
    const std::u16string path = own.path + u"/zr/ZREnv.ini";
    const auto read = [&](const char16_t* key) { return GetPrivateProfileIntW(u"Env", key, 7, path); };
    EXPECT_EQ(read(u"LayerMode"), 7);

    FS::WriteFile(path, "LayerMode=5\r\n[ env ]\r\n;LayerMode=6\r\n layermode = 3x \r\nLayerMode=4\r\n"
                        "SDKEnv=none\r\n[Other]\r\nPayEnv=1");
    EXPECT_EQ(read(u"LayerMode"), 3);
    EXPECT_EQ(read(u"SDKEnv"), 0);
    EXPECT_EQ(read(u"PayEnv"), 7);

    std::string noise;
    for (uint32_t seed = 1; noise.size() < 100'000; seed = seed * 1664525 + 1013904223)
        noise += char(seed >> 24);
    FS::WriteFile(path, noise);
    EXPECT_EQ(read(u"LayerMode"), 7);
}

TEST_F(FilesTest, ReadsAnXmlFileWholeOrNotAtAll)
{
    const std::u16string path = own.path + u"/Location.xml";
    FS::WriteFile(path, "<Location>\n<CountryRegion Name=\"中国\"/></Location>");
    const auto root = LoadXml(path);
    ASSERT_TRUE(root && root->children.size() == 1);
    EXPECT_EQ(root->children[0].Get("Name"), u"中国");
    EXPECT_EQ(root->children[0].line, 2);
    for (const std::string& broken : {std::string(), std::string("<a><b></a>"), std::string("\xFF\x00<", 3)})
    {
        FS::WriteFile(path, broken);
        EXPECT_FALSE(LoadXml(path));
    }
}
