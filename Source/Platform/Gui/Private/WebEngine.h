#pragma once

#include "Platform/Gui/IQVWebCtrl.h"

#include <QNetworkCookie>
#include <QStringList>
#include <QUrl>
#include <QWidget>

// What the layer knows of the web engine. Merely to link the engine costs more than all the rest of the
// start, so its side (the folder WebEngine) is a library of its own, which is opened for the first page.

// The control, as its page knows it. The page may outlive it: the control empties this when it goes.
struct QVWebOwner
{
    // What scripts may call, and who serves it.
    QStringList functions;
    ComPtr<IWebJSHost> host;
    // A document is there to be seen.
    std::function<void()> onBegun;
    std::function<void(bool hasFailed, bool isEmpty)> onLoaded;
    // False for "no".
    std::function<bool(QVPageQuestion question, const QString& text, QString& answer)> onAsks;
    // Empty for none.
    std::function<QString()> onWantsFile;
    // The user clicked a link that opens a window.
    std::function<void(const QString& link)> onOpens;
    // Held while the page tells something: the listener may destroy the control and turn the loop.
    std::weak_ptr<QWidget> widget;
};

// A page. It belongs to its widget.
struct IQVWebPage
{
    virtual QWidget* Widget() const = 0;
    virtual QUrl Address() const = 0;
    // Of the pointer, over what it met last.
    virtual Qt::CursorShape Cursor() const = 0;
    virtual void SetCookie(const QNetworkCookie& cookie, const QUrl& address) = 0;
    virtual void Load(const QUrl& address, QVCache cache) = 0;
    // It was clicked. One that gives no sign of life for a while counts as dead.
    virtual void ExpectLife() = 0;
    // There are new functions: the document that is shown gets them, too.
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
// The same by way of the library, at the scale of the screen; null when that cannot be opened.
IQVWebPage* MakePage(const QString& folder, std::shared_ptr<const QVWebOwner> owner);
} // namespace QVWebEngine
