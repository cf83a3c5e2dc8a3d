#include "Platform/Graphics/ScreenDpi.h"
#include "Platform/Gui/IQVWebCtrl.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Fixtures/PageDriver.h"
#include "Tests/Platform/Gui/GuiTest.h"

#include <QDesktopServices>
#include <QTcpServer>
#include <QTextBrowser>

#include <filesystem>
#include <fstream>

// A page from a real server in a window, and a host that notes its calls.
class WebCtrlTest : public GuiTest
{
protected:
    void SetUp() override
    {
        Show(R"(<WebCtrl name="Page" size="300,200"/><Edit name="Other" pos="0,210" size="100,20"/>)");
        page = Find<IQVWebCtrl>(u"Page");
        listener.On(page, QVEvent::PageLoaded, [this] { ++loaded; });
        host->JSInvoke =
            [this](std::u16string_view function, const std::vector<KZValue>& arguments, KZValue* result)
        {
            calls += Util::Convert::Utf8FromWS(function);
            for (const auto& argument : arguments)
                calls += " " + Util::Convert::Utf8FromWS(argument.ToText());
            calls += ";";
            if (function == u"GetRoomId")
                *result = u"房\"42";
            if (function == u"CloseWindow")
                window->Destroy();
            if (function == u"ShowBox")
                GoUnderABox();
            if (function == u"Next")
                page->Load(server.Url("/next"));
        };
        page->SetScriptHost(host);
        page->RegisterScriptFunctions({u"Tell", u"GetRoomId"}, true);
    }

    void Load(const std::string& html)
    {
        server.Answer("/page", {.headers = "Content-Type: text/html; charset=utf-8\r\n", .body = html});
        loaded = 0;
        page->Load(server.Url("/page"));
        EXPECT_TRUE(TurnUntil(loop, [&] { return loaded > 0; }));
    }

    // As when the room closes while a box is open: the control goes, and the box's loop turns on.
    void GoUnderABox()
    {
        const auto box = Make<IQVStandardWin>();
        box->Create(nullptr);
        loop.PostTask(
            [&]
            {
                page->Destroy();
                loop.RunPending();
                box->Close();
            });
        box->ShowModal();
    }

    HttpReceiver server;
    ComPtr<IQVWebCtrl> page;
    SinkPtr<IWebJSHost> host;
    std::string calls;
    int loaded = 0;
};

TEST_F(WebCtrlTest, ServesThePagesCallsAndNobodyElses)
{
    HttpReceiver stranger;
    stranger.Answer("/frame",
                    {.headers = "Content-Type: text/html\r\n",
                     .body = R"(<script>prompt("zr.bridge", '["call","Tell","forged"]')</script>)"});
    Load(R"(<script>Tell(GetRoomId(), 7, true, null)</script><iframe src=")" +
         Util::Convert::Utf8FromWS(stranger.Url("/frame")) + R"("></iframe>
         <script>prompt("zr.bridge", '["call","Unknown"]'); prompt("zr.bridge", "rubbish"); alert(1)</script>)");
    PageDriver(page).WaitUntilLoaded(); // with its frame
    EXPECT_FALSE(stranger.Requests().empty());
    EXPECT_EQ(calls, "GetRoomId;Tell 房\"42 7 1 ;");

    page->RegisterScriptFunctions({u"CloseWindow"}, false);
    server.Answer("/close",
                  {.headers = "Content-Type: text/html\r\n", .body = "<script>CloseWindow()</script>"});
    page->Load(server.Url("/close"));
    EXPECT_TRUE(TurnUntil(loop, [&] { return page->IsDestroyed(); }));
    EXPECT_EQ(page->GetAddress(), u"");
}

TEST_F(WebCtrlTest, CallsThePageWithValues)
{
    Load("<script>function Echo(a, b) { return b + a }</script>");
    std::string results;
    SinkPtr<IWebJavaScriptCallback> callback;
    callback->OnResult = [&](uint32_t cookie, const KZValue& result)
    { results += std::to_string(cookie) + "=" + Util::Convert::Utf8FromWS(result.ToText()) + ";"; };
    page->CallPageFunction(u"Echo", {u"\"), Tell('x'), (\"", u"早%1\n"}, callback);
    page->CallPageFunction(u"NoSuchFunction", {}, callback);
    EXPECT_TRUE(TurnUntil(loop, [&] { return std::ranges::count(results, ';') >= 2; }));
    EXPECT_EQ(results, "1=早%1\n\"), Tell('x'), (\";2=;");
    EXPECT_EQ(calls, "");
}

TEST_F(WebCtrlTest, SendsCookiesOnlyWhereTheyBelong)
{
    page->SetCacheFolder(folder.path); // cookies of its own
    struct
    {
        const char16_t* address;
        const char16_t* domain;
        bool fits;
    } const cases[] = {
        {u"http://pay.example.com/x", u"example.com", true},
        {u"http://pay.example.com/x", u".Example.com", true},
        {u"http://pay.example.com/x", u"pay.example.com", true},
        {u"http://pay.example.com/x", u"com", false},
        {u"http://pay.example.com/x", u"ample.com", false},
        {u"http://pay.example.com/x", u"other.com", false},
        {u"http://pay.example.com/x", u"", false},
        {u"http://127.0.0.1/", u"0.0.1", false},
        {u"no address", u"example.com", false},
    };
    for (const auto& [address, domain, fits] : cases)
        EXPECT_EQ(page->SetCookie(address, u"skey", u"secret", domain, u"/"), fits)
            << Util::Convert::Utf8FromWS(address) << ' ' << Util::Convert::Utf8FromWS(domain);
    EXPECT_FALSE(page->SetCookie(server.Url("/"), u"skey", u"a; domain=b", u"127.0.0.1", u"/"));

    EXPECT_TRUE(page->SetCookie(server.Url("/page"), u"uin", u"42", u"127.0.0.1", u"/"));
    Load("hello");
    EXPECT_EQ(server.Requests()[0].Header("Cookie"), "uin=42");

    // To this machine, the engine sends secure cookies without https, too. So a page is asked which of its
    // cookies are not secure.
    EXPECT_TRUE(page->SetCookie(u"https://127.0.0.1/", u"skey", u"secret", u"127.0.0.1", u"/"));
    Load("<p></p><script>cookieStore.getAll().then(all => document.querySelector('p').innerText ="
         "all.filter(one => !one.secure).map(one => one.name) + ';')</script>");
    PageDriver browser(page);
    EXPECT_TRUE(browser.Shows("p", ";"));
    EXPECT_EQ(browser.GetText("p"), "uin;");
}

TEST_F(WebCtrlTest, IsPaintedAndUsedLikeAnyElement)
{
    Load(R"html(<body style="margin:0;background:#ff0000"><input style="width:280px;height:100px"
            onfocus="Tell('focus')" onblur="Tell('blur')"
            onkeydown="Tell(event.key)" oninput="Tell(this.value)"
            onmouseleave="Tell('left')"><button onfocus="Tell('next')" onblur="Tell('gone')"></button></body>
            <script>setTimeout(() => Tell("seen"), 800)</script>)html");
    EXPECT_TRUE(TurnUntil(loop, [&] { return calls == "Tell seen;"; })) << calls;
    EXPECT_EQ(person->GetPixel({290, 190}), 0xFFFF0000);
    person->Move(POINT{100, 50});
    person->Press();
    person->Release();
    EXPECT_TRUE(TurnUntil(loop, [&] { return calls.ends_with("Tell focus;"); })) << calls;
    person->Type(u"a");
    EXPECT_TRUE(TurnUntil(loop, [&] { return calls.ends_with("Tell a;Tell a;"); })) << calls;
    person->Commit(u"你好");
    EXPECT_TRUE(TurnUntil(loop, [&] { return calls.ends_with("Tell a你好;"); })) << calls;
    PageDriver(page).LeavePicture("Layer-page-typed");
    constexpr uint32_t tab = 9;
    person->Key(tab);
    EXPECT_TRUE(TurnUntil(loop, [&] { return calls.ends_with("Tell blur;Tell next;"); })) << calls;
    person->Key(tab);
    EXPECT_TRUE(TurnUntil(loop, [&] { return Find(u"Other")->HasFocus(); }));
    EXPECT_TRUE(TurnUntil(loop, [&] { return calls.ends_with("Tell gone;"); })) << calls;
    person->Move(POINT{350, 250});
    EXPECT_TRUE(TurnUntil(loop, [&] { return calls.ends_with("Tell left;"); })) << calls;
    page->SetAlpha(128);
    EXPECT_EQ(person->GetPixel({290, 190}), 0xFF800000);
}

TEST_F(WebCtrlTest, OutlivesTheCallsOfItsPage)
{
    page->RegisterScriptFunctions({u"ShowBox"}, false);
    Load("");
    page->CallPageFunction(u"ShowBox", {});
    EXPECT_TRUE(TurnUntil(loop, [&] { return page->IsDestroyed(); }));
    EXPECT_EQ(calls, "ShowBox;");
}

TEST_F(WebCtrlTest, DoesNotCountTheTimeInWhichAnotherPageWaitsForAnAnswer)
{
    QTcpServer silent;
    silent.listen(QHostAddress::LocalHost);
    const auto other = Make<IQVWebCtrl>();
    other->Create(window);
    int failures = 0;
    listener.On(other, QVEvent::PageLoaded, [&] { ++failures; });
    other->Load(u"http://127.0.0.1:" + Util::Text::FromNumber(silent.serverPort()));
    host->JSInvoke = [](std::u16string_view, const std::vector<KZValue>&, KZValue*)
    { Clock::Advance(60'000); };
    Load("<script>Tell()</script>");
    EXPECT_EQ(failures, 0);
    Clock::Advance(20'000);
    EXPECT_EQ(failures, 1);
}

TEST_F(WebCtrlTest, DoesNotCountTheTimeInWhichTheEngineStarts)
{
    const auto tell = [&]
    {
        page->Load(server.Url("/page"));
        Clock::Advance(60'000);
        std::cerr << "failures " << loaded << std::endl;
        _exit(0);
    };
    // In a process that has seen no page yet.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(tell(), testing::ExitedWithCode(0), "failures 0");
}

TEST_F(WebCtrlTest, HearsNoMoreOfAPageThatIsBeingReplaced)
{
    page->RegisterScriptFunctions({u"Next"}, false);
    server.Answer("/next",
                  {.headers = "Content-Type: text/html\r\n", .body = "<p><script>Tell('new')</script>"});
    server.Answer("/page",
                  {.headers = "Content-Type: text/html\r\n", .body = "<script>Next(); Tell('old')</script>"});
    page->Load(server.Url("/page"));
    PageDriver browser(page);
    browser.GetText("p");
    EXPECT_EQ(calls, "Next;Tell new;");

    page->Load(server.Url("/next#below"));
    browser.Run("Tell('the same')");
    EXPECT_EQ(calls, "Next;Tell new;Tell the same;");
}

TEST_F(WebCtrlTest, HandsNoLinkToTheSystem)
{
    // Any object with a signal for an address can stand in for the system's opener.
    QTextBrowser opener;
    int opened = 0;
    QObject::connect(&opener, &QTextBrowser::anchorClicked, [&] { ++opened; });
    QDesktopServices::setUrlHandler("corvane", &opener, "anchorClicked");
    server.Answer("/next", {.headers = "Content-Type: text/html\r\n", .body = "<p>arrived</p>"});
    Load(R"(<a id="evil" href="corvane://startupapp/?roomId=1&evil=2">room</a>
            <div style="height:900px"></div><a id="next" href="/next">next</a>)");
    PageDriver browser(window);
    browser.Click("#evil");
    browser.Click("#next");
    EXPECT_EQ(browser.GetText("p"), "arrived");
    EXPECT_EQ(opened, 0);
    QDesktopServices::unsetUrlHandler("corvane");
}

TEST_F(WebCtrlTest, TakesEachClickOnceHoweverEarlyAndAtAnyDensity)
{
    server.Answer("/page",
                  {.headers = "Content-Type: text/html\r\n", .body = R"html(<input disabled style="opacity:0">
                                <div onclick="Tell(innerWidth)" style="margin:100px;width:8px;height:8px">)html"});
    for (const int32_t dpi : {144, 96})
    {
        SetScreenDpi({dpi, dpi});
        SetUp();
        calls.clear();
        page->SetPos(60, 40);
        page->Load(server.Url("/page"));
        PageDriver browser(page);
        for (const char* selector : {"div", "input", "div"})
            browser.Click(selector);
        EXPECT_EQ(calls, "Tell 300;Tell 300;") << dpi;
    }
}

TEST_F(WebCtrlTest, WritesNoCookieToAFileAndNothingBesideItsFolder)
{
    const std::string usual = Util::Convert::Utf8FromWS(folder.path) + "/usual";
    const QByteArray before = qgetenv("XDG_DATA_HOME");
    qputenv("XDG_DATA_HOME", usual.c_str());
    page->SetCacheFolder(folder.path + u"/pages");
    page->SetCookie(server.Url("/page"), u"skey", u"secret", u"127.0.0.1", u"/");
    Load("hello");
    EXPECT_EQ(server.Requests().at(0).Header("Cookie"), "skey=secret");
    // If the engine stored cookies, it would have made its file by now.
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder.path + u"/pages"))
        EXPECT_NE(file.path().filename(), "Cookies");
    EXPECT_FALSE(std::filesystem::exists(usual));
    before.isNull() ? qunsetenv("XDG_DATA_HOME") : qputenv("XDG_DATA_HOME", before);
}

TEST_F(WebCtrlTest, KeepsWhatPagesHaveStoredUnlessThatIsHuge)
{
    for (const auto& [megabytes, isKept] : {std::pair(1, true), {100, false}})
    {
        SetUp();
        const std::u16string pages = folder.path + u"/" + Util::Text::FromNumber(megabytes);
        const std::u16string stored = pages + u"/Storage/IndexedDB/stored";
        ASSERT_TRUE(FS::WriteFile(stored, "x"));
        std::filesystem::resize_file(stored, uintmax_t(megabytes) << 20);
        page->SetCacheFolder(pages);
        Load("hello");
        EXPECT_EQ(FS::IsFileExist(stored), isKept) << megabytes;
    }
}

TEST(TheWebEngine, IsLoadedWithTheFirstPage)
{
    const auto isLoaded = []
    {
        std::ostringstream libraries;
        libraries << std::ifstream("/proc/self/maps").rdbuf();
        return libraries.str().find("WebEngineCore") != std::string::npos;
    };
    const auto tell = [&]
    {
        const auto page = Make<IQVWebCtrl>();
        page->RegisterScriptFunctions({u"Tell"}, true);
        page->SetCookie(u"http://127.0.0.1/", u"uin", u"42", u"127.0.0.1", u"/");
        std::cerr << "cookie " << isLoaded();
        page->Load(u"about:blank");
        std::cerr << ", page " << isLoaded() << std::endl;
        _exit(0);
    };
    // In a process that has seen no page yet.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(tell(), testing::ExitedWithCode(0), "cookie 0.*, page 1");
}

TEST_F(WebCtrlTest, APageWaitsUntilItsMinimisedWindowIsBack)
{
    server.Answer("/page", {.body = "here"});
    const size_t widgets = GuiDriver::CountWidgets();
    window->Minimize();
    page->Load(server.Url("/earlier"));
    page->Load(server.Url("/page"));
    Clock::Advance(60'000);
    EXPECT_EQ(GuiDriver::CountWidgets(), widgets);

    window->Restore();
    Clock::Advance(1000);
    ASSERT_TRUE(TurnUntil(loop, [&] { return loaded > 0; }));
    EXPECT_EQ(page->GetAddress(), server.Url("/page"));
}
