#include "Platform/Core/Encode.h"
#include "Platform/Core/ZipFiles.h"
#include "Tests/Platform/OwnFolder.h"

#include <gtest/gtest.h>

#include <cstdlib>

TEST(Encode, GivesTheUsualForms)
{
    using namespace Util::Encode;
    EXPECT_EQ(MD5("abc"), u"900150983CD24FB0D6963F7D28E17F72");
    EXPECT_EQ(MD5(u"ab"), MD5(std::string("a\0b\0", 4)));
    EXPECT_EQ(EncodeUrl(u"a-._~é /?&=中"), u"a-._~%C3%A9%20%2F%3F%26%3D%E4%B8%AD");
    EXPECT_EQ(ToBase64("a\xFF\xFEz"), "Yf/+eg==");
    EXPECT_EQ(FromBase64("Yf/+eg=="), "a\xFF\xFEz");
    for (const char* wrong : {"Yf/+eg=x", "你好", "Yf/+ eg=="})
        EXPECT_FALSE(FromBase64(wrong)) << wrong;
}

TEST(ZipFiles, WritesAnArchiveThatOthersUnpack)
{
    const OwnFolder own;
    const std::string log(200'000, 'l');
    FS::WriteFile(own.path + u"/ZRApp1.log", log);
    FS::WriteFile(own.path + u"/ZRApp日志.log", "");
    CZipFiles zip;
    zip.AddFile(own.path, u"ZRApp1.log");
    zip.AddFile(own.path + u"\\", u"ZRApp日志.log");
    ASSERT_TRUE(zip.GetZipFile(own.path, u"logs.zip"));
    EXPECT_LT(FS::ReadFile(own.path + u"/logs.zip")->size(), 2000u);

    FS::CreateDirectory(own.path + u"/unpacked");
    const std::string folder = Util::Convert::Utf8FromWS(own.path);
    ASSERT_EQ(std::system(("cd " + folder + "/unpacked && cmake -E tar xf ../logs.zip").c_str()), 0);
    EXPECT_TRUE(FS::ReadFile(own.path + u"/unpacked/ZRApp1.log") == log);
    EXPECT_EQ(FS::ReadFile(own.path + u"/unpacked/ZRApp日志.log"), "");

    zip.AddFile(own.path, u"missing.log");
    EXPECT_FALSE(zip.GetZipFile(own.path, u"other.zip"));
    EXPECT_FALSE(FS::IsFileExist(own.path + u"/other.zip"));
}
