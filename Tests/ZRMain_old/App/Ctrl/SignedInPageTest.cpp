#include "Platform/Core/StringTable.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Fixtures/OpenWindows.h"
#include "Tests/Fixtures/PageDriver.h"
#include "Tests/ZRMain_old/App/Ctrl/CtrlTest.h"
#include "ZRMain_old/App/Ctrl/WebView/ZRSignedInPage.h"

using namespace testing;
using Util::Convert::Utf8FromWS;

namespace
{
constexpr char closingPage[] = "<button onclick='CloseWindow(); CloseWindow()'>close</button>";

// A page from a real server, in a frame of the window.
class SignedInPageTest : public CtrlTest
{
protected:
    SignedInPageTest()
    {
        frame->Create(window);
        frame->SetFillParent(true);
        Answer("/page", closingPage);
    }

    void Answer(const std::string& path, const std::string& html, const std::string& headers = "")
    {
        web.Answer(path, {.headers = "Content-Type: text/html\r\n" + headers, .body = html});
    }
    // "path cookies" of each request since the last call, when the page is loaded.
    std::vector<std::string> TakeRequests()
    {
        PageDriver(frame).WaitUntilLoaded();
        std::vector<std::string> seen;
        for (const auto requests = web.Requests(); m_taken < requests.size(); ++m_taken)
            if (const std::string& head = requests[m_taken].head; !head.starts_with("GET /favicon"))
                seen.push_back(head.substr(4, head.find(" HTTP") - 3) + requests[m_taken].Header("Cookie"));
        return seen;
    }
    std::u16string GetAddress() { return Query<IQVWebCtrl>(frame->GetChildren().at(0))->GetAddress(); }

    HttpReceiver web;
    const ComPtr<IQVFrame> frame = Make<IQVFrame>();
    std::optional<ZRSignedInPage> page{std::in_place};
    // A source of keys that the test answers.
    std::vector<ZRSignedInPage::KeyAnswer> asked;
    const std::function<void(ZRSignedInPage::KeyAnswer)> askTheTest = [this](auto answer)
    { asked.push_back(answer); };

private:
    size_t m_taken = 0;
};
} // namespace

TEST_F(SignedInPageTest, SignsInOnlyWhereTheKeyBelongs)
{
    KZSetString(u"CookieDomain_Other", u"platform", u"example.com");
    page->Create(frame, {.cookieDomain = u"CookieDomain_Other"});
    page->Load(web.Url("/first"));
    page->Load(web.Url("/page"));
    EXPECT_THAT(TakeRequests(), ElementsAre("/page "));

    page->SignIn(u"https://pay.example.com/");
    Clock::Advance(10);
    page->SignIn(u"http://pay.example.com/");
    Clock::Advance(10);
    EXPECT_THAT(log.Take("WebView"), ElementsAre("no cookies for " + Utf8FromWS(web.Url("/page")),
                                                 "no cookies for http://pay.example.com/"));

    page->Create(frame, {});
    page->Load(web.Url("/page"));
    EXPECT_THAT(TakeRequests(), ElementsAre("/page uin=o10001001; skey=test"));
    bool isHeard = false;
    page->Create(frame, {.functions = {{u"Tell", [&] { isHeard = true; }}}, .uinPrefix = u""});
    page->Load(web.Url("/page"));
    EXPECT_THAT(TakeRequests(), ElementsAre(AllOf(HasSubstr("uin=10001001"), HasSubstr("skey=test"))));

    host.settings.sessionKey.clear();
    page->Load(u"http://example.com/other");
    Clock::Advance(10);
    EXPECT_EQ(GetAddress(), web.Url("/page"));
    PageDriver(frame).Run("Tell()");
    EXPECT_TRUE(isHeard) << "the page that stays can still call";
}

TEST_F(SignedInPageTest, DropsAKeyThatComesTooLate)
{
    page->Create(frame, {.askForKey = askTheTest});
    page->Load(web.Url("/first"));
    frame->RemoveAllChildren();
    asked.at(0)(1, u"after the window");

    page->Create(frame, {.askForKey = askTheTest});
    page->Load(web.Url("/page"));
    asked.at(0)(1, u"for the window before");
    EXPECT_EQ(GetAddress(), u"");
    asked.at(1)(5'000'000'000, u"right");
    asked.at(1)(1, u"twice");
    EXPECT_THAT(TakeRequests(), ElementsAre("/page uin=o5000000000; skey=right"));

    page->Load(web.Url("/page"));
    page.reset();
    asked.at(2)(1, u"after the owner");
    EXPECT_THAT(frame->GetChildren(), IsEmpty());
}

TEST_F(SignedInPageTest, CanLoadBeforeTheKeyAndShowWhatLiesBehind)
{
    Answer("/layer", "<body style='margin:0'><div style='width:50px;height:50px;background:#ff0000'>");
    frame->SetBackgroundColor(0xFF0000FF);
    page->Create(frame, {.askForKey = askTheTest, .isSeeThrough = true});
    page->SignIn(web.Url("/activity"));
    page->LoadAtOnce(web.Url("/layer#top"));
    EXPECT_THAT(TakeRequests(), ElementsAre(StartsWith("/layer ")));
    EXPECT_TRUE(TurnUntil(loop, [&] { return person.GetPixel({10, 10}) == 0xFFFF0000; }));
    EXPECT_EQ(person.GetPixel({200, 200}), 0xFF0000FF);

    asked.at(0)(7, u"late");
    page->LoadAtOnce(web.Url("/layer#top"));
    EXPECT_THAT(TakeRequests(), ElementsAre("/layer uin=o7; skey=late"));
}

TEST_F(SignedInPageTest, TheWhiteGroundComesWithTheFirstWords)
{
    Answer("/page", "words" + std::string(99, ' '));
    web.Hold(true); // its second half
    frame->SetBackgroundColor(0xFF0000FF);
    page->Create(frame, {.askForKey = askTheTest});
    page->Load(web.Url("/page"));
    EXPECT_EQ(person.GetPixel({200, 200}), 0xFF0000FF);
    asked.at(0)(7, {}); // has failed
    page->Load(web.Url("/page"));
    asked.at(1)(7, u"key");
    EXPECT_TRUE(TurnUntil(loop, [&] { return person.GetPixel({200, 200}) == 0xFFFFFFFF; }));
}

TEST_F(SignedInPageTest, TheWhiteGroundComesAlsoForADocumentThatAPageHasMade)
{
    Answer("/page", "<body style='background:#ff0000'>words");
    page->Create(frame, {});
    page->Load(web.Url("/page"));
    EXPECT_TRUE(TurnUntil(loop, [&] { return person.GetPixel({200, 200}) == 0xFFFF0000; }));
    PageDriver(frame).Run("location = URL.createObjectURL(new Blob(['words'], {type: 'text/html'}))");
    EXPECT_TRUE(TurnUntil(loop, [&] { return person.GetPixel({200, 200}) == 0xFFFFFFFF; }));
}

TEST_F(SignedInPageTest, NoWhiteFlashesBeforeAPageWithAGroundOfItsOwn)
{
    Answer("/page", "<body style='background:#ff0000' onload='Grow()'>words");
    page->Create(frame, {.functions = {{u"Grow", [&] { window->SetSize(800, 600); }}}});
    page->Load(web.Url("/page"));
    bool isWhite = false;
    const auto look = [&]
    {
        const uint32_t colour = person.GetPixel({200, 200});
        isWhite |= colour == 0xFFFFFFFF;
        return colour == 0xFFFF0000;
    };
    EXPECT_TRUE(TurnUntil(loop, look));
    EXPECT_FALSE(isWhite);
    PageDriver(frame).Run("document.body.style = 'transition: background 0.1s'");
    EXPECT_TRUE(TurnUntil(loop, [&] { return look(), isWhite; })) << "the ground was for the first picture";
}

TEST_F(SignedInPageTest, WhereNoPageComesTheWindowSaysSo)
{
    const auto note = Make<IQVLabel>();
    note->Create(window);
    note->SetName(u"PageLoading");
    web.Answer("/refused", {.status = 403, .headers = "Content-Type: text/html\r\n", .body = "<p>No"});
    page->Create(frame, {});
    const struct
    {
        std::u16string address;
        bool hasPage;
    } cases[] = {{web.Url("/page"), true},
                 {u"http://127.0.0.1:9/", false},
                 {web.Url("/refused"), true},
                 {web.Url("/missing"), false},
                 {web.Url("/page"), true}};
    for (const auto& each : cases)
    {
        page->Load(each.address);
        EXPECT_EQ(note->GetText(), KZLoadString(u"PageLoading"));
        EXPECT_TRUE(TurnUntil(loop, [&] { return note->GetText() == KZLoadString(u"PageFailed"); }));
        EXPECT_EQ(note->IsHidden(), each.hasPage) << Utf8FromWS(each.address);
        EXPECT_EQ(frame->GetChildren().at(0)->IsHidden(), !each.hasPage) << Utf8FromWS(each.address);
    }

    TakeRequests();
    host.settings.sessionKey.clear();
    page->Load(web.Url("/page"));
    EXPECT_TRUE(TurnUntil(loop, [&] { return !note->IsHidden(); })) << "without a key";
    host.settings.sessionKey = u"test";
    page->TryAgain();
    EXPECT_TRUE(TurnUntil(loop, [&] { return note->IsHidden(); }));
    EXPECT_THAT(TakeRequests(), SizeIs(1));
    page->TryAgain();
    Clock::Advance(10);
    EXPECT_THAT(TakeRequests(), IsEmpty()) << "one that works stays";
}

TEST_F(SignedInPageTest, AFailureIsToldUntilTheNextTryThoughThePageBeforeComesLate)
{
    const auto note = Make<IQVLabel>();
    note->Create(window);
    note->SetName(u"PageLoading");
    page->Create(frame, {.askForKey = askTheTest});
    web.Hold(true);
    page->Load(web.Url("/page"));
    asked.at(0)(7, u"key");
    EXPECT_TRUE(TurnUntil(loop, [&] { return !web.Requests().empty(); }));
    page->Load(web.Url("/other"));
    asked.at(1)(7, {});
    web.Hold(false);
    PageDriver(frame).WaitUntilLoaded();
    EXPECT_FALSE(note->IsHidden());
    EXPECT_TRUE(frame->GetChildren().at(0)->IsHidden());

    Answer("/other", "words");
    page->TryAgain();
    asked.at(2)(7, u"key");
    EXPECT_TRUE(TurnUntil(loop, [&] { return note->IsHidden(); }));
}

TEST_F(SignedInPageTest, CanPassByTheCache)
{
    const auto see = [&](const std::string& served, QVCache cache)
    {
        Answer("/days", "<p>" + served, "Cache-Control: max-age=3600\r\n");
        page->Create(frame, {.cache = cache});
        page->Load(web.Url("/days"));
        return PageDriver(frame).GetText("p");
    };
    EXPECT_EQ(see("Monday", QVCache::Use), "Monday");
    EXPECT_EQ(see("Tuesday", QVCache::Use), "Monday");
    EXPECT_EQ(see("Tuesday", QVCache::Bypass), "Tuesday");
}

TEST_F(SignedInPageTest, ServesItsTableAndClosesItsWindowFromTheLoop)
{
    std::u16string sizes;
    page->Create(frame, {.functions = {{u"Resize", [&](std::u16string width, std::u16string height)
                                        { sizes += width + u"x" + height + u";"; }},
                                       {u"CloseWindow", [&] { page->Close(); }}},
                         .closeDelay = 10});
    page->Load(web.Url("/page"));
    PageDriver browser(window);
    EXPECT_EQ(browser.Run(R"(Resize("4", "3", 0); Resize("4"); Resize(4, "3"); typeof GetCurrentRoomId)"),
              "undefined");
    EXPECT_EQ(sizes, u"4x3;");
    browser.Click("button");
    Clock::Advance(9);
    EXPECT_FALSE(window->IsDestroyed());
    Clock::Advance(1);
    EXPECT_TRUE(window->IsDestroyed());
}

TEST_F(SignedInPageTest, APageThatItOpensIsAStrangerInAWindowThatNamesItsServer)
{
    Answer("/page", "<form method='post' action='/paid' target='_blank'><button>pay</button></form>");
    Answer("/paid", "<p>paid");
    page->Create(frame, {.functions = {{u"Tell", [] {}}}});
    page->Load(web.Url("/page"));
    PageDriver(frame).Click("button");
    ASSERT_TRUE(TurnUntil(loop, [] { return FindWindow(u"OpenedWindow"); }));
    const auto opened = FindWindow(u"OpenedWindow");
    EXPECT_EQ(PageDriver(opened).GetText("p"), "paid");
    EXPECT_EQ(PageDriver(opened).Run("typeof Tell"), "undefined");
    EXPECT_EQ(opened->GetCaption(), u"127.0.0.1");
    page.reset();
    EXPECT_TRUE(opened->IsDestroyed());
}

TEST_F(SignedInPageTest, APageThatMovesToAStrangerIsLostThoughTheStrangerKeepsQuiet)
{
    Answer("/quiet", "<script>getComputedStyle = null</script>words");
    bool isLost = false;
    page->Create(frame, {.onLost = [&] { isLost = true; }});
    page->Load(web.Url("/page"));
    PageDriver browser(frame);
    browser.WaitUntilLoaded();
    EXPECT_FALSE(isLost);
    browser.Run("location = location.href.replace('127.0.0.1', 'localhost').replace('page', 'quiet')");
    EXPECT_TRUE(TurnUntil(loop, [&] { return isLost; }));
}

TEST_F(SignedInPageTest, AStrangersPageIsNamedInTheTitle)
{
    Answer("/quiet", "<script>getComputedStyle = null</script>looks like the room");
    const auto title = Make<IQVLabel>();
    title->Create(window);
    title->SetName(u"title");
    title->SetText(u"每日签到");
    title->SetHidden(true);
    page->Create(frame, {});
    page->Load(web.Url("/page"));
    PageDriver browser(frame);
    browser.WaitUntilLoaded();
    EXPECT_TRUE(title->IsHidden());
    browser.Run("location = location.href.replace('127.0.0.1', 'localhost').replace('page', 'quiet')");
    EXPECT_TRUE(TurnUntil(loop, [&] { return title->GetText() == u"localhost"; }));
    EXPECT_FALSE(title->IsHidden());
    EXPECT_GT(frame->GetMargins().top, 0) << "the title would cover the page's head";
    browser.Run("history.back()");
    EXPECT_TRUE(TurnUntil(loop, [&] { return title->IsHidden(); }));
    EXPECT_EQ(frame->GetMargins().top, 0);
    EXPECT_EQ(title->GetText(), u"每日签到");
    title->Destroy();
}

TEST_F(SignedInPageTest, TheTitleOfAnOpenedPageNamesNobodyElse)
{
    Answer("/page", "<a onclick=\"w = window.open('')\">pay</a>");
    Answer("/bank", "<p>bank");
    Answer("/quiet", "<script>getComputedStyle = null</script><p>looks like the bank");
    page->Create(frame, {});
    page->Load(web.Url("/page"));
    PageDriver opener(frame);
    opener.Click("a");
    ASSERT_TRUE(TurnUntil(loop, [] { return FindWindow(u"OpenedWindow"); }));
    const auto opened = FindWindow(u"OpenedWindow");
    const auto shows = [&](const std::string& address, const std::u16string& title)
    {
        opener.Run("w.location = '" + address + "'");
        return TurnUntil(loop, [&] { return opened->GetCaption() == title; });
    };
    for (const auto& [address, title] : {std::pair{"/quiet", std::u16string(u"127.0.0.1")},
                                         std::pair{"about:blank", KZLoadString(u"PageOfNobody")}})
    {
        EXPECT_TRUE(shows(Utf8FromWS(Util::Text::ReplaceAll(web.Url("/bank"), u"127.0.0.1", u"localhost")),
                          u"localhost"));
        EXPECT_TRUE(shows(address, title)) << address;
    }
}

using PageInTheRoomTest = FeatureTest;

TEST_F(PageInTheRoomTest, ClosesOnlyItself)
{
    Enter();
    HttpReceiver web;
    web.Answer("/page", {.headers = "Content-Type: text/html\r\n", .body = closingPage});
    const auto frame = Make<IQVFrame>();
    frame->Create(center->GetRegion(ZRRegion::MainFrame));
    frame->SetFillParent(true);
    std::optional<ZRSignedInPage> page{std::in_place};
    int closed = 0;
    page->Create(frame, {.functions = {{u"End", [&] { page.reset(); }}},
                         .bridgeTo = center->GetPlugin(ZRPluginKey::VipSeats),
                         .close = [&] { ++closed; },
                         .closeDelay = 1});
    page->Load(web.Url("/page"));
    PageDriver browser(frame);
    EXPECT_EQ(browser.Run("GetCurrentRoomId()"), "10888");
    browser.Click("button");
    Clock::Advance(10);
    EXPECT_EQ(closed, 1);

    browser.Click("button");
    page->LoadAtOnce(web.Url("/page"));
    Clock::Advance(10);
    EXPECT_EQ(closed, 1) << "the next page has not asked";

    browser.Run("CloseWindow(); End()");
    Clock::Advance(10);
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(hostWindow->IsDestroyed());
    EXPECT_FALSE(window->IsDestroyed());
}

TEST_F(SignedInPageTest, ShowsTheServersOwnPagesInTheRoomsLook)
{
    window->SetSize(640, 420);
    ASSERT_TRUE(roomServer.web.Listen());
    page->Create(frame, {});
    page->Load(Util::Convert::WSFromUtf8(roomServer.web.Url("/feedback")));
    PageDriver browser(frame);
    browser.Click("textarea");
    person.Commit(u"<b>太暗了");
    EXPECT_TRUE(browser.Shows("textarea", "<b>太暗了"));
    EXPECT_EQ(browser.Run("getComputedStyle(document.querySelector('button')).backgroundColor"),
              "rgb(237, 85, 101)");
    browser.LeavePicture("Feedback-form");
    browser.Click("button");
    EXPECT_TRUE(browser.Shows("main", "<b>太暗了"));
    browser.LeavePicture("Feedback-thanks");
}
