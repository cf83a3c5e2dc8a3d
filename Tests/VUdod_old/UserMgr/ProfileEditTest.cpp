#include "Tests/VUdod_old/UserMgr/UserMgrTest.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserModify.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "VUdod_old/Protocol/room.pb.h"

using namespace mavu::love;
using testing::ElementsAre;

namespace
{
class ProfileEditTest : public UserMgrTest
{
protected:
    ProfileEditTest()
    {
        m_events->OnCommit = [this](uint64_t, uint32_t code) { results.push_back(code); };
        m_events.SetEvtSrc(self);
    }

    UserInfo Sent() const { return server.Asked<EditUserInfoReq>(Command::EditUserInfo).user_info(); }
    void Reply(uint32_t code = 0)
    {
        EXPECT_TRUE(server.Reply(Command::EditUserInfo, "", code));
        Clock::Advance(0);
    }

    const ComPtr<IZRUser> self = users->GetUser(host.settings.uid, true);
    const ComPtr<IZRUserModify> edit = Query<IZRUserModify>(self);
    std::vector<uint32_t> results;

private:
    EventSink<IZRUserModifyEvt> m_events;
};
} // namespace

TEST_F(ProfileEditTest, ShowsWhatTheServerHasAccepted)
{
    edit->EditNick(u"Ann");
    edit->EditHometownCity(u"Here");
    edit->Commit();
    edit->EditNick(u"Anna");
    EXPECT_EQ(self->GetHometownCity(), u"Here");
    EXPECT_EQ(self->GetNick(), u"");
    EXPECT_EQ(Sent().uid(), host.settings.uid);

    Reply();
    EXPECT_EQ(self->GetNick(), u"Ann");
    edit->Commit();
    EXPECT_EQ(Sent().name(), "Anna");
    EXPECT_FALSE(Sent().has_birth_city());
    Reply();
    EXPECT_EQ(self->GetNick(), u"Anna");
    EXPECT_THAT(results, ElementsAre(0, 0));
}

TEST_F(ProfileEditTest, AnEditThatFailedGoesOutWithNoOther)
{
    edit->EditNick(u"Ann");
    edit->Commit();
    Reply(ErrorCode::NameAlreadyExists);
    edit->Commit();
    EXPECT_FALSE(Sent().has_name());
    const size_t fetched = server.Count(Command::GetUserInfo);
    Clock::Advance(60'000);
    EXPECT_GT(server.Count(Command::GetUserInfo), fetched) << "the server may have taken the edit";

    server.Refuse();
    Clock::Advance(0);
    edit->EditNick(u"Anna");
    edit->Commit();
    EXPECT_EQ(results.size(), 2u) << "never from inside the call";
    Clock::Advance(0);
    EXPECT_THAT(results, ElementsAre(ErrorCode::NameAlreadyExists, ErrorCode::TimeOut, ErrorCode::NoResult));
    EXPECT_EQ(self->GetNick(), u"");

    server.Refuse(false);
    edit->Commit();
    EXPECT_FALSE(Sent().has_name());
}

TEST_F(ProfileEditTest, AFormSendsWhatWasChangedAndDatesAndPlacesWhole)
{
    UserInfo given;
    given.set_name("Ann");
    given.set_birthday_year(1990);
    given.set_birthday_month(2);
    given.set_birthday_day(3);
    given.set_country("Here");
    given.set_province("North");
    given.set_city("Old");
    given.set_height(170);
    UserInfo form = given;
    form.set_birthday_day(4);
    form.set_city("New");
    edit->SaveForm(form, given, [](uint32_t) {});
    const UserInfo sent = Sent();
    EXPECT_FALSE(sent.has_name() || sent.has_gender() || sent.has_height() || sent.has_trend());
    EXPECT_THAT((std::vector{sent.birthday_year(), sent.birthday_month(), sent.birthday_day()}),
                ElementsAre(1990, 2, 4));
    EXPECT_EQ(sent.country() + sent.province() + sent.city(), "HereNorthNew");
}

TEST_F(ProfileEditTest, ARefusedFormWaitsForItsOwnAccountOnly)
{
    UserInfo form;
    form.set_name("Ann");
    edit->SaveForm(form, {}, [](uint32_t) {});
    Reply(ErrorCode::NameAlreadyExists);
    const uint64_t next = ++host.settings.uid;
    EXPECT_EQ(Query<IZRUserModify>(users->GetUser(next, true))->GetForm().name(), "");
    EXPECT_EQ(edit->GetForm().name(), "Ann");
}

// Home town, blood type and age show before the server has answered.
TEST_F(ProfileEditTest, ARefusedEditShowsWhatTheServerHas)
{
    GetUserInfoRsp response;
    UserInfo& truth = *response.add_user_info_list() = Record(host.settings.uid);
    truth.set_birth_city("There");
    const auto answer = [&]
    {
        Clock::Advance(10);
        EXPECT_TRUE(server.Reply(Command::GetUserInfo, response));
        Clock::Advance(0);
    };
    self->GetHometownCity();
    answer();
    edit->EditHometownCity(u"Here");
    edit->Commit();
    EXPECT_EQ(self->GetHometownCity(), u"Here");
    Reply(5);
    answer();
    EXPECT_EQ(self->GetHometownCity(), u"There");
}

TEST_F(ProfileEditTest, DeletesEachPhotoOnce)
{
    LikePush push;
    *push.mutable_user_info() = Record(host.settings.uid);
    for (const char* photo : {"a", "b", "c", "b"})
        push.mutable_user_info()->add_photos(photo);
    push.mutable_user_info()->set_photo_mark(0);
    server.Push(Push::Like, push);
    Clock::Advance(0);

    edit->DeletePhotos({});
    edit->Commit();
    EXPECT_FALSE(Sent().has_photo_mark());
    Reply();

    const std::vector<std::u16string> deleted{u"b", u"x"};
    edit->DeletePhotos(deleted);
    edit->Commit();
    EXPECT_THAT(Sent().photos(), ElementsAre("b", "x"));
    EXPECT_TRUE(Sent().has_photo_mark());
    Reply();
    EXPECT_THAT(self->GetPhotoList(), ElementsAre(u"a", u"c", u"b"));
}

// The room's word about the user counts only for new users. For others it may be old, and their next edit
// would send the old values to the server.
TEST_F(ProfileEditTest, TakesOverWhatTheRoomSaysAboutANewUser)
{
    EnterRoomRsp room;
    room.mutable_user_info()->set_name("Ann");
    room.mutable_user_info()->set_avatar("head");
    for (const bool isNew : {false, true})
    {
        room.set_need_init_user_info(isNew);
        Util::Core::FireExtensions(&IZRRoomEvt::OnEssentialInfo, 1u, room);
        edit->Commit();
        EXPECT_EQ(Sent().name(), isNew ? "Ann" : "");
        EXPECT_EQ(Sent().avatar(), isNew ? "head" : "");
        EXPECT_FALSE(Sent().has_gender());
    }
}

TEST_F(ProfileEditTest, AnAgeBecomesABirthday)
{
    for (const uint32_t age : {20u, 0u, 5000u})
        edit->EditAge(age);
    EXPECT_EQ(self->GetAge(), 20u);
    edit->Commit();
    EXPECT_EQ(Sent().birthday_year(), uint32_t(Clock::Today().year - 20));
}
