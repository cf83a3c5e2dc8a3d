#pragma once

#include "Platform/Gui/IQVWebCtrl.h"

#include <QNetworkCookie>
#include <QStringList>
#include <QUrl>
#include <QWidget>

// The interface to the web engine. Merely to link the engine costs more time than all the rest of the start,
// so the code that uses it (the folder WebEngine) is a library of its own, which is opened for the first
// page.

struct IQVWebPage;

// The control, as its page knows it. The page may outlive the control, which empties this struct when it
// goes.
struct QVWebOwner
{
    // What scripts may call, and who serves it.
    QStringList functions;
    ComPtr<IWebJSHost> host;
    // The address is another one.
    std::function<void()> onMoved;
    // A new document has come, in which there is nothing to see yet.
    std::function<void()> onBegun;
    // There is something to see, or the page has got or lost a background of its own.
    std::function<void(bool isOpaque)> onSeen;
    // The page begins or ends to wait for its server. The web library has no access to our clock, so the
    // control calls CountSecond meanwhile.
    std::function<void(bool waits)> onWaits;
    // The page has failed, or its server is silent; isEmpty when there is no other document in its place.
    std::function<void(bool isEmpty)> onFailed;
    // The page asks the user. False means "no".
    std::function<bool(QVPageQuestion question, const QString& text, QString& answer)> onAsks;
    // The page wants one of the user's files. The answer is its path, or empty.
    std::function<QString()> onWantsFile;
    // The user's click opens another page, and the answer is the page for it; null when there is none.
    std::function<IQVWebPage*()> onOpens;
    // This page was opened only to follow a link, which the system's browser is to open instead.
    std::function<void(const QString& link)> onLink;
    // The page closes itself.
    std::function<void()> onCloses;
    // The page has no use for an Escape that was pressed in it.
    std::function<void()> onEscape;
    // Held while the page tells something: the listener may destroy the control and turn the loop.
    std::weak_ptr<QWidget> widget;
};

// A web page, which its widget owns.
struct IQVWebPage
{
    virtual QWidget* Widget() const = 0;
    virtual QUrl Address() const = 0;
    // The pointer's shape over the page.
    virtual Qt::CursorShape Cursor() const = 0;
    virtual void SetCookie(const QNetworkCookie& cookie, const QUrl& address) = 0;
    virtual void Load(const QUrl& address, QVCache cache) = 0;
    // Call this after a click. A page that does not react for a while counts as dead.
    virtual void ExpectLife() = 0;
    // Call this each second of our own clock while the page waits for its server.
    virtual void CountSecond() = 0;
    // Call this when there are new functions, so that the document that is shown gets them, too.
    virtual void MakeFunctions() = 0;
    // False while there is no document to take it.
    virtual bool CallFunction(const QString& name, const QStringList& arguments, uint32_t cookie,
                              ComPtr<IWebJavaScriptCallback> callback) = 0;

protected:
    ~IQVWebPage() = default;
};

// The one entry of the library. Pages with one folder share what they store there; without one, nothing is
// kept.
extern "C" IQVWebPage* QVMakeWebPage(const QString& folder, double zoom,
                                     std::shared_ptr<const QVWebOwner> owner);

namespace QVWebEngine
{
// Opens the library and makes a page at the scale of the screen; null when the library cannot be opened.
IQVWebPage* MakePage(const QString& folder, std::shared_ptr<const QVWebOwner> owner);
} // namespace QVWebEngine
