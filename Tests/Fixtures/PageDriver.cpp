#include "Tests/Fixtures/PageDriver.h"

#include "Platform/Core/Text.h"
#include "Platform/Gui/IQVWin.h"
#include "Tests/Fixtures/GuiDriver.h"
#include "Tests/Fixtures/HttpReceiver.h"

#include <gtest/gtest.h>

#include <sstream>

using namespace Util::Convert;

namespace
{
ComPtr<IQVWebCtrl> FindView(IQVElement* element)
{
    auto view = Query<IQVWebCtrl>(element);
    if (element)
        for (const auto& child : element->GetChildren())
            view = view ? view : FindView(child);
    return view;
}

// A script that has the element as `e`, and fails while there is none.
std::string With(const std::string& selector, const std::string& script)
{
    return "{ const e = document.querySelector(String.raw`" + selector + "`); " + script + " }";
}

const std::string textOf = R"(e.matches("input, textarea, select") ? e.value : e.innerText)";

const std::string middleOf = R"(
    e.scrollIntoView({block: "nearest", inline: "nearest", behavior: "instant"});
    const box = e.getClientRects()[0];
    [box.x + box.width / 2, box.y + box.height / 2].map(n => Math.round(n * devicePixelRatio)).join(" "))";

const std::string watchClick = R"(window.isClicked = false;
    addEventListener("pointerup", () => window.isClicked = true, {capture: true, once: true}))";
// `isClicked` is undefined when the click has opened another page in place of this one.
const std::string endOfClick = "if (window.isClicked !== false) true";

AsyncTask::MessageLoop& Loop() { return *Util::Misc::GetMainThreadLoop(); }
} // namespace

PageDriver::PageDriver(IQVElement* around) : m_view(FindView(around))
{
    EXPECT_TRUE(m_view) << "there is no web page";
}

bool PageDriver::WaitUntilLoaded()
{
    const bool isLoaded = Await("true").has_value();
    EXPECT_TRUE(isLoaded) << "the page does not load";
    return isLoaded;
}

void PageDriver::Click(const std::string& selector)
{
    const auto middle = Await(With(selector, middleOf));
    ASSERT_TRUE(middle) << "nothing to click at " << selector;
    POINT point;
    std::istringstream(*middle) >> point.x >> point.y;
    Run(watchClick);
    ClickAt(point);
    EXPECT_TRUE(Await(endOfClick) || m_view->IsDestroyed()) << "the click does not reach " << selector;
}

void PageDriver::ClickAt(POINT inPage)
{
    const auto window = m_view->GetOwnerWin();
    ASSERT_TRUE(window);
    const RECT view = m_view->GetScreenRect();
    const RECT whole = window->GetScreenRect();
    const POINT point{view.left - whole.left + inPage.x, view.top - whole.top + inPage.y};
    GuiDriver person(window);
    person.Move(point);
    person.Press();
    person.Release();
}

std::string PageDriver::GetText(const std::string& selector)
{
    const auto text = Await(With(selector, textOf));
    EXPECT_TRUE(text) << "no element " << selector;
    return text.value_or("");
}

bool PageDriver::Shows(const std::string& selector, const std::string& text)
{
    return Await(With(selector, textOf), text).has_value();
}

std::string PageDriver::Run(const std::string& script)
{
    if (!WaitUntilLoaded())
        return {};
    std::optional<std::string> value;
    SinkPtr<IWebJavaScriptCallback> answer;
    answer->OnResult = [&](uint32_t, const KZValue& result) { value = Utf8FromWS(result.ToText()); };
    m_view->CallPageFunction(u"eval", {WSFromUtf8(script)}, answer);
    EXPECT_TRUE(TurnUntil(Loop(), [&] { return value || m_view->IsDestroyed(); })) << script;
    return value.value_or("");
}

bool PageDriver::WaitUntilDrawn()
{
    // Nothing tells when a frame has made its way into the window.
    Run("window.isDrawn = false; requestAnimationFrame(() => setTimeout(() => isDrawn = true, 300))");
    return Await("if (window.isDrawn) true").has_value();
}
void PageDriver::LeavePicture(std::string_view name)
{
    if (getenv("ROOM_PICTURES") && WaitUntilDrawn())
        GuiDriver(m_view->GetOwnerWin()).LeavePicture(name);
}

std::optional<std::string> PageDriver::Await(const std::string& script, const std::string& part)
{
    using Time = std::chrono::steady_clock;
    const std::u16string whenLoaded = WSFromUtf8("if (document.readyState == 'complete') { " + script + " }");
    std::optional<std::string> value;
    Time::time_point next;
    SinkPtr<IWebJavaScriptCallback> answer;
    answer->OnResult = [&](uint32_t, const KZValue& result)
    {
        next = {};
        if (const std::string text = Utf8FromWS(result.ToText());
            !result.IsEmpty() && text.find(part) != text.npos)
            value = text;
    };
    TurnUntil(Loop(),
              [&]
              {
                  if (value || !m_view || m_view->IsDestroyed())
                      return true;
                  // A document that is replaced never answers, so the question is asked again.
                  if (Time::now() >= next && m_view->CallPageFunction(u"eval", {whenLoaded}, answer))
                      next = Time::now() + std::chrono::milliseconds(200);
                  return false;
              });
    return value;
}
