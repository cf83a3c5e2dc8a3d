#include "Server/WebServer.h"
#include "Platform/Core/HttpDownload.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Platform/OwnFolder.h"

#include <QImage>
#include <gtest/gtest.h>

namespace
{
class WebServerTest : public testing::Test
{
protected:
    std::u16string Url(const std::string& path) const
    {
        return Util::Convert::WSFromUtf8("http://127.0.0.1:" + std::to_string(web.Port()) + path);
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
    Server::WebServer web{server, 0};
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
    Server::User& user = server.AddUser(1001, "Ann", mavu::love::GENDER_FEMALE);
    user.AddPhoto("old");
    QImage blue(300, 200, QImage::Format_RGB32);
    blue.fill(Qt::blue);
    const std::u16string path = folder.path + u"/photo.png";
    ASSERT_TRUE(blue.save(QString::fromStdU16String(path)));

    download.AddFormData("type", u"2");
    download.AddFormData("uid", u"1001");
    ASSERT_TRUE(download.UploadFormData(Url("/upload/picture"), "image", path));
    ASSERT_EQ(Wait(), CKZHttpDownload::complete);
    ASSERT_EQ(user.profile.photos_size(), 2);
    EXPECT_EQ(Load("/picture/" + user.profile.photos(0) + "/120"), CKZHttpDownload::complete);
    EXPECT_EQ(Picture().pixelColor(60, 60), QColor(Qt::blue));
}
