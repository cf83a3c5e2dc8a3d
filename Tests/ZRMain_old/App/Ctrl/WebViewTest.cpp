#include "ZRMain_old/App/Ctrl/WebView/ZRWebView.h"

#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Fixtures/PageDriver.h"
#include "Tests/ZRMain_old/App/Plugin/ActivityLayer/ActivityTest.h"
#include "Tests/ZRMain_old/App/ProfileCards.h"

using namespace testing;

namespace
{
// A page from a real server, in a window beside the room. Its owner serves "Tell", and notes what arrives
// there.
class WebViewTest : public ActivityTest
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
        own->Create(nullptr);
        own->SetSize(400, 300);
        own->Show();
        Enter();
        seats = center->GetPlugin(ZRPluginKey::VipSeats);
    }
    ~WebViewTest() override { own->Destroy(); }

    void Create(IZRPlugin* plugin, bool replace = false)
    {
        view->SetPlugin(plugin);
        view->Create(own);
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

    const ComPtr<IQVStandardWin> own = Make<IQVStandardWin>();
    ComPtr<IZRPlugin> seats;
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
    Create(seats);
    EXPECT_THAT(Run(R"(Tell(GetCurrentRoomId(), "[" + GetCurrentHostUid() + "]");
                       OpenUserInfoCard(2002); Tell("a"); OpenUserInfoCard("2002"); OpenUserInfoCard("x");
                       OpenChargeWindow("from=page"); ShowElement("none"); OpenCorvaneUri("x"))"),
                ElementsAre("Tell 10888 []", "Tell a", "OpenCorvaneUri x"));
    EXPECT_THAT(TakeCards(), ElementsAre(2002u));
    EXPECT_TRUE(Await(
        [&]
        {
            return std::ranges::any_of(requests, [](const auto& each)
                                       { return each.first.starts_with("/vq_pay_v2?from=page"); });
        }));

    EXPECT_THAT(Run(R"(Tell(String(RegisterJsPush("a")), String(UnRegisterJsPush("a"))))"),
                ElementsAre("Tell true true"));

    log.Take("HostShell");
    Run(R"(OpenRoom("520"); OpenRoom("520&roomId=1", "7"); OpenRoom("520", "7"))");
    EXPECT_THAT(log.Take("HostShell"), ElementsAre(HasSubstr("520")));
}

TEST_F(WebViewTest, AsksTheUserInTheRoomsBoxUntilThatIsEnough)
{
    Create(nullptr);
    using namespace MessageBoxResult;
    boxAnswers = {{FirstButton}, {FirstButton}, {SecondButton}, {FirstButton, true}};
    EXPECT_THAT(Run(R"(alert("<b>Hello</b>"); Tell(prompt("Name?", "Lin"), String(confirm("Sure?")));
                       Tell(String(confirm("Really?")), String(confirm("Once more?"))))"),
                ElementsAre("Tell Lin false", "Tell true false"));
    EXPECT_THAT(TakeBoxes(), ElementsAre("<b>Hello</b>", "Name?", "Sure?", "Really?"));

    Run("alert('" + std::string(30, 'a') + "\\n'.repeat(1000))");
    EXPECT_LT(TakeBoxes().at(0).size(), 500u)
        << "another page may ask again, but the box stays on the screen";
    Run("prompt('Name?', 'a'.repeat(2e4))");
    EXPECT_THAT(TakeBoxes(), IsEmpty()) << "the room would stand still until the box is there";
}

TEST_F(WebViewTest, LetsItsPagesShowAndHideLayers)
{
    PushLayers({Entry("a", Page()), Entry("b", Page())});
    Create(seats);
    const auto layers = Layers();
    ASSERT_EQ(layers.size(), 2u);
    Run(R"(HideElement("a"); HideElement("b"); ShowElement("b"))");
    EXPECT_FALSE(IsSeen(layers[0]));
    EXPECT_TRUE(IsSeen(layers[1]));
    Run(R"(DestroyElement("b"))");
    EXPECT_THAT(Layers(), ElementsAre(layers[0]));
}

TEST_F(WebViewTest, ServesNobodyFromAnotherHostOrPort)
{
    Create(seats);
    HttpReceiver neighbour;
    const std::string stranger = R"(OpenUserInfoCard("2002"); Tell("stranger"); location = ")" +
                                 Util::Convert::Utf8FromWS(web.Url("/back")) + "\"";
    Answer("/elsewhere", stranger);
    neighbour.Answer("/elsewhere",
                     {.headers = "Content-Type: text/html\r\n", .body = "<script>" + stranger + "</script>"});
    Answer("/back", "Tell('back')");
    log.Take("WebView");
    for (const std::u16string& elsewhere :
         {Util::Text::ReplaceAll(web.Url("/elsewhere"), u"127.0.0.1", u"localhost"),
          neighbour.Url("/elsewhere")})
    {
        const std::string address = Util::Convert::Utf8FromWS(elsewhere);
        Run("Tell('home'); location = '" + address + "?token=secret'");
        ASSERT_TRUE(Comes(2));
        EXPECT_THAT(calls, ElementsAre("Tell home", "Tell back"));
        EXPECT_THAT(TakeCards(), IsEmpty());
        EXPECT_THAT(log.Take("WebView"), ElementsAre("OpenUserInfoCard refused to " +
                                                     address.substr(0, address.find("/elsewhere"))));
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
    const auto ask = [&](std::u16string_view function, const std::vector<KZValue>& arguments)
    {
        KZValue result;
        ZRScriptBridge(*view, center->GetPlugin(ZRPluginKey::VipSeats)).Invoke(function, arguments, &result);
    };
    const std::u16string document = Util::Convert::WSFromUtf8(Document("layers", {Entry("a", Page())}));
    ask(u"ShowWindows", {document});
    EXPECT_THAT(Layers(), IsEmpty());
    Turn(0);
    EXPECT_EQ(Layers().size(), 1u);

    ask(u"ShowWindows", {document});
    Leave();
    Enter();
    EXPECT_THAT(Layers(), IsEmpty()) << "after the room";

    log.Take("HostShell");
    ask(u"ShowWindows", {document});
    ask(u"OpenRoom", {u"520", u"7"});
    view->Destroy();
    Turn();
    EXPECT_THAT(Layers(), IsEmpty()) << "after the view";
    EXPECT_THAT(log.Take("HostShell"), IsEmpty());
}

TEST_F(WebViewTest, TellsAPageThatAsksOfANewHost)
{
    roomServer.Enter(roomServer.AddUser(2001, "Host", mavu::love::GENDER_FEMALE), serverRoom);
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
    EXPECT_TRUE(own->IsDestroyed());
}

TEST_F(WebViewTest, LeavesAllToAnOwnerWhoWantsIt)
{
    Create(seats, true);
    EXPECT_THAT(Run("Tell(typeof GetCurrentRoomId)"), ElementsAre("Tell undefined"));
}

TEST_F(WebViewTest, LoadsNothingWhereTheEnvironmentHasSwitchedPagesOff)
{
    Switch("WebViewMode=1");
    Create(nullptr);
    EXPECT_FALSE(view->Load(web.Url("/page")));
    EXPECT_EQ(view->GetAddress(), u"");
}
