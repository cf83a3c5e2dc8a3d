#include "Platform/Core/Paths.h"
#include "Tests/Desktop/DesktopTest.h"
#include "Tests/Fixtures/HttpReceiver.h"

#include <QFile>
#include <QTemporaryDir>
#include <QUrl>

#include <map>

namespace
{
// A page with all that ordinary pages have, and without a background. It tells the server where everything
// lies, and what happens to it.
constexpr char ordinary[] = R"html(<!DOCTYPE html><meta charset="utf-8"><title>Ordinary</title>
<style>
    body { width: 250px; margin: 4px; font: 13px sans-serif }
    input, select, textarea, button, div, span, a {
        display: inline-block; width: 116px; height: 24px; margin: 1px 0; box-sizing: border-box
    }
</style>
<input id="text" title="A tip"> <input id="password" type="password">
<textarea id="area"></textarea>
<div id="box" style="overflow: auto; height: 100px"><p style="height: 130px; margin: 0"></div>
<input id="check" type="checkbox"> <input id="radio" type="radio">
<span id="words">Copy</span> <a id="blank" target="_blank" href="/other">blank</a>
<input id="list" list="fruit"><datalist id="fruit"><option>Apple<option>Apricot</datalist>
<select id="select"><option>one<option>two<option>three</select>
<input id="date" type="date"> <input id="color" type="color">
<input id="file" type="file"> <button id="alert" onclick="alert('Hello'); say('alert over')">alert</button>
<button id="confirm" onclick="say('confirm=' + confirm('Sure?'))">confirm</button>
<button id="prompt" onclick="say('prompt=' + prompt('Name?', 'Lin'))">prompt</button>
<button id="leave" onclick="onbeforeunload = () => 'stay'; location = '/other'">leave</button>
<button id="pay" onclick="OpenChargeWindow()">pay</button>
<script>
    const say = what => fetch("/say?" + encodeURIComponent(what));
    const parts = [...document.querySelectorAll("body > [id]")];
    for (const part of parts)
        part.addEventListener("input", () => say(part.id + "=" + part.value.replace(/.*\\/, "")));
    box.addEventListener("scroll", () => say(box.scrollTop ? "down" : "up"));
    document.addEventListener("pointermove", () => say("touched"), {once: true});
    document.addEventListener("selectionchange", () => `${getSelection()}` && say("selected " + getSelection()));
    document.addEventListener("copy", () => say("copied " + getSelection()));
    document.addEventListener("keydown", async event => {
        if (/F[23]/.test(event.key) && await (await fetch("/go")).text())
            event.key == "F2" ? location = "/other" : OpenFirstChargeWnd(); // which closes the page's window
    });
    const place = ({left, top, right, bottom}) => [left, top, right, bottom].join(" ");
    onload = () => say([`ready ${devicePixelRatio}`,
                        ...parts.map(part => `${part.id} ${place(part.getBoundingClientRect())}`)].join(";"));
</script>)html";

enum class Opens
{
    Nothing,
    List,     // at the field
    Dialog,   // somewhere
    Question, // and the page stands still
};

// What a person clicks, and does then.
struct Part
{
    const char* id = nullptr;
    const char* hands = nullptr; // as xdotool takes it
    const char* said = nullptr;  // what the page tells the server then
    Opens opens = Opens::Nothing;
    const char* opener = nullptr; // what it needs besides the click
    int fromRight = 0;            // where it is clicked, if not in its middle
};
constexpr Part fields[] = {
    {.id = "text", .hands = "type Lin", .said = "text=Lin"},
    {.id = "text", .hands = "key Tab type --args 1 secret", .said = "password=secret"},
    {.id = "area", .hands = "type words", .said = "area=words"},
    {.id = "box", .hands = "mousedown 1 mousemove_relative 0 80 mouseup 1", .said = "down", .fromRight = 5},
    {.id = "box", .hands = "click 4", .said = "up"},
    {.id = "check", .said = "check=on"},
    {.id = "radio", .said = "radio=on"},
    {.id = "words",
     .hands = "mousedown 1 mousemove_relative 80 0 mouseup 1",
     .said = "selected Copy",
     .fromRight = 115},
    {.hands = "key ctrl+c", .said = "copied Copy"},
    {.id = "text", .hands = "key ctrl+a ctrl+v", .said = "text=Copy"},
};
constexpr Part openers[] = {
    // The suggestions may come back, and would take the next click, until the field is left.
    {.id = "list",
     .hands = "key Down Return Tab",
     .said = "list=Apple",
     .opens = Opens::List,
     .opener = "key A"},
    {.id = "select", .hands = "key Escape", .opens = Opens::List}, // leaves the window open
    {.id = "select", .hands = "key Down Return", .said = "select=two", .opens = Opens::List},
    {.id = "date", .hands = "key Return", .said = "date=2", .opens = Opens::List, .fromRight = 12},
    {.id = "color", .hands = "key Escape", .opens = Opens::Dialog},
    {.id = "file",
     .hands = "type --args 1 /etc/hostname key Return",
     .said = "file=hostname",
     .opens = Opens::Dialog,
     .fromRight = 100},
    {.id = "alert", .hands = "key Return", .said = "alert over", .opens = Opens::Question},
    {.id = "confirm", .hands = "key Return", .said = "confirm=true", .opens = Opens::Question},
    {.id = "prompt", .hands = "key W u Return", .said = "prompt=Wu", .opens = Opens::Question},
    {.id = "leave", .hands = "key Return", .said = "left", .opens = Opens::Question},
};

struct Page
{
    RECT frame;                       // on the screen
    std::map<QString, QString> parts; // where each lies in the page; "ready" has the scale

    double Scale() const { return parts.at("ready").toDouble(); }
    RECT PlaceOf(const QString& id) const
    {
        const QStringList sides = parts.at(id).split(' ');
        const auto side = [&](int index, int32_t start)
        { return start + int32_t(std::lround(sides[index].toDouble() * Scale())); };
        return {side(0, frame.left), side(1, frame.top), side(2, frame.left), side(3, frame.top)};
    }
};

// The real program, with an ordinary page in its pay window and another in the right panel.
class OrdinaryPageTest : public DesktopTest
{
protected:
    OrdinaryPageTest()
    {
        const std::string type = "Content-Type: text/html\r\n";
        server.Answer("/vq_pay_v2", {.headers = type, .body = ordinary});
        server.Answer("/go", {.body = "go"});
        server.Answer("/other", {.headers = type, .body = "<script>fetch('/say?left')</script>"});
        Run("cp -r " + QString::fromStdU16String(FS::GetResourceFolder()) + "/. " + m_resources.path());
        const QString address = QString::fromStdU16String(server.Url(""));
        Append("Texts.ini", "\n[platform]\nURL_Recharge = " + address.toUtf8());
        for (const QString file : {"Banner.json", "Offers.json"})
            QFile::remove(m_resources.filePath("Web/Activity/" + file));
        // A second page in the panel would resize the first, which closes its lists.
        Append("Web/Activity/Offers.json", "{}");
        Append("Web/Activity/Banner.json", R"({"v2": {"embedWindows": [{"id": "banner", "url": ")" +
                                               address.toUtf8() +
                                               R"(/vq_pay_v2", "width": 272, "height": 700}]}})");
    }

    void OpenAt(int dpi, const QString& showNo = "520")
    {
        Open({.options = {"--room", showNo},
              .screen = "1920x1080",
              .dpi = dpi,
              .environment = {"ZR_RESOURCES=" + m_resources.path()}});
        panel = ReadPage("EmbedStack/PageFrame");
        Settle();
    }
    Page OpenPayWindow()
    {
        Press(panel, {.id = "pay"});
        return ReadPage("PayWindow/PageFrame");
    }

    // Takes the next message from a page that begins with `start`.
    std::optional<QString> Hear(const QString& start)
    {
        const auto requests = server.Requests();
        while (m_heard < requests.size())
        {
            const QString line = QString::fromStdString(requests[m_heard++].head).section(' ', 1, 1);
            const QString said = QUrl::fromPercentEncoding(line.section('?', 1).toUtf8());
            if (line.startsWith("/say?") && said.startsWith(start))
                return said;
        }
        return std::nullopt;
    }

    Page ReadPage(const QString& frame)
    {
        std::optional<QString> ready;
        SOON((ready = Hear("ready")));
        Page page{.frame = Find(frame).place};
        for (const QString& part : ready->split(';'))
            page.parts[part.section(' ', 0, 0)] = part.section(' ', 1);
        // A page takes the pointer when something of it is to be seen.
        const RECT& place = page.frame;
        SOON((Point({place.left + 1, place.top + 2}), Point({place.left + 2, place.top + 2}),
              Hear("touched")));
        return page;
    }

    // All windows on the screen, those that the window manager does not know included.
    std::vector<Window> Shown()
    {
        std::vector<Window> shown;
        for (const QByteArray& id : Run("xdotool search --onlyvisible --class .").split('\n'))
            if (!id.isEmpty())
                shown.push_back(id.toUInt());
        return shown;
    }
    // Clicks the part, and gives the window that this opens.
    Window Press(const Page& page, const Part& part)
    {
        const auto before = part.opens == Opens::Nothing ? std::vector<Window>() : Shown();
        const RECT place = page.PlaceOf(part.id);
        const int32_t fromRight = int32_t(part.fromRight * page.Scale());
        Click(POINT{fromRight ? place.right - fromRight : (place.left + place.right) / 2,
                    (place.top + place.bottom) / 2});
        if (part.opener)
            Run(QString("xdotool ") + part.opener);
        const auto isNew = [&](Window window) { return std::ranges::find(before, window) == before.end(); };
        Window opened = 0;
        SOON(part.opens == Opens::Nothing ||
             std::ranges::any_of(Shown(), [&](Window window) { return isNew(window) && (opened = window); }));
        Settle();
        return opened;
    }

    void Use(const Page& page, const Part& part)
    {
        SCOPED_TRACE(part.said ? part.said : part.id);
        const Window window = part.id ? Press(page, part) : 0;
        if (part.opens == Opens::List)
        {
            EXPECT_NEAR(PlaceOf(window).top, page.PlaceOf(part.id).bottom, 4);
        }
        if (part.hands)
            Run(QString("xdotool sleep 0.3 ") + part.hands);
        SOON(!part.said || Hear(part.said));
        SOON(!window || !IsOnScreen(window)); // or it would take the next click
    }
    void UseAll(const Page& page)
    {
        const RECT tipped = page.PlaceOf("text");
        SOON((Point({tipped.left + 9, tipped.top + 9}), Point({tipped.left + 10, tipped.top + 9}),
              Look("A tip")));
        HoldLinks();
        Press(page, {.id = "blank"});
        SOON(HeldLinks() == 1);
        ReleaseLinks();
        Find("messagebox"); // as there is no program for links
        Key("Escape");
        SOON(!Look("messagebox"));
        Settle();
        for (const Part& part : fields)
            Use(page, part);
        for (const Part& part : openers)
            Use(page, part);
    }

    void WorkThroughBoth(int dpi)
    {
        OpenAt(dpi, "888"); // this room has a notice above the page; closing that later moves the page
        EXPECT_LE(Find("ChatInput").place.bottom, PlaceOf(room).bottom) << "the page leaves it its room";
        Page pay = OpenPayWindow();
        const Window window = Find("PayWindow").window;
        Run(QString("xdotool windowmove %1 40 30").arg(window));
        SOON(PlaceOf(window).left == 40);
        pay.frame = Find("PayWindow/PageFrame").place;
        const RECT text = pay.PlaceOf("text");
        EXPECT_EQ(Picture().pixel(text.left - 3, text.top), 0xFFFFFFFF) << "what pages count on";
        UseAll(pay);
        Click("PayWindow/closebutton");
        SOON(!Look("PayWindow"));
        Click("CloseNotice");
        SOON(!Look("CloseNotice"));
        Settle();
        panel.frame = Find("EmbedStack/PageFrame").place;
        UseAll(panel);
    }

    HttpReceiver server;
    Page panel;

private:
    void Append(const QString& file, const QByteArray& content)
    {
        QFile open(m_resources.filePath(file));
        EXPECT_TRUE(open.open(QIODevice::Append) && open.write(content) > 0);
    }

    QTemporaryDir m_resources;
    size_t m_heard = 0;
};
} // namespace

TEST_F(OrdinaryPageTest, WorksInAWindowAndInThePanel) { WorkThroughBoth(96); }
TEST_F(OrdinaryPageTest, WorksInAWindowAndInThePanelOnADenseScreen) { WorkThroughBoth(144); }

TEST_F(OrdinaryPageTest, OrItsWindowMayGoWhileAnythingIsOpen)
{
    OpenAt(96);
    for (const Part& part : openers)
        for (const char* leave : {"F2", "F3"})
            if (part.opens != Opens::Question) // the page stands still
            {
                SCOPED_TRACE(std::string(part.id) + leave);
                const Page page = OpenPayWindow();
                server.Hold(true);
                Key(leave);
                const Window opened = Press(page, part);
                server.Hold(false);
                SOON(leave == std::string("F2") ? Hear("left").has_value() : !Look("PayWindow"));
                SOON(!IsOnScreen(opened));
            }
    // A page that asks stands still, but the desktop can close its window.
    for (const Part& part : openers)
        if (part.opens == Opens::Question)
        {
            SCOPED_TRACE(part.id);
            const Page page = OpenPayWindow();
            const Window window = Find("PayWindow").window;
            const Window box = Press(page, part);
            Run(QString("wmctrl -ic %1").arg(window));
            SOON(!IsOnScreen(window) && !IsOnScreen(box));
        }
}

TEST_F(OrdinaryPageTest, ItsWindowShowsWhatHasComeAndSaysWhatHasNot)
{
    OpenAt(96);
    const auto open = [&](const HttpReceiver::Reply& reply)
    {
        server.Answer("/vq_pay_v2", reply);
        Press(panel, {.id = "pay"});
    };
    const auto isWhite = [&]
    {
        const POINT middle = Find("PayWindow/PageFrame").Middle();
        return Picture().pixel(middle.x, middle.y) == 0xFFFFFFFF;
    };
    const std::string type = "Content-Type: text/html\r\n";
    const std::string nothing(99, ' ');
    server.Hold(true); // the second half of each answer
    open({.headers = type, .body = nothing + "words"});
    Find("PayWindow/正在加载…");
    EXPECT_FALSE(isWhite());
    open({.headers = type, .body = "words" + nothing});
    SOON(isWhite() && !Look("PayWindow/正在加载…"));
    server.Hold(false);
    open({.status = 500});
    Find("PayWindow/页面没有打开，请稍后再试");
    open({.headers = type, .body = "words"});
    SOON(isWhite());
}

TEST_F(OrdinaryPageTest, LetsTheRoomGoWhileAnythingIsOpen)
{
    for (const Part& part : openers)
    {
        SCOPED_TRACE(part.id);
        OpenAt(96); // the one before has to end cleanly
        Press(panel, part);
    }
}
