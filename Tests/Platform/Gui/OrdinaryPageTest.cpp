#include "Platform/Gui/IQVEdit.h"
#include "Platform/Gui/IQVWebCtrl.h"
#include "Platform/Gui/Keys.h"
#include "Platform/Windows/Clipboard.h"
#include "Platform/Windows/Shell.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Fixtures/PageDriver.h"
#include "Tests/Platform/Gui/GuiTest.h"

#include <QCoreApplication>
#include <QTcpServer>

// Pages as others write them, from a real server, in a window with a field beside.
class OrdinaryPageTest : public GuiTest
{
protected:
    void Load(const std::string& html)
    {
        Show(
            R"(<WebCtrl name="Page" pos="20,30" size="300,200"/><Edit name="Other" pos="0,250" size="100,20"/>)");
        page = Find<IQVWebCtrl>(u"Page");
        Answer("/page", html);
        Answer("/next", "<p>next</p>");
        page->Load(server.Url("/page"));
        browser = std::make_unique<PageDriver>(page);
    }
    void Answer(const std::string& path, const std::string& html, int status = 200)
    {
        server.Answer(path, {.status = status,
                             .headers = "Content-Type: text/html; charset=utf-8\r\n"
                                        "WWW-Authenticate: Basic realm=\"x\"\r\n",
                             .body = html});
    }
    // The requests for pages, without what the engine asks for by itself.
    std::string Requests()
    {
        std::string all;
        for (const auto& request : server.Requests())
            if (const std::string line = request.head.substr(0, request.head.find(" HTTP"));
                !line.ends_with(".ico"))
                all += line + ";";
        return all;
    }
    // The engine answers later what it found under the pointer.
    bool FindsByMoving(POINT from, const std::function<bool()>& condition)
    {
        return TurnUntil(loop,
                         [&]
                         {
                             from.x ^= 1;
                             person->Move(from);
                             return condition();
                         });
    }

    HttpReceiver server;
    ComPtr<IQVWebCtrl> page;
    std::unique_ptr<PageDriver> browser;
};

TEST_F(OrdinaryPageTest, ShowsItsPointerItsTipAndItsCaret)
{
    Load(R"html(<body style="margin:0"><a href="/next" title="tip" style="display:block;height:40px">link</a>
                <input list="l" style="width:200px;height:40px"><datalist id="l"><option>Apple</datalist>)html");
    browser->WaitUntilLoaded();
    EXPECT_TRUE(FindsByMoving({30, 45}, [&] { return person->GetCursor() == QVCursor::Hand; }));
    EXPECT_TRUE(FindsByMoving({30, 45}, [&] { return Clock::Advance(500), person->GetTooltip() == u"tip"; }));
    EXPECT_TRUE(FindsByMoving({60, 90}, [&] { return person->GetCursor() == QVCursor::Text; }));

    browser->Click("input");
    EXPECT_TRUE(TurnUntil(loop,
                          [&] {
                              return page->GetRectInWindow().Contains({person->GetCaret().left, 80});
                          }));
    person->Compose(u"ni");
    EXPECT_TRUE(browser->Shows("input", "ni"));
    person->Commit(u"你");
    EXPECT_TRUE(browser->Shows("input", "你"));
    person->Type(u"A");
    EXPECT_TRUE(browser->Shows("input", "你A")) << "although there are suggestions";
}

TEST_F(OrdinaryPageTest, TakesNoFocusByItself)
{
    Load(R"html(<input autofocus><script>
        setInterval(() => { focus(); document.querySelector("input").focus() }, 50)</script>)html");
    const auto other = Find<IQVEdit>(u"Other");
    other->SetFocus();
    browser->Run("window.ticks = 0; setInterval(() => ++ticks, 50)");
    for (const auto& [from, expected] : {std::pair{"/page", u"a"}, {"/next", u"aa"}})
    {
        page->Load(server.Url(from));
        EXPECT_TRUE(browser->WaitUntilLoaded());
        person->Type(u"a");
        EXPECT_EQ(other->GetText(), expected);
    }
}

TEST_F(OrdinaryPageTest, IsReplacedThoughItWouldAskAndThoughItHangs)
{
    for (const char* script : {"", "setTimeout(() => { while (true) alert(); })"})
    {
        Load(R"html(<input><script>
            onbeforeunload = event => { event.preventDefault(); return event.returnValue = "stay" }</script>)html");
        browser->Click("input");
        browser->Run(script);
        page->Load(server.Url("/next"));
        EXPECT_TRUE(browser->Shows("p", "next")) << script;
    }
}

TEST_F(OrdinaryPageTest, IsAskedForOnceThoughItWasAFormAndThoughItWantsAName)
{
    Load(R"html(<form method="post" action="/page#x"><button>pay</button></form>)html");
    browser->Click("button");
    EXPECT_TRUE(TurnUntil(loop, [&] { return page->GetAddress() == server.Url("/page#x"); }));
    page->Load(server.Url("/page#x"));
    EXPECT_TRUE(TurnUntil(loop, [&] { return page->GetAddress() == server.Url("/page"); }));
    Answer("/refused", "<p>401", 401);
    page->Load(server.Url("/refused"));
    EXPECT_TRUE(browser->Shows("p", "401"));
    EXPECT_EQ(Requests(), "GET /page;POST /page;GET /page;GET /refused;");
}

TEST_F(OrdinaryPageTest, LetsThePointerThroughUntilThereIsSomethingToSeeAndDoesNotWaitForEver)
{
    Load("here");
    browser->WaitUntilLoaded(); // while the engine starts, a server's silence does not count
    Show(
        R"(<Button name="Behind" size="300,200"/><WebCtrl name="Page" size="300,200" background="#00000000"/>)");
    int clicks = 0;
    int failures = 0;
    bool isSeen = false;
    listener.On(Find(u"Behind"), QVEvent::Click, [&] { ++clicks; });
    page = Find<IQVWebCtrl>(u"Page");
    listener.On(page, QVEvent::PageLoaded,
                [&](IKZData* load)
                {
                    failures += load->GetNumber<bool>("bEmpty");
                    isSeen = !load->GetNumber<bool>("bFailed");
                });
    QTcpServer silent;
    silent.listen(QHostAddress::LocalHost);
    const std::string silence = "http://127.0.0.1:" + std::to_string(silent.serverPort());
    Answer("/empty", "<script src=" + silence + "></script>words");
    for (const auto& address : {Util::Convert::WSFromUtf8(silence), server.Url("/empty")})
    {
        page->Load(address);
        EXPECT_TRUE(TurnUntil(loop, [&] { return silent.hasPendingConnections(); }));
        silent.nextPendingConnection(); // stays open
        person->Click(Find(u"Behind"));
        Clock::Advance(20'000);
    }
    EXPECT_EQ(clicks, 2);
    EXPECT_EQ(failures, 2);
    Answer("/page", "words<img src=" + silence + ">");
    page->Load(server.Url("/page"));
    Clock::Advance(1000);
    EXPECT_TRUE(TurnUntil(loop, [&] { return isSeen; }));
    person->pause = 0;
    person->Click(Find(u"Behind"));
    EXPECT_EQ(clicks, 3) << "the page has only just come up";
    person->pause = 1000;
    person->Click(Find(u"Behind"));
    EXPECT_EQ(clicks, 3);
    page->Load(server.Url("/page#there"));
    EXPECT_TRUE(TurnUntil(loop, [&] { return page->GetAddress() == server.Url("/page#there"); }));
    Clock::Advance(20'000);
    EXPECT_EQ(failures, 2) << "nothing more had to come";
    server.Answer("/leads", {.status = 302, .headers = "Location: http://127.0.0.1:9/\r\n"});
    page->Load(server.Url("/leads"));
    EXPECT_TRUE(TurnUntil(loop, [&] { return failures == 3; }));
}

TEST_F(OrdinaryPageTest, IsSeenWithItsFirstWordsInAWindowThatHasJustBeenOpened)
{
    Show(R"(<WebCtrl name="Page" size="300,200"/>)");
    QCoreApplication::sendPostedEvents(); // the window is ready before the display asks for a frame
    page = Find<IQVWebCtrl>(u"Page");
    bool isSeen = false;
    listener.On(page, QVEvent::PageLoaded, [&] { isSeen = true; });
    Answer("/page", "words" + std::string(99, ' '));
    server.Hold(true); // the second half
    page->Load(server.Url("/page"));
    EXPECT_TRUE(TurnUntil(loop, [&] { return isSeen; }));
}

TEST_F(OrdinaryPageTest, GivesALinkToTheBrowserAndWhatElseItOpensToAControlOfItsOwn)
{
    std::u16string link;
    SetLinkOpener([&](std::u16string_view opened) { return link = opened, true; });
    const std::pair<std::string, std::string> cases[] = {
        {R"html(<a href="/next" target="_blank">link</a>)html", ""},
        {R"html(<a onclick="window.open('/next')">address</a>)html", ""},
        {R"html(<a onclick="const empty = window.open(''); setTimeout(() => empty.location = '/next', 99)">
                later</a>)html",
         "GET /next;"},
        {R"html(<a onclick="window.open('/next', 'pay', 'width=300,height=200')">sized</a>)html",
         "GET /next;"},
        {R"html(<a onclick="window.open('').document.write('words<form method=post action=/next></form>',
                '<script>setTimeout(() => document.forms[0].submit(), 600)</script>')">written</a>)html",
         "POST /next;"},
        {R"html(<a onclick="window.open(window.URL.createObjectURL(
                new Blob(['words<script>location = origin + `/next`</script>'], {type: 'text/html'})))">made</a>)html",
         "GET /next;"},
        {R"html(<form method="post" action="/next" target="_blank"><a onclick="parentNode.submit()">form</a>)html",
         "POST /next;"},
    };
    for (const auto& [html, request] : cases)
    {
        SCOPED_TRACE(html);
        Load("<script>window.open('/next')</script>" + html);
        std::vector<ComPtr<IQVWebCtrl>> opened;
        bool isSeen = false;
        bool isClosed = false;
        page->onOpens = [&]
        {
            opened.push_back(Make<IQVWebCtrl>());
            opened.back()->Create(window);
            opened.back()->SetSize(100, 100);
            listener.On(opened.back(), QVPageEvent::Closes, [&] { isClosed = true; });
            listener.On(opened.back(), QVEvent::PageLoaded, [&] { isSeen = true; });
            return opened.back();
        };
        browser->WaitUntilLoaded();
        const std::string before = Requests();
        browser->Click("a");
        ASSERT_EQ(opened.size(), 1u) << "by the click alone";
        if (!request.empty())
        {
            PageDriver next(opened[0]);
            EXPECT_TRUE(next.Shows("p", "next")); // the page before would take the script along
            next.Run("window.close()");
        }
        EXPECT_TRUE(TurnUntil(loop, [&] { return isClosed; }));
        EXPECT_EQ(isSeen, !request.empty());
        EXPECT_EQ(Requests(), before + request);
        EXPECT_EQ(std::exchange(link, u""), request.empty() ? server.Url("/next") : u"");
    }
    SetLinkOpener(nullptr);
}

TEST_F(OrdinaryPageTest, CopiesATextAfterAClickAndNeverByItself)
{
    SetClipboardText(u"before");
    Load(R"html(<button onclick="copy('code')">copy</button><p></p><script>
        const say = text => document.querySelector("p").innerText = text;
        const copy = text => navigator.clipboard.writeText(text).then(() => say("copied"), () => say("refused"));
        copy("by itself")</script>)html");
    EXPECT_TRUE(browser->Shows("p", "refused"));
    EXPECT_EQ(GetClipboardText(), u"before");
    browser->Click("button");
    EXPECT_TRUE(browser->Shows("p", "copied"));
    EXPECT_EQ(GetClipboardText(), u"code");
}

TEST_F(OrdinaryPageTest, LeavesAnEscapeToItsWindowUnlessItHasUsedIt)
{
    const auto owner = Make<IQVWin>();
    owner->Create(nullptr);
    const std::pair<std::string, bool> cases[] = {
        {"<input value='x'>", false},
        {"<input><script>prompt = null</script>", false},
        {"<input type='search' value='x'>", true},
        {"<dialog><input></dialog><script>document.querySelector('dialog').showModal()</script>", true},
        {"<input><i></i><script>onkeydown = () => document.querySelector('i')?.remove()</script>", true},
    };
    for (const auto& [html, isUsed] : cases)
    {
        SCOPED_TRACE(html);
        Load(html +
             "<p><script>onkeyup = () => setTimeout(() => document.querySelector('p').innerText = 'up', 99)"
             "</script>");
        window->SetOwner(owner);
        browser->Run("zrAsk('escape')"); // the focus is elsewhere
        browser->Click("input");
        person->Key(QVKey::Escape);
        if (isUsed)
        {
            EXPECT_TRUE(browser->Shows("p", "up"));
            EXPECT_FALSE(window->IsDestroyed());
            person->Key(QVKey::Escape);
        }
        EXPECT_TRUE(TurnUntil(loop, [&] { return window->IsDestroyed(); }));
    }

    // A hand takes its time, and some pages use the key when it is released.
    Load("<input><i></i><script>onkeyup = () => document.querySelector('i')?.remove()</script>");
    window->SetOwner(owner);
    browser->Click("input");
    for (const std::string event : {"keydown", "keyup"})
        browser->Run("dispatchEvent(new KeyboardEvent('" + event + "', {key: 'Escape'})); 1");
    browser->Run("1");
    ASSERT_FALSE(window->IsDestroyed());
    person->Key(QVKey::Escape);
    EXPECT_TRUE(TurnUntil(loop, [&] { return window->IsDestroyed(); }));
    owner->Destroy();
}
