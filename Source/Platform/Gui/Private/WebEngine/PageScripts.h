#pragma once

#include <QStringList>

// What runs in pages. Each script asks us by zrAsk; QVWebPage::Answer knows the requests.
namespace PageScripts
{
constexpr char16_t bridge[] = u"zr.bridge";

// What all our scripts ask with. The page may have a prompt of its own later.
inline const QString makeAsk = QStringLiteral(R"(Object.defineProperty(window, "zrAsk", {
    value: (prompt => (...request) => JSON.parse(prompt("zr.bridge", JSON.stringify(request)))[0])(prompt)
});)");

// Makes our functions in the page, and leaves those that are there. A new document asks with "begin".
inline const QString makeFunctions = QStringLiteral(R"(for (const name of zrAsk("%1"))
    window[name] = (...values) => zrAsk("call", name, ...values);)");

// The engine gives the window all keys that a page has no use for, but this one. A page that looks different
// after the press or the release has used it: for a dialog, or to clear a field.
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

// People see the first thing that is painted, however much is still to come. A hidden page is not painted.
// Some pages lose the ground of their first picture later.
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

inline const QString runCall = QStringLiteral(R"((() => {
    const [name, ...values] = zrAsk("take", %1);
    return typeof window[name] === "function" ? window[name](...values) : undefined;
})())");
// What each document has to run first.
inline QString Begin()
{
    return QStringList{makeAsk, makeFunctions.arg(u"begin"), leaveEscape, tellSeen}.join(u'\n');
}
} // namespace PageScripts
