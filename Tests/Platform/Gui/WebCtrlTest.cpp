#include "Platform/Gui/IQVWebCtrl.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Platform/Gui/GuiTest.h"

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
}

TEST_F(WebCtrlTest, IsPaintedAndUsedLikeAnyElement)
{
    // The engine takes no clicks in the first half second, before a person can have seen the page.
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
