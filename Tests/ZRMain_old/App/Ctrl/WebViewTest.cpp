#include "ZRMain_old/App/Ctrl/WebView/ZRWebView.h"

#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/ZRMain_old/App/Ctrl/CtrlTest.h"
#include "VUdod/Base/Util/Env.h"
#include "ZRMain_old/App/Include/IZRActivityLayerPlugin.h"
#include "ZRMain_old/App/Include/IZRPayWindowMgr.h"

using namespace testing;

namespace
{
struct PayWindow final : ComClass<IZRPayWindowMgr>
{
    void ShowPayWindow(ZRPayPage, std::u16string_view wanted) override { query = wanted; }
    std::u16string query;
};

// A page from a real server. Its owner serves "Tell", and notes what arrives there.
class WebViewTest : public CtrlTest
{
protected:
    WebViewTest()
    {
        owner->JSInvoke =
            [this](std::u16string_view function, const std::vector<KZValue>& arguments, KZValue*)
        {
            std::string call = Util::Convert::Utf8FromWS(function);
            for (const KZValue& argument : arguments)
                call += " " + Util::Convert::Utf8FromWS(argument.ToText());
            calls.push_back(call);
        };
        listener.On(view, QVEvent::PageLoaded, [this] { ++loaded; });
    }

    void Create(IZRPlugin* plugin, bool replace = false)
    {
        view->SetPlugin(plugin);
        view->Create(window);
        view->Serve({u"Tell"}, owner, replace);
    }
    void Answer(const std::string& path, const std::string& script)
    {
        web.Answer(path, {.headers = "Content-Type: text/html; charset=utf-8\r\n",
                          .body = "<script>" + script + "</script>"});
    }
    bool Comes(size_t count)
    {
        return TurnUntil(loop, [&] { return calls.size() >= count; });
    }
    // What the page's script told, when it is loaded.
    std::vector<std::string> Run(const std::string& script)
    {
        calls.clear();
        loaded = 0;
        Answer("/page", script);
        view->Load(web.Url("/page"));
        EXPECT_TRUE(TurnUntil(loop, [&] { return loaded > 0 || view->IsDestroyed(); }));
        Clock::Advance(10);
        return calls;
    }

    HttpReceiver web;
    ComPtr<ZRWebView> view = Make<ZRWebView>();
    SinkPtr<IWebJSHost> owner;
    QVListener listener;
    std::vector<std::string> calls;
    int loaded = 0;
};
} // namespace

TEST_F(WebViewTest, LetsItsPagesReachTheRoom)
{
    const auto pay = Make<PayWindow>();
    host.platform->AddService(IZRPayWindowMgr::iid, static_cast<IZRPayWindowMgr*>(pay.Get()));
    Enter();
    Create(seats);
    EXPECT_THAT(Run(R"(Tell(GetCurrentRoomId(), "[" + GetCurrentHostUid() + "]");
                       OpenUserInfoCard(2002); Tell("a"); OpenUserInfoCard("2002"); OpenUserInfoCard("x");
                       OpenChargeWindow("from=page"); ShowElement("none"); OpenCorvaneUri("x"))"),
                ElementsAre("Tell 10888 []", "Tell a", "OpenCorvaneUri x"));
    EXPECT_EQ(profiles->shown, 2002u);
    EXPECT_EQ(pay->query, u"from=page");

    Run(R"(OpenRoom("520"); OpenRoom("520&roomId=1", "7"); OpenRoom("520", "7"))");
    EXPECT_THAT(log.Take("HostShell"), ElementsAre(HasSubstr("520")));
}

TEST_F(WebViewTest, LetsItsPagesShowAndHideLayers)
{
    struct Layers final : ComClass<IZRPluginImpl<IZRActivityLayerPlugin>>
    {
        void OnInit() override {}
        void ShowWindows(std::u16string_view) override {}
        void ShowLayer(std::u16string_view name, bool show) override { shown[std::u16string(name)] = show; }
        void DestroyLayer(std::u16string_view) override {}
        std::map<std::u16string, bool> shown;
    };
    const auto layers = Make<Layers>();
    center->plugins[ZRPluginKey::ActivityLayer] = layers;
    Create(seats);
    Run(R"(ShowElement("a"); HideElement("b"))");
    EXPECT_THAT(layers->shown, ElementsAre(Pair(u"a", true), Pair(u"b", false)));
}

TEST_F(WebViewTest, ServesNobodyFromAnotherHost)
{
    Enter();
    Create(seats);
    std::string elsewhere = Util::Convert::Utf8FromWS(web.Url("/elsewhere"));
    elsewhere.replace(elsewhere.find("127.0.0.1"), 9, "localhost");
    Answer("/elsewhere", R"(OpenUserInfoCard("2002"); Tell("stranger"); location = ")" +
                             Util::Convert::Utf8FromWS(web.Url("/back")) + "\"");
    Answer("/back", "Tell('back')");
    Run("Tell('home'); location = '" + elsewhere + "'");
    ASSERT_TRUE(Comes(2));
    EXPECT_THAT(calls, ElementsAre("Tell home", "Tell back"));
    EXPECT_EQ(profiles->shown, 0u);
}

TEST_F(WebViewTest, TellsAPageThatAsksOfANewHost)
{
    roomServer.Enter(roomServer.AddUser(2001, "Host", mavu::love::GENDER_FEMALE), serverRoom);
    Enter();
    Create(seats);
    Run(R"(function OnJsPushCallback(name, content) { Tell(name, content) })");
    serverRoom.Sit(2001, 0);
    Clock::Advance(10);
    view->CallPageFunction(u"RegisterJsPush", {u"HostChanged"});
    view->CallPageFunction(u"RegisterJsPush", {u"HostChanged"});
    view->CallPageFunction(u"Tell", {u"registered"});
    ASSERT_TRUE(Comes(1));
    serverRoom.StandUp(2001);
    Clock::Advance(10);
    ASSERT_TRUE(Comes(2));
    serverRoom.Sit(2001, 0);
    Clock::Advance(10);
    ASSERT_TRUE(Comes(3));
    view->CallPageFunction(u"UnRegisterJsPush", {u"HostChanged"});
    view->CallPageFunction(u"Tell", {u"enough"});
    ASSERT_TRUE(Comes(4));
    serverRoom.StandUp(2001);
    Clock::Advance(10);
    view->CallPageFunction(u"Tell", {u"end"});
    ASSERT_TRUE(Comes(5));
    EXPECT_THAT(calls, ElementsAre("Tell registered", R"(Tell HostChanged {"uid":""})",
                                   R"(Tell HostChanged {"uid":"2001"})", "Tell enough", "Tell end"));
}

TEST_F(WebViewTest, CanBeClosedByItsPage)
{
    Create(seats);
    EXPECT_THAT(Run("CloseWindow(); Tell('still here')"), ElementsAre("CloseWindow"));
    EXPECT_TRUE(window->IsDestroyed());
}

TEST_F(WebViewTest, LeavesAllToAnOwnerWhoWantsIt)
{
    Enter();
    Create(seats, true);
    EXPECT_THAT(Run("Tell(typeof GetCurrentRoomId)"), ElementsAre("Tell undefined"));
}

TEST_F(WebViewTest, SignsInOnlyWhereTheKeyBelongs)
{
    Create(nullptr);
    Answer("/page", "");
    view->LoadWithSessionKey(web.Url("/first"), u"example.com");
    view->LoadWithSessionKey(web.Url("/page"), u"example.com");
    Clock::Advance(10);
    ASSERT_TRUE(TurnUntil(loop, [&] { return loaded == 1; }));
    view->LoadWithSessionKey(web.Url("/page"), u"127.0.0.1");
    Clock::Advance(10);
    ASSERT_TRUE(TurnUntil(loop, [&] { return loaded == 2; }));
    std::vector<std::string> cookies;
    for (const auto& request : web.Requests())
        if (request.head.starts_with("GET /page"))
            cookies.push_back(request.Header("Cookie"));
    EXPECT_THAT(cookies, ElementsAre("", "uin=10001001; skey=test"));

    host.settings.sessionKey.clear();
    view->LoadWithSessionKey(u"http://example.com/other", u"example.com");
    Clock::Advance(10);
    EXPECT_EQ(view->GetAddress(), web.Url("/page"));
    EXPECT_TRUE(view->IsAtHome()) << "the page that stays can still call";
}

TEST_F(WebViewTest, LoadsNothingWhereTheEnvironmentHasSwitchedPagesOff)
{
    FS::WriteFile(folder.path + u"/zr/ZREnv.ini", "[Env]\nWebViewMode=1\n");
    ZRUtil::Env::Forget();
    Create(nullptr);
    EXPECT_FALSE(view->Load(web.Url("/page")));
    EXPECT_EQ(view->GetAddress(), u"");
    ZRUtil::Env::Forget();
}
