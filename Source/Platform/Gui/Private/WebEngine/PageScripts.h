#pragma once

#include <QStringList>

// The scripts that we run in pages. They ask us by the function zrAsk; QVWebPage::Answer knows the requests.
namespace PageScripts
{
constexpr char16_t bridge[] = u"zr.bridge";

// Makes zrAsk, which keeps the engine's "prompt" to ask with: the page may put a function of its own in place
// of that later.
inline const QString makeAsk = QStringLiteral(R"(Object.defineProperty(window, "zrAsk", {
    value: (prompt => (...request) => JSON.parse(prompt("zr.bridge", JSON.stringify(request)))?.[0])(prompt)
});)");

// Makes the functions of ours that the page can call; those that it has already stay. A new document asks for
// them with "begin".
inline const QString makeFunctions = QStringLiteral(R"(for (const name of zrAsk("%1"))
    window[name] = (...values) => zrAsk("call", name, ...values);)");

// Tells us of an Escape for which the page has no use, since the engine passes on every such key but this
// one. A page that looks different after the press or the release has used it: for a dialog, or to clear a
// field.
inline const QString leaveEscape = QStringLiteral(R"((tasks => {
    let isFree = false; // from a press that the page had no use for
    const watch = event => {
        if (event.key !== "Escape" || event.isComposing)
            return;
        const isPress = event.type === "keydown";
        const field = document.activeElement;
        const look = () => document.documentElement.outerHTML + field?.value;
        const before = look();
        // At once, as some pages never stop moving.
        tasks.postTask(() => {
            const isUnused = !event.defaultPrevented && look() === before;
            if (!isPress && isFree && isUnused)
                zrAsk("escape");
            isFree = isPress && isUnused;
        }, {priority: "user-blocking"});
    };
    addEventListener("keydown", watch, true);
    addEventListener("keyup", watch, true);
})(scheduler);)");

// Tells us when there is something to see, and whether the page has a background. That begins with the first
// thing that is painted, however much is still to come; a hidden page is not painted, and tells when its
// document is complete. Some pages lose their first background later, and tell that, too.
inline const QString tellSeen = QStringLiteral(R"((() => {
    const isOpaque = part => getComputedStyle(part).backgroundColor.startsWith("rgb(");
    let told;
    const tell = () => {
        const news = [...document.querySelectorAll("html, body")].some(isOpaque);
        if (news !== told)
            zrAsk("seen", told = news);
    };
    const seen = () => {
        tell();
        addEventListener("transitionend", tell);
        for (const part of [document, ...document.querySelectorAll("html, body")])
            looks.observe(part, {attributes: true, childList: part !== document.body});
    };
    // Once for each frame: to look makes the engine work out the styles of the whole page.
    let next;
    const looks = new MutationObserver(() => next ||= requestAnimationFrame(() => {
        next = 0;
        seen();
    }));
    new PerformanceObserver(seen).observe({type: "paint", buffered: true});
    addEventListener("DOMContentLoaded", () => document.hidden && seen());
    addEventListener("load", seen);
})())");

// Calls a function of the page. "take" gives its name and the arguments.
inline const QString runCall = QStringLiteral(R"((() => {
    const [name, ...values] = zrAsk("take", %1);
    return typeof window[name] === "function" ? window[name](...values) : undefined;
})())");

// Lets a page copy a text after a click. The engine's own function always refuses, unless pages may do so at
// any time.
inline const QString makeCopy = QStringLiteral(R"(if (navigator.clipboard)
    navigator.clipboard.writeText = async text => {
        const copy = event => {
            event.clipboardData.setData("text/plain", text);
            event.preventDefault();
            event.stopImmediatePropagation();
        };
        const events = ["beforecopy", "copy"]; // the first lets it copy though nothing is selected
        events.forEach(name => addEventListener(name, copy, true));
        const isCopied = document.execCommand("copy");
        events.forEach(name => removeEventListener(name, copy, true));
        if (!isCopied)
            throw new DOMException("Write permission denied.", "NotAllowedError");
    };)");

// The scripts that each document has to run first.
inline QString Begin()
{
    return QStringList{makeAsk, makeFunctions.arg(u"begin"), leaveEscape, makeCopy, tellSeen}.join(u'\n');
}
} // namespace PageScripts
