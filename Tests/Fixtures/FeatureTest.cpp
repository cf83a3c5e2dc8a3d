#include "Tests/Fixtures/FeatureTest.h"

#include "Host/FollowLink.h"
#include "Platform/Core/HttpDownload.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Graphics/ScreenDpi.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Fixtures/StillCrowd.h"
#include "ZRMain_old/App/Include/ZRPayment.h"
#include "ZRMain_old/App/ZRPluginCenter.h"
#include "ZRMain_old/App/ZRSession.h"
#include "ZRMain_old/Module.h"

using namespace mavu::love;

namespace
{
// The session makes its plugin center by class id: so a test can give it a table of its own.
std::vector<ZRPluginRow> plugins;

ComPtr<IUnknown> MakeCenter() { return Query<IUnknown>(Make<ZRPluginCenter>(plugins)); }
} // namespace

FeatureTest::Density::Density(int32_t percent) { SetScreenDpi({96 * percent / 100, 96 * percent / 100}); }
FeatureTest::Density::~Density() { SetScreenDpi({96, 96}); }

FeatureTest::FeatureTest(FeatureSetup setup)
    : HostTest(DllGetClassObject),
      m_density(setup.percent),
      serverRoom(roomServer.AddRoom({.id = 10888,
                                     .showNo = 888,
                                     .name = "Room",
                                     .seatsPerRow = setup.seatsPerRow,
                                     .womenFirst = setup.womenFirst})),
      me(roomServer.AddUser(self, "Self", GENDER_MALE)),
      session(Util::Core::CreateObject<IZRSession>(ZRSession::clsid))
{
    server.behind = &roomServer;
    LinkFollows(roomServer, host);
    EXPECT_TRUE(roomServer.web.Listen());
    KZSetString(u"URL_Server", u"platform", Util::Convert::WSFromUtf8(roomServer.web.Url()));
    // The pay service's answer takes real time, and would come in the middle of any test.
    KZSetString(u"URL_GiftPaySwitch", u"platform", u"");
    plugins = std::move(setup.plugins);
    host.platform->AddClass(ZRPluginCenter::clsid, MakeCenter);
}

FeatureTest::~FeatureTest()
{
    Leave();
    hostWindow->Destroy();
    ZRPaySwitch::SetGiftSwitch(false);
}

void FeatureTest::Enter(uint32_t showNo)
{
    hostWindow->Show();
    session->SetParentElement(hostWindow);
    session->Start(showNo, hostWindow, Make<IKZData>());
    Turn();
    room = session->GetRoom();
    window = session->GetMainWnd();
    center = session->GetPluginCenter();
    ASSERT_EQ(room->GetRoomState(), ZRRoomState::In);
    ASSERT_TRUE(window);
    window->SetRoomTitle(room->GetName(), showNo);
    hostWindow->ShowUserCount(room->GetUserCount());
    Turn();
}

void FeatureTest::EnterAsHost()
{
    serverRoom.SetRole(me, USER_TYPE_ADMIN);
    roomServer.Enter(me, serverRoom);
    serverRoom.Sit(self, 0);
    Enter();
}

void FeatureTest::Leave()
{
    session->Stop();
    Turn();
}

Server::User& FeatureTest::Seat(uint64_t uid, const std::string& name, int32_t seatNo)
{
    const bool isMan = serverRoom.Dating().vip_users(seatNo).seat_type() == SEAT_TYPE_MALE_VIP;
    Server::User& user = roomServer.AddUser(uid, name, isMan ? GENDER_MALE : GENDER_FEMALE);
    if (seatNo == 0)
        serverRoom.SetRole(user, USER_TYPE_ADMIN);
    roomServer.Enter(user, serverRoom);
    serverRoom.Sit(uid, seatNo);
    return user;
}

Server::User& FeatureTest::Wait(uint64_t uid, const std::string& name, GENDER gender, bool hasMic)
{
    Server::User& user = roomServer.AddUser(uid, name, gender);
    roomServer.Enter(user, serverRoom);
    serverRoom.Wait(uid, hasMic);
    return user;
}

void FeatureTest::FillRoom()
{
    me.profile.set_avatar("man");
    BringStillCrowd(roomServer, serverRoom);
}

bool FeatureTest::Await(const std::function<bool()>& condition) { return TurnUntil(loop, condition); }

void FeatureTest::AwaitDownloads()
{
    loop.RunPending();
    EXPECT_TRUE(Await([] { return !CKZHttpDownload::IsAnyRunning(); })) << "a transfer does not end";
    loop.RunPending();
}

bool FeatureTest::IsSeen(const ComPtr<IQVElement>& element)
{
    return element && !element->IsHidden() && (!element->GetParent() || IsSeen(element->GetParent()));
}

void FeatureTest::LeavePicture(std::string_view name)
{
    AwaitDownloads();
    person.LeavePicture(name);
}
