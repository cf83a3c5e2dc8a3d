#include "Platform/Core/HttpDownload.h"
#include "Platform/Core/Files.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Platform/OwnFolder.h"

#include <QNetworkProxy>
#include <QUrl>
#include <gtest/gtest.h>

namespace
{
class HttpDownloadTest : public testing::Test
{
protected:
    // The codes of all transfers that ended.
    const std::vector<uint32_t>& Wait(size_t count)
    {
        EXPECT_TRUE(TurnUntil(loop, [&] { return codes.size() >= count; }));
        for (int turn = 0; turn < 10; ++turn)
            loop.RunPending();
        return codes;
    }

    AsyncTask::MessageLoop loop;
    OwnFolder own;
    HttpReceiver server;
    std::vector<uint32_t> codes;
    std::unique_ptr<CKZHttpDownload> transfer =
        std::make_unique<CKZHttpDownload>([this](uint32_t code) { codes.push_back(code); });
};

using Codes = std::vector<uint32_t>;
} // namespace

TEST_F(HttpDownloadTest, StoresAWholeFileInOneStep)
{
    const std::string picture(3'000'000, 'p');
    const std::u16string target = own.path + u"/cache/ABC/picture";
    server.Answer("/picture", {.body = picture});
    server.Hold(true);
    EXPECT_TRUE(transfer->Download(server.Url("/picture")));
    EXPECT_TRUE(TurnUntil(loop, [&] { return !server.Requests().empty(); }));
    EXPECT_TRUE(transfer->IsRunning());
    EXPECT_FALSE(transfer->MoveDownloadFile(target));
    server.Hold(false);
    EXPECT_EQ(Wait(1), Codes{0});
    EXPECT_FALSE(transfer->IsRunning());
    FS::WriteFile(target, "old");
    EXPECT_TRUE(transfer->MoveDownloadFile(target));
    EXPECT_TRUE(FS::ReadFile(target) == picture);
    transfer.reset();
    EXPECT_TRUE(FS::IsFileExist(target));
}

TEST_F(HttpDownloadTest, EveryFailureEndsTheTransferOnceAndLeavesNoFile)
{
    const std::string body(100'000, 'x');
    server.Answer("/short", {.body = body, .bytesSent = 60'000});
    server.Answer("/error", {.status = 500, .body = "sorry"});
    server.Answer("/nothing", {.status = 204});
    server.Answer("/part", {.status = 206, .body = "half"});
    server.Answer("/choice", {.status = 300, .body = "this or that"});
    server.Answer("/unchanged", {.status = 304});
    server.Answer("/endless", {.body = std::string(CKZHttpDownload::mostBytes + 1, 'x')});
    server.Answer("/elsewhere", {.status = 302, .headers = "Location: file:///etc/passwd\r\n"});
    const std::pair<std::u16string, uint32_t> cases[] = {
        {server.Url("/short"), CKZHttpDownload::broken},
        {server.Url("/error"), 500},
        {server.Url("/missing"), 404},
        {server.Url("/nothing"), 204},
        {server.Url("/part"), 206},
        {server.Url("/choice"), 300},
        {server.Url("/unchanged"), 304},
        {server.Url("/endless"), CKZHttpDownload::broken},
        {server.Url("/elsewhere"), CKZHttpDownload::broken},
        {u"http://127.0.0.1:1/", CKZHttpDownload::broken},
    };
    Codes expected;
    for (const auto& [url, code] : cases)
    {
        EXPECT_TRUE(transfer->Download(url));
        expected.push_back(code);
        EXPECT_EQ(Wait(expected.size()), expected) << Util::Convert::Utf8FromWS(url);
        EXPECT_EQ(transfer->GetDownloadedFilePath(), u"");
    }
    for (const char16_t* wrong : {u"", u"file:///etc/passwd", u"picture.png", u"http://"})
        EXPECT_FALSE(transfer->Download(wrong));
    EXPECT_EQ(Wait(0), expected);
    EXPECT_TRUE(FS::ListFiles(u"UserSysWinTemp:*").empty());
}

TEST_F(HttpDownloadTest, AnAnswerThatBreaksOffIsNotCompleteHoweverQuickItIs)
{
    const auto fetch = [this]
    {
        codes.clear();
        EXPECT_TRUE(transfer->DownloadToBuffer(server.Url("/"), "Accept", "*/*"));
        EXPECT_EQ(Wait(1), Codes{CKZHttpDownload::broken});
        EXPECT_EQ(transfer->GetBuffer(), "");
    };
    server.Answer("/", {.headers = "Transfer-Encoding: chunked\r\n", .body = "5\r\nhello\r\n5\r\nwo"});
    fetch();
    for (const std::string rest :
         {"Transfer-Encoding: chunked\r\n\r\n5\r\nhello\r\n5\r\nwo", "Content-Length: 10\r\n\r\nhellowo"})
    {
        SCOPED_TRACE(rest);
        server.Blurt("HTTP/1.1 200 -\r\n" + rest);
        // The answer races with the thread that sends the request, so once is not enough.
        for (int round = 0; round < 30 && !HasFailure(); ++round)
            fetch();
    }
}

TEST_F(HttpDownloadTest, GoesByWayOfTheSystemsProxy)
{
    server.Answer("http://pictures.invalid/head", {.body = "head"});
    QNetworkProxy::setApplicationProxy({QNetworkProxy::HttpProxy, "127.0.0.1",
                                        uint16_t(QUrl(QString::fromStdU16String(server.Url(""))).port())});
    transfer->DownloadToBuffer(u"http://pictures.invalid/head", "Accept", "*/*");
    EXPECT_EQ(Wait(1), Codes{0});
    EXPECT_EQ(transfer->GetBuffer(), "head");
    QNetworkProxyFactory::setUseSystemConfiguration(true);
}

TEST_F(HttpDownloadTest, SendsAFormWithAFileAndForgetsItsFields)
{
    const std::string picture("\x89PNG\r\n--\0\r\n", 11);
    FS::WriteFile(own.path + u"/头像.png", picture);
    server.Answer("/upload", {.status = 201, .body = R"({"errCode":0})"});
    transfer->AddFormData("type", u"1");
    transfer->AddFormData("user_sig", u"签名");
    EXPECT_TRUE(transfer->UploadFormData(server.Url("/upload"), "image", own.path + u"\\头像.png"));
    EXPECT_EQ(Wait(1), Codes{0});
    EXPECT_EQ(FS::ReadFile(transfer->GetDownloadedFilePath()), R"({"errCode":0})");

    transfer->AddFormData("type", u"2");
    EXPECT_FALSE(transfer->UploadFormData(server.Url("/upload"), "image", own.path + u"/missing.png"));
    EXPECT_TRUE(transfer->UploadFormData(server.Url("/upload"), "image", own.path + u"/头像.png"));
    EXPECT_EQ(Wait(2), (Codes{0, 0}));

    const auto requests = server.Requests();
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_TRUE(requests[0].head.starts_with("POST /upload "));
    EXPECT_EQ(requests[0].Field("type"), "1");
    EXPECT_EQ(requests[0].Field("user_sig"), "签名");
    EXPECT_EQ(requests[0].Field("image"), picture);
    EXPECT_EQ(requests[1].Field("type"), "");
    EXPECT_EQ(requests[1].Field("image"), picture);
}

TEST_F(HttpDownloadTest, AHeaderWithASecretStaysOnItsServer)
{
    HttpReceiver other;
    other.Answer("/", {.body = "caught"});
    server.Answer("/away", {.status = 302,
                            .headers = "Location: " + Util::Convert::Utf8FromWS(other.Url("/")) + "\r\n"});
    server.Answer("/switch", {.headers = "Set-Cookie: skey=other\r\n", .body = "{}"});
    EXPECT_TRUE(transfer->DownloadToBuffer(server.Url("/switch"), "Cookie", "uin=1;skey=secret"));
    EXPECT_EQ(Wait(1), Codes{0});
    EXPECT_EQ(transfer->GetBuffer(), "{}");
    EXPECT_EQ(server.Requests()[0].Header("Cookie"), "uin=1;skey=secret");
    EXPECT_FALSE(transfer->DownloadToBuffer(server.Url("/switch"), "Cookie", "a\r\nHost: b"));

    EXPECT_TRUE(transfer->DownloadToBuffer(server.Url("/away"), "Cookie", "uin=1;skey=secret"));
    EXPECT_EQ(Wait(2), (Codes{0, CKZHttpDownload::broken}));
    EXPECT_TRUE(other.Requests().empty());
    EXPECT_TRUE(transfer->Download(server.Url("/switch")));
    Wait(3);
    EXPECT_EQ(server.Requests().back().Header("Cookie"), "");
}

TEST_F(HttpDownloadTest, ACancelledTransferStaysSilent)
{
    server.Answer("/first", {.body = "first"});
    server.Answer("/second", {.body = "second"});
    server.Hold(true);
    transfer->Download(server.Url("/first"));
    EXPECT_TRUE(TurnUntil(loop, [&] { return server.Requests().size() == 1; }));
    transfer->CancelDownload();
    EXPECT_FALSE(transfer->IsRunning());
    transfer->Download(server.Url("/first"));
    EXPECT_TRUE(TurnUntil(loop, [&] { return server.Requests().size() == 2; }));
    transfer->Download(server.Url("/second")); // takes the place of the first
    server.Hold(false);
    EXPECT_EQ(Wait(1), Codes{0});
    EXPECT_EQ(FS::ReadFile(transfer->GetDownloadedFilePath()), "second");

    transfer->Download(server.Url("/first"));
    transfer.reset();
    EXPECT_EQ(Wait(1), Codes{0});
}

TEST_F(HttpDownloadTest, TheHandlerMayStartTheNextTransferOrDestroyThisOne)
{
    server.Answer("/", {.body = "x"});
    transfer = std::make_unique<CKZHttpDownload>(
        [this](uint32_t code)
        {
            EXPECT_FALSE(transfer->IsRunning());
            codes.push_back(code);
            if (codes.size() == 1)
                EXPECT_TRUE(transfer->Download(server.Url("/")));
            else
                transfer.reset();
        });
    transfer->Download(server.Url("/"));
    EXPECT_TRUE(codes.empty());
    EXPECT_EQ(Wait(2), (Codes{0, 0}));
}
