#include "Platform/Core/StringTable.h"
#include "Platform/Windows/System.h"
#include "Server/Features/LiveApp/LiveAppFeature.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/OpenWindows.h"
#include "Tests/Fixtures/PageDriver.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Env.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "ZRMain_old/App/Include/IZRMigrateToFlickPlugin.h"

using namespace testing;

namespace
{
constexpr char guideKey[] = "SecondPhaseGuidePageLastShowTime";
constexpr char privilegeKey[] = "SecondPhasePrivilegePageLastShowTime";

class MigrateToFlickTest : public FeatureTest
{
protected:
    MigrateToFlickTest()
    {
        ZRUtil::Env::Forget();
        lady.profile.set_avatar("woman");
        liveApp.Move(lady);
    }
    ~MigrateToFlickTest() override { ZRUtil::Env::Forget(); }

    // No test here waits for the web engine.
    static void LeavePagesEmpty()
    {
        FS::WriteFile(ZRUtil::Env::GetEnvIniPath(), "[Env]\nWebViewMode=1");
        ZRUtil::Env::Forget();
    }
    ComPtr<IQVWin> Watch(uint64_t uid)
    {
        Query<IZRMigrateToFlickPlugin>(center->GetPlugin(ZRPluginKey::MigrateToFlick))
            ->ShowFirstPhaseGuidePage(Util::Core::GetService<IZRUserMgr>()->GetFlickAppUserInfo(uid));
        Turn();
        return person.GetPopup();
    }
    static std::string Windows()
    {
        std::string names;
        for (const std::string& name : ListWindows())
            if (name.starts_with("Flick"))
                names += name.substr(5, name.size() - 8) + ";";
        return names;
    }

    Server::LiveAppFeature& liveApp = roomServer.Get<Server::LiveAppFeature>();
    Server::User& lady = Seat(hostUid, "小雅 & <co>", 0);
};
} // namespace

TEST_F(MigrateToFlickTest, APersonsPageKnowsHerAndSizesAndClosesItsWindow)
{
    std::vector<std::string> asked;
    roomServer.web.onRequest = [&](const std::string& address, const Server::Web::Values& cookies)
    {
        if (address.starts_with("/tessaly/"))
            asked.push_back(cookies.at("uin"));
    };
    host.settings.sessionKey = u"k3y-0f-the-sessi0n";
    roomServer.Register(self, host.settings.Credentials());
    Enter();
    EXPECT_EQ(Windows(), "");
    const auto popup = Watch(hostUid);
    EXPECT_EQ(popup->GetSize(), (SIZE{480, 710}));
    const RECT opened = popup->GetScreenRect();
    EXPECT_TRUE(Await([&] { return popup->FindByName(u"PageLoading")->IsHidden(); }));
    PageDriver page(popup);
    EXPECT_EQ(page.GetText("#name"), "小雅 & <co>");
    const std::string account = std::to_string(lady.account);
    EXPECT_THAT(page.Run("location.pathname + location.search"),
                MatchesRegex("/tessaly/pc/user_migrate/index.html\\?selfUId=1001&anchorFlickId=" + account +
                             "&anchorUin=" + account +
                             "&anchorHead=http%3A[^&]*woman[^&]*80[^&]*&anchorNick=%E5[^&]*" +
                             "&anchorFlickUId=2000"));
    EXPECT_EQ(page.Run("typeof OpenUserInfoCard"), "undefined");
    ASSERT_TRUE(Await([&] { return popup->GetSize().cy < 710; }));
    EXPECT_NEAR(popup->GetScreenRect().top + popup->GetScreenRect().bottom, opened.top + opened.bottom, 1);
    const int32_t height = popup->GetSize().cy;
    page.Run("document.getElementById('how').click()");
    EXPECT_TRUE(Await([&] { return popup->GetSize().cy > height; }));
    page.LeavePicture("Migration-anchor");
    EXPECT_EQ(Watch(hostUid), popup);

    const std::pair<const char*, SIZE> sizes[] = {
        {R"('{"width": 300}')", {300, 0}},
        {R"('{"width": 5000, "height": 20}')", {GetScreenSize().cx, 20}},
        {R"('{"width": -1, "height": 4294967596}')", {0, 0}},
        {R"('{"width": 310, "height": 200}')", {310, 200}},
        {"'{'", {310, 200}},
        {"'[1, 2]'", {310, 200}},
        {"", {310, 200}},
        {"7, {}, null", {310, 200}},
        {R"('{"width": "300", "height": 1e3}')", {0, 0}},
        {R"('{"width": 1, "height": 1}')", {1, 1}},
        {"'null'", {0, 0}},
    };
    for (const auto& [arguments, size] : sizes)
    {
        page.Run(std::string("DragWindow(") + arguments + "); PutSize(" + arguments + "); 1");
        EXPECT_EQ(popup->GetSize(), size) << arguments;
    }
    EXPECT_THAT(log.Take("ZRMigrateToFlick"),
                AllOf(Contains("PutSize: failed to parse json!").Times(2), Not(Contains(HasSubstr("k3y")))));
    EXPECT_FALSE(log.Contains("k3y"));

    int closings = 0;
    QVListener listener;
    listener.On(popup, QVEvent::Closed, [&] { ++closings; });
    page.Run("CloseWindow(); CloseWindow([]); CoverMainWnd(1); PutSize('{}')");
    EXPECT_TRUE(Await([&] { return popup->IsDestroyed(); }));
    Turn();
    EXPECT_EQ(closings, 1);
    EXPECT_THAT(asked, ElementsAre("10001001"));
    EXPECT_NE(Watch(hostUid), popup);
    EXPECT_EQ(Windows(), "Anchor;");
    roomServer.web.onRequest = nullptr;
}

TEST_F(MigrateToFlickTest, EachPersonHasAWindowWhichClosesWithoutItsPageAndWithTheRoom)
{
    KZSetString(u"URL_Migration", u"platform", u"nowhere");
    liveApp.Move(Seat(2001, "Eve", 1));
    liveApp.SetCampaign(serverRoom, {.guide = 60});
    Enter();
    const auto first = Watch(hostUid);
    Watch(2001);
    EXPECT_EQ(Windows(), "Guide;Anchor;Anchor;");
    GuiDriver(first).LeavePicture("Migration-no-page");
    GuiDriver(first).Click(u"closebutton");
    EXPECT_EQ(Windows(), "Guide;Anchor;");
    center->Uninit();
    EXPECT_EQ(Windows(), "");
}

TEST_F(MigrateToFlickTest, ShowsOnePageOfTheSecondPhaseAtMostAndEachWhenItIsDue)
{
    LeavePagesEmpty();
    constexpr int32_t never = 0, lately = -10'500, longAgo = -11'000, beforeARestart = 5000;
    const struct
    {
        Server::LiveAppFeature::Campaign campaign;
        int32_t guideShown, privilegeShown;
        bool isPrivileged;
        const char* windows;
    } cases[] = {
        {{10, 10}, lately, never, false, ""},
        {{10, 10}, never, never, true, "Guide;"},
        {{0, 0}, never, never, true, ""},
        {{10, 10}, longAgo, never, true, "Guide;"},
        {{UINT64_MAX, 0}, longAgo, never, true, ""},
        {{86400, 10}, beforeARestart, never, true, "Guide;"},
        {{10, 10}, lately, never, true, "Privilege;"},
        {{0, 10}, never, longAgo, true, "Privilege;"},
        {{10, 10}, lately, lately, true, ""},
    };
    const auto store = ZRUtil::Core::OpenStore(u"ZRMigrateToFlickDomain");
    Turn(-longAgo + 1);
    for (const auto& test : cases)
    {
        SCOPED_TRACE(&test - cases);
        const auto tick = [now = Clock::GetTickCount()](int32_t since)
        { return since ? int32_t(now + uint32_t(since)) : 0; };
        store->SetInt(guideKey, tick(test.guideShown));
        store->SetInt(privilegeKey, tick(test.privilegeShown));
        liveApp.SetCampaign(serverRoom, test.campaign);
        if (test.isPrivileged)
            liveApp.Privilege(me);
        Enter();
        EXPECT_EQ(Windows(), test.windows);
        EXPECT_EQ(store->GetInt(guideKey) != tick(test.guideShown), Windows() == "Guide;");
        EXPECT_EQ(store->GetInt(privilegeKey) != tick(test.privilegeShown), Windows() == "Privilege;");

        // After the own record, nothing more comes in this visit.
        Turn(12'000);
        Util::Core::GetService<IZRUserMgr>()->RequestUpdate(hostUid, ZRUserLevel::Full);
        Turn();
        EXPECT_EQ(Windows(), test.windows);
        Leave();
        EXPECT_EQ(Windows(), "");
    }
}

TEST_F(MigrateToFlickTest, ThePrivilegePageIsToldWhoComes)
{
    LeavePagesEmpty();
    liveApp.Privilege(me);
    liveApp.SetCampaign(serverRoom, {.privilege = 1});
    me.profile.set_name("A b");
    // At the first entry the record comes before the profile.
    for (const std::string query : {"?userNick=用户&isFlickUser=false", "?userNick=A%20b&isFlickUser=true"})
    {
        Enter();
        EXPECT_THAT(log.Take("ZRMigrateToFlick"), Contains(EndsWith("/dialog.html" + query)));
        Leave();
        liveApp.Move(me);
        Turn(2000);
    }
}
