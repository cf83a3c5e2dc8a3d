#include "Tests/Fixtures/HostTest.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserModify.h"
#include "ZRMain_old/Module.h"

namespace
{
class UserServerTest : public HostTest
{
protected:
    UserServerTest() : HostTest(DllGetClassObject) { server.behind = &roomServer; }

    const ComPtr<IZRUserMgr> users = Util::Core::GetService<IZRUserMgr>();
};
} // namespace

TEST_F(UserServerTest, UsersBecomeWhatTheServerKnows)
{
    Server::User& ann = roomServer.AddUser(2001, "Ann", mavu::love::GENDER_FEMALE);
    ann.profile.set_city("Here");
    const auto user = users->GetUser(2001, true);
    user->GetAddrCity();
    Clock::Advance(10);
    EXPECT_EQ(user->GetNick(), u"Ann");
    EXPECT_EQ(user->GetAddrCity(), u"Here");

    user->Like();
    Clock::Advance(0);
    EXPECT_TRUE(user->IsLiked());
    EXPECT_EQ(user->GetPopularity(), ann.profile.popularity());
    EXPECT_EQ(user->GetNick(), u"Ann");
}

TEST_F(UserServerTest, TheServerKeepsWhatTheSignedInUserEdits)
{
    const auto self = users->GetUser(host.settings.uid, true);
    const auto edit = Query<IZRUserModify>(self);
    self->ForceUpdate(ZRUserLevel::Full);
    Clock::Advance(10);

    edit->EditNick(u"Bob");
    edit->EditAddrCity(u"There");
    edit->Commit();
    Clock::Advance(0);
    const auto& kept = roomServer.FindUser(host.settings.uid)->profile;
    EXPECT_EQ(kept.name(), "Bob");
    EXPECT_EQ(kept.city(), "There");

    self->ForceUpdate(ZRUserLevel::Full);
    Clock::Advance(10);
    EXPECT_EQ(self->GetNick(), u"Bob");
    EXPECT_EQ(self->GetAddrCity(), u"There");
    EXPECT_EQ(self->GetSeq(ZRUserLevel::Full), kept.seq());
}
