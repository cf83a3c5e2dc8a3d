#include "Platform/Core/StringTable.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/VUdod_old/UserMgr/UserMgrTest.h"
#include "VUdod/Base/Util/Env.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserModify.h"

#include <regex>

using testing::ElementsAre;

namespace
{
class PictureUploadTest : public UserMgrTest
{
protected:
    PictureUploadTest()
    {
        FS::WriteFile(picture, "picture");
        KZSetString(u"URL_UploadPic", u"platform", pictures.Url("/upload"));
        m_events->OnUploadHead = [this](std::u16string_view id, bool isStored)
        { Note("head", id, isStored); };
        m_events->OnUploadPic = [this](std::u16string_view id, bool isStored)
        { Note("photo", id, isStored); };
        m_events.SetEvtSrc(self);
    }

    bool HasResults(size_t count)
    {
        return TurnUntil(loop, [&] { return results.size() >= count; });
    }

    HttpReceiver pictures;
    const std::u16string picture = folder.path + u"/a.png";
    const ComPtr<IZRUser> self = users->GetUser(host.settings.uid, true);
    const ComPtr<IZRUserModify> edit = Query<IZRUserModify>(self);
    std::vector<std::string> results;

private:
    void Note(const std::string& what, std::u16string_view id, bool isStored)
    {
        results.push_back(what + " " + Util::Convert::Utf8FromWS(id) + (isStored ? " stored" : " failed"));
    }

    EventSink<IZRUserModifyEvt> m_events;
};
} // namespace

TEST_F(PictureUploadTest, SendsPicturesOneAfterTheOther)
{
    pictures.Answer("/upload", {.body = R"({"errCode": 0, "srvCode": 0, "data": {"fileId": "key"}})"});
    edit->UploadHead(picture);
    edit->UploadPic(folder.path + u"/missing.png");
    edit->UploadPic(picture);
    EXPECT_TRUE(results.empty());
    ASSERT_TRUE(HasResults(3));
    EXPECT_THAT(results, ElementsAre("head key stored", "photo  failed", "photo key stored"));
    EXPECT_EQ(self->GetHeadUrl(), u"key");
    EXPECT_THAT(self->GetPhotoList(), ElementsAre(u"key"));

    const auto requests = pictures.Requests();
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(requests[0].Field("type"), "1");
    EXPECT_EQ(requests[1].Field("type"), "2");
    EXPECT_EQ(requests[1].Field("uid"), std::to_string(host.settings.uid));
    EXPECT_EQ(requests[1].Field("appid"), host.settings.imageCredentials.appId);
    EXPECT_EQ(requests[1].Field("user_sig"), host.settings.imageCredentials.userSignature);
    EXPECT_EQ(requests[1].Field("image"), "picture");
    for (const std::string& text : log.Take("ZRUserUploader"))
        EXPECT_EQ(text.find(host.settings.imageCredentials.userSignature), std::string::npos);
}

TEST_F(PictureUploadTest, TakesBackOnlyAHeadThatTheServerNeverAccepted)
{
    const auto upload = [&](const std::string& key)
    {
        results.clear();
        pictures.Answer("/upload",
                        {.body = R"({"errCode": 0, "srvCode": 0, "data": {"fileId": ")" + key + R"("}})"});
        edit->UploadHead(picture);
        EXPECT_TRUE(HasResults(1));
    };
    const auto commit = [&](uint32_t code)
    {
        edit->EditHeadUrl(self->GetHeadUrl());
        edit->Commit();
        EXPECT_TRUE(server.Reply(Command::EditUserInfo, "", code));
        Clock::Advance(10);
        mavu::love::GetUserInfoRsp truth;
        *truth.add_user_info_list() = Record(host.settings.uid);
        truth.mutable_user_info_list(0)->set_avatar("first");
        server.Reply(Command::GetUserInfo, truth);
        Clock::Advance(0);
        return self->GetHeadUrl();
    };
    upload("first");
    EXPECT_EQ(commit(0), u"first");
    EXPECT_EQ(commit(ErrorCode::NameAlreadyExists), u"first");
    upload("second");
    EXPECT_EQ(commit(ErrorCode::NameAlreadyExists), u"first");
}

TEST_F(PictureUploadTest, AProfileThatWasAskedForBeforeTakesNoPhotoAway)
{
    self->GetPhotoList();
    Clock::Advance(10);
    pictures.Answer("/upload", {.body = R"({"errCode": 0, "data": {"fileId": "key"}})"});
    edit->UploadPic(picture);
    ASSERT_TRUE(HasResults(1));
    mavu::love::GetUserInfoRsp old;
    *old.add_user_info_list() = Record(host.settings.uid);
    EXPECT_TRUE(server.Reply(Command::GetUserInfo, old));
    Clock::Advance(0);
    EXPECT_THAT(self->GetPhotoList(), ElementsAre(u"key"));
}

TEST_F(PictureUploadTest, MarksWhatATestMachineSends)
{
    ZRUtil::Env::Forget();
    FS::WriteFile(folder.path + u"/zr/ZREnv.ini", "[Env]\nSDKEnv=0\n");
    edit->UploadHead(picture);
    ZRUtil::Env::Forget();
    ASSERT_TRUE(HasResults(1));

    const std::string form = pictures.Requests().at(0).body;
    std::vector<std::string> fields;
    const std::regex field("; name=\"(\\w+)\"");
    for (std::sregex_iterator found(form.begin(), form.end(), field), end; found != end; ++found)
        fields.push_back((*found)[1]);
    EXPECT_THAT(fields, ElementsAre("type", "uid", "appid", "user_sig", "isTest", "image"));
}

TEST_F(PictureUploadTest, AnAnswerWithoutAPictureIsAFailure)
{
    const char* const answers[] = {
        "",
        "<html>",
        "[]",
        R"({"errCode": 0})",
        R"({"errCode": 0, "data": {"fileId": 7}})",
        R"({"errCode": 5, "data": {"fileId": "key"}})",
    };
    for (const char* answer : answers)
    {
        SCOPED_TRACE(answer);
        results.clear();
        pictures.Answer("/upload", {.body = answer});
        edit->UploadHead(picture);
        ASSERT_TRUE(HasResults(1));
        EXPECT_THAT(results, ElementsAre("head  failed"));
    }
    EXPECT_EQ(self->GetHeadUrl(), u"");
}
