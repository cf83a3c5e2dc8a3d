#include "ZRMain_old/App/ZRPluginCenter.h"

#include "Platform/Gui/IQVTabCtrl.h"
#include "Tests/ZRMain_old/App/SessionTest.h"
#include "ZRMain_old/App/Include/IZRFirstChargeGiftPlugin.h"
#include "ZRMain_old/App/Include/IZRLotteryPlugin.h"
#include "ZRMain_old/App/Include/IZRProfilePlugin.h"
#include "ZRMain_old/App/MainWnd/ZRMainWnd.h"
#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"
#include "ZRMain_old/App/ZRAppUtil.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
// What the plugins were asked to do.
std::vector<std::string> calls;

template <char name, class Interface = IZRPlugin>
class TestPlugin : public ComClass<IZRPluginImpl<Interface>>
{
protected:
    void OnInit() override
    {
        calls.push_back(std::string("+") + name);
        EXPECT_TRUE(this->GetRoom());
        EXPECT_TRUE(this->GetAppContext());
    }
    void OnUninit() override { calls.push_back(std::string("-") + name); }
};

class TestLottery final : public TestPlugin<'l', IZRLotteryPlugin>
{
    HRESULT PlaceEntrance() override
    {
        calls.push_back("placed");
        return S_OK;
    }
    std::optional<POINT> GetLotteryEntryPos() override { return std::nullopt; }
};

class TestProfile final : public TestPlugin<'p', IZRProfilePlugin>
{
    void ShowProfileCard(uint64_t uid, bool) override { calls.push_back("card " + std::to_string(uid)); }
};

class QuietPlugin final : public ComClass<IZRPluginImpl<>>
{
    void OnInit() override {}
};

class PluginCenterTest : public SessionTest
{
protected:
    PluginCenterTest()
    {
        Start();
        Clock::Advance(0);
        Init();
    }
    ~PluginCenterTest() override { center->Uninit(); }

    void Init() { center->Init(session->GetRoom(), session->GetMainWnd(), hostWindow); }
    std::vector<std::string> Take() { return std::exchange(calls, {}); }

    const ComPtr<ZRPluginCenter> center = Make<ZRPluginCenter>(std::vector{
        PluginRow<TestPlugin<'a'>>(ZRPluginKey::VipSeats), PluginRow<TestProfile>(ZRPluginKey::Profile),
        PluginRow<TestPlugin<'c'>>(ZRPluginKey::Chat), PluginRow<TestLottery>(ZRPluginKey::Lottery),
        PluginRow<QuietPlugin>(ZRPluginKey::SpeakerList),
        PluginRow<TestPlugin<'n'>>(ZRPluginKey::RoomNotice, 2000)});
};
} // namespace

TEST_F(PluginCenterTest, BuildsThePluginsInOrderAndTakesThemDownByKey)
{
    EXPECT_THAT(Take(), ElementsAre("+a", "+p", "+c", "+l"));
    Init();
    EXPECT_THAT(Take(), IsEmpty());
    EXPECT_FALSE(center->GetPlugin(ZRPluginKey::RoomNotice));
    Clock::Advance(2000);
    EXPECT_THAT(Take(), ElementsAre("+n"));
    EXPECT_TRUE(center->GetPlugin(ZRPluginKey::RoomNotice));
    EXPECT_FALSE(center->GetPlugin(ZRPluginKey::FirstChargeGift));

    const WeakPtr<IZRPlugin> seats = center->GetPlugin(ZRPluginKey::VipSeats).Get();
    center->Uninit();
    EXPECT_THAT(Take(), ElementsAre("-p", "-a", "-c", "-n", "-l"));
    EXPECT_FALSE(seats.Lock());
    center->Uninit();

    Init();
    center->Uninit();
    Take();
    Clock::Advance(2000);
    EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(PluginCenterTest, PlacesTheLotteryWhileNoOtherEntranceIsThere)
{
    Take();
    center->SetEntranceState(ZRPluginKey::Lottery, 0);
    EXPECT_THAT(Take(), IsEmpty());
    center->SetEntranceState(ZRPluginKey::FirstChargeGift, 1);
    center->SetEntranceState(ZRPluginKey::ChargeActivity, 0);
    center->SetEntranceState(ZRPluginKey::Lottery, 1);
    EXPECT_THAT(Take(), ElementsAre("placed"));
    center->SetEntranceState(ZRPluginKey::ChargeActivity, 1);
    center->SetEntranceState(ZRPluginKey::Lottery, 1);
    EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(PluginCenterTest, ShowsTheTabsWhosePluginIsThere)
{
    const auto window = session->GetMainWnd();
    const auto tab = [&](std::u16string_view name) { return window->FindByName<IQVLabel>(name); };
    EXPECT_FALSE(tab(u"TB_Chat")->IsHidden());
    EXPECT_TRUE(tab(u"TB_VisitorList")->IsHidden());
    EXPECT_EQ(window->FindByName<IQVTabCtrl>(u"RightTabCtrl")->GetSelectedTab()->GetName(), u"TB_Chat");

    center->ShowSpeakerListTab(true);
    EXPECT_TRUE(tab(u"TB_VisitorList")->IsHidden());
    EXPECT_FALSE(tab(u"TB_SpeakerList")->IsHidden());
    EXPECT_EQ(tab(u"TB_SpeakerList")->GetSize(), (SIZE{80, 32}));
    EXPECT_EQ(tab(u"TB_Chat")->GetSize(), (SIZE{80, 32}));
    center->ShowSpeakerListTab(false);
    EXPECT_TRUE(tab(u"TB_SpeakerList")->IsHidden());
    EXPECT_EQ(tab(u"TB_Chat")->GetSize(), (SIZE{120, 32}));
}

TEST_F(PluginCenterTest, LeadsFromAnyPluginToWhatFeaturesNeed)
{
    Take();
    const auto seats = center->GetPlugin(ZRPluginKey::VipSeats);
    EXPECT_EQ(ZRAppUtil::GetMainWnd(seats).Get(), session->GetMainWnd().Get());
    EXPECT_EQ(ZRAppUtil::GetMainWndParentHwnd(seats).Get(), hostWindow.Get());
    EXPECT_FALSE(ZRAppUtil::GetPlugin13Object(seats)) << "there is no such plugin";
    ZRAppUtil::ShowProfileCard(seats, 7);
    EXPECT_THAT(Take(), ElementsAre("card 7"));

    // The first question for the gender fetches it.
    ZRAppUtil::AppendUserParams(u"", seats);
    Clock::Advance(100);
    auto& room = *roomServer.FindRoom(roomId);
    auto& person = roomServer.AddUser(456, "Host", mavu::love::GENDER_FEMALE);
    EXPECT_EQ(ZRAppUtil::AppendUserParams(u"page", seats),
              u"page?uid=1001&gender=1&fromid=0&hostUid=&roomId=10888");
    room.SetRole(person, mavu::love::USER_TYPE_ADMIN);
    roomServer.Enter(person, room);
    room.Sit(person.Uid(), 0);
    Clock::Advance(0);
    EXPECT_EQ(ZRAppUtil::AppendUserParams(u"page?a=1", seats),
              u"page?a=1&uid=1001&gender=1&fromid=0&hostUid=456&roomId=10888");

    EXPECT_EQ(ZRAppUtil::GetMainWnd(nullptr).Get(), nullptr);
    EXPECT_EQ(ZRAppUtil::AppendUserParams(u"page", nullptr),
              u"page?uid=1001&gender=1&fromid=0&hostUid=&roomId=");
    ZRAppUtil::ShowProfileCard(nullptr, 7);
}

TEST_F(SessionTest, FollowsLinksIntoRooms)
{
    const struct
    {
        std::u16string_view link;
        const char* room; // nothing: no link into a room
    } cases[] = {
        {u"corvane://open?roomId=77&channelid=3", "OpenRoom 77, 3, -1"},
        {u"corvane://StartupApp/?fromid=x&roomId=77", "OpenRoom 77, -1, -1"},
        {u"corvane://x?channelid=1", nullptr},
        {u"corvane://x?roomId=", nullptr},
        {u"corvane://x?roomid=77", nullptr},
        {u"corvane://", nullptr},
        {u"see corvane://open?roomId=77", nullptr},
        {u"", nullptr},
    };
    for (const auto& [link, room] : cases)
    {
        EXPECT_EQ(ZRAppUtil::OpenAppLink(link), room != nullptr) << Util::Convert::Utf8FromWS(link);
        EXPECT_EQ(log.Take("HostShell"), room ? std::vector<std::string>{room} : std::vector<std::string>());
    }
}
