#include "ZRMain_old/App/Ctrl/WebView/ZRWebView.h"

#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Fixtures/PageDriver.h"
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
    void SetParentElement(IZRPlugin*) override {}
    std::u16string query;
};

struct Layers final : ComClass<IZRPluginImpl<IZRActivityLayerPlugin>>
{
    void OnInit() override {}
    void ShowWindows(std::u16string_view configuration) override
    {
        asked += u"windows " + std::u16string(configuration) + u";";
    }
    void ShowLayer(std::u16string_view name, bool show) override
    {
        asked += (show ? u"show " : u"hide ") + std::u16string(name) + u";";
    }
    ComPtr<IQVFrame> GetContentFrame() override { return nullptr; }
    void DestroyLayer(std::u16string_view name) override
    {
        asked += u"destroy " + std::u16string(name) + u";";
    }
    std::u16string asked;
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

    EXPECT_THAT(Run(R"(Tell(String(RegisterJsPush("a")), String(UnRegisterJsPush("a"))))"),
                ElementsAre("Tell true true"));

    Run(R"(OpenRoom("520"); OpenRoom("520&roomId=1", "7"); OpenRoom("520", "7"))");
    EXPECT_THAT(log.Take("HostShell"), ElementsAre(HasSubstr("520")));
}

TEST_F(WebViewTest, LetsItsPagesShowAndHideLayers)
{
    const auto layers = Make<Layers>();
    center->plugins[ZRPluginKey::ActivityLayer] = layers;
    Create(seats);
    Run(R"(ShowElement("a"); HideElement("b"); DestroyElement("c"))");
    EXPECT_EQ(layers->asked, u"show a;hide b;destroy c;");
}

TEST_F(WebViewTest, ServesNobodyFromAnotherHostOrPort)
{
    Enter();
    Create(seats);
    HttpReceiver neighbour;
    const std::string stranger = R"(OpenUserInfoCard("2002"); Tell("stranger"); location = ")" +
                                 Util::Convert::Utf8FromWS(web.Url("/back")) + "\"";
    Answer("/elsewhere", stranger);
    neighbour.Answer("/elsewhere",
                     {.headers = "Content-Type: text/html\r\n", .body = "<script>" + stranger + "</script>"});
    Answer("/back", "Tell('back')");
    for (const std::u16string& elsewhere :
         {Util::Text::ReplaceAll(web.Url("/elsewhere"), u"127.0.0.1", u"localhost"),
          neighbour.Url("/elsewhere")})
    {
        Run("Tell('home'); location = '" + Util::Convert::Utf8FromWS(elsewhere) + "'");
        ASSERT_TRUE(Comes(2));
        EXPECT_THAT(calls, ElementsAre("Tell home", "Tell back"));
        EXPECT_EQ(profiles->shown, 0u);
    }
}

TEST_F(WebViewTest, LoadsFromTheWebAlone)
{
    Create(seats);
    for (const char16_t* address :
         {u"file:///etc/hostname", u"data:text/html,a", u"javascript:Tell()", u"/page", u""})
        EXPECT_FALSE(view->Load(address)) << Util::Convert::Utf8FromWS(address);
    EXPECT_EQ(view->GetAddress(), u"");
}

TEST_F(WebViewTest, DropsWhatItsPageAskedForWhenRoomOrViewGoFirst)
{
    const auto layers = Make<Layers>();
    center->plugins[ZRPluginKey::ActivityLayer] = layers;
    ZRScriptBridge bridge(*view, seats);
    const auto ask = [&](std::u16string_view function, const std::vector<KZValue>& arguments)
    {
        KZValue result;
        bridge.Invoke(function, arguments, &result);
    };
    ask(u"ShowWindows", {u"first"});
    EXPECT_EQ(layers->asked, u"");
    Clock::Advance(0);

    ask(u"ShowWindows", {u"after the room"});
    seats->Uninit();
    Clock::Advance(0);

    seats->Init(center);
    ask(u"ShowWindows", {u"after the view"});
    ask(u"OpenRoom", {u"520", u"7"});
    view->Destroy();
    Clock::Advance(10);
    EXPECT_EQ(layers->asked, u"windows first;");
    EXPECT_THAT(log.Take("HostShell"), IsEmpty());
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

TEST_F(WebViewTest, LoadsNothingWhereTheEnvironmentHasSwitchedPagesOff)
{
    FS::WriteFile(folder.path + u"/zr/ZREnv.ini", "[Env]\nWebViewMode=1\n");
    ZRUtil::Env::Forget();
    Create(nullptr);
    EXPECT_FALSE(view->Load(web.Url("/page")));
    EXPECT_EQ(view->GetAddress(), u"");
    ZRUtil::Env::Forget();
}
