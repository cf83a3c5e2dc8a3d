#include "Platform/Core/HttpDownload.h"
#include "Server/RoomServer.h"
#include "Tests/Fixtures/AskWeb.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Fixtures/LogRecords.h"
#include "Tests/Platform/OwnFolder.h"

#include <QImage>
#include <gmock/gmock.h>

using namespace Server;
using testing::HasSubstr;

namespace
{
class WebServerTest : public testing::Test
{
protected:
    WebServerTest()
    {
        server.Register(1001, {.account = 77, .sessionKey = "key", .pictureSignature = "signed"});
        server.web.AddRoute(Web::Get, "/own/*",
                            [](const Web::Request& request, User& user)
                            {
                                return Web::Page("Feedback/Thanks.html",
                                                 {{"text", user.profile.name() + "|" + request.rest + "|" +
                                                               request.Value("q")}});
                            });
        EXPECT_TRUE(server.web.Listen());
    }

    std::u16string Url(const std::string& path) const
    {
        return Util::Convert::WSFromUtf8(server.web.Url(path));
    }

    std::string Ask(const std::string& line, const std::string& cookies = {}, const std::string& body = {})
    {
        return AskWeb(server.web, line, cookies, body);
    }

    // The status, or 0 for a picture that has arrived.
    uint32_t Load(const std::string& path)
    {
        EXPECT_TRUE(download.DownloadToBuffer(Url(path), "Accept", "image/*"));
        return Wait();
    }
    uint32_t Wait()
    {
        result.reset();
        EXPECT_TRUE(TurnUntil(loop, [this] { return result.has_value(); }));
        return result.value_or(CKZHttpDownload::broken);
    }
    QImage Picture() const
    {
        return QImage::fromData(reinterpret_cast<const uchar*>(download.GetBuffer().data()),
                                int(download.GetBuffer().size()));
    }

    AsyncTask::MessageLoop loop;
    RoomServer server;
    User& user = server.AddUser(1001, "Ann", mavu::love::GENDER_FEMALE);
    std::optional<uint32_t> result;
    CKZHttpDownload download{[this](uint32_t code) { result = code; }};
};
} // namespace

TEST_F(WebServerTest, DrawsTheSameFaceForTheSameKey)
{
    ASSERT_EQ(Load("/head/w1/80"), CKZHttpDownload::complete);
    const QImage face = Picture();
    EXPECT_EQ(face.size(), QSize(80, 80));
    Load("/head/w2/80");
    EXPECT_NE(Picture(), face);
    Load("/head/w1/80");
    EXPECT_EQ(Picture(), face);
    EXPECT_EQ(Load("/mv_badge/0/mvbadge1-2/16"), CKZHttpDownload::complete);
    EXPECT_EQ(Picture().size(), QSize(16, 16));
    EXPECT_EQ(Load("/head/w1"), 404u);
    EXPECT_EQ(Load("/elsewhere"), 404u);
}

TEST_F(WebServerTest, KeepsAnUploadedPhoto)
{
    const OwnFolder folder;
    user.AddPhoto("old");
    QImage blue(300, 200, QImage::Format_RGB32);
    blue.fill(Qt::blue);
    const std::u16string path = folder.path + u"/photo.png";
    ASSERT_TRUE(blue.save(QString::fromStdU16String(path)));

    const std::u16string drawing = folder.path + u"/drawing.png";
    FS::WriteFile(drawing, R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>)");

    for (const auto& [signature, file] :
         {std::pair(u"forged", path), {u"signed", drawing}, {u"signed", path}})
    {
        EXPECT_EQ(user.profile.photos_size(), 1);
        download.AddFormData("type", u"2");
        download.AddFormData("uid", u"1001");
        download.AddFormData("user_sig", signature);
        ASSERT_TRUE(download.UploadFormData(Url("/upload/picture"), "image", file));
        ASSERT_EQ(Wait(), CKZHttpDownload::complete);
    }
    ASSERT_EQ(user.profile.photos_size(), 2);
    EXPECT_EQ(Load("/picture/" + user.profile.photos(0) + "/120"), CKZHttpDownload::complete);
    EXPECT_EQ(Picture().pixelColor(60, 60), QColor(Qt::blue));
}

TEST_F(WebServerTest, ShowsWhatIsAskedForToThoseWhoMaySeeIt)
{
    struct Case
    {
        const char* request;
        const char* cookies;
        const char* answer;
    };
    const Case cases[] = {
        {"GET /own/a/b%20c?q=1+%2B%E5%A5%BD", "uin=77; skey=key", "Ann|a/b c|1 +好"},
        {"GET /own/a?q=%3Cb%3E%22'{{text}}", "other=1;uin=o77;skey=key",
         "Ann|a|&lt;b&gt;&quot;&#39;{{text}}<"},
        {"GET /own/a", "uin=77; skey=wrong", "HTTP/1.1 403"},
        {"GET /own/a", "uin=78; skey=key", "HTTP/1.1 403"},
        {"GET /own/a", "uin=77", "尚未登录"},
        {"POST /own/a", "uin=77; skey=key", "HTTP/1.1 404"},
        {"GET /feedback", "", "<form"},
        {"GET /web/room.css", "", "text/css"},
        {"GET /web/colours.css", "", "--shade: #10111799;"},
        {"GET /web/../Texts.ini", "", "HTTP/1.1 404"},
        {"GET /web/Feedback%2F%2E%2E%2F..%2FTexts.ini", "", "HTTP/1.1 404"},
        {"GET /web/Feedback", "", "HTTP/1.1 404"},
    };
    for (const Case& test : cases)
        EXPECT_THAT(Ask(test.request, test.cookies), HasSubstr(test.answer)) << test.request;
}

TEST_F(WebServerTest, TakesFeedbackButNoEndlessRequest)
{
    LogRecords log;
    EXPECT_EQ(Ask("POST /feedback", "", "text=" + std::string(20 << 20, 'a')), "");
    EXPECT_THAT(Ask("POST /feedback", "", "text=Too+dark%0A%25s"), HasSubstr(">Too dark %s<"));
    EXPECT_THAT(log.Take("Feedback"), testing::ElementsAre("Too dark %s"));
}

TEST_F(WebServerTest, TakesAnotherPortWhenTheWantedOneIsInUse)
{
    RoomServer second;
    ASSERT_TRUE(second.web.Listen(server.web.Port()));
    EXPECT_NE(second.web.Port(), server.web.Port());
}
