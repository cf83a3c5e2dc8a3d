#include "Platform/Gui/Private/WebEngine/WebPage.h"

#include "Platform/Gui/IQVEdit.h"
#include "Platform/Gui/Private/WebEngine/PageScripts.h"

#include <QAuthenticator>
#include <QCoreApplication>
#include <QDialog>
#include <QJsonDocument>
#include <QQuickItem>
#include <QQuickWidget>
#include <QWebEngineCookieStore>
#include <QWebEngineHttpRequest>
#include <QWebEngineLoadingInfo>
#include <QWebEngineNewWindowRequest>
#include <QWebEngineProfile>
#include <QWebEngineScriptCollection>

// One of our answers, for which the engine waits: the owner may ask the user, and destroy the control
// meanwhile.
struct QVWebPage::Answering
{
    const std::shared_ptr<QWidget> held;
    const QVPageWatch::Pause pause = {};
};

namespace
{
KZValue FromScript(const QVariant& value)
{
    switch (value.typeId())
    {
    case QMetaType::QString: return value.toString().toStdU16String();
    case QMetaType::Bool: return value.toBool();
    case QMetaType::Int:
    case QMetaType::LongLong:
    case QMetaType::Double: return value.toLongLong();
    default: return {};
    }
}

QJsonValue ToScript(const KZValue& value)
{
    if (value.IsEmpty())
        return {};
    if (value.IsText())
        return QString::fromStdU16String(value.Text());
    if (value.IsFlag())
        return value.Number<bool>();
    return qint64(value.Number<int64_t>());
}

bool IsWeb(const QUrl& address) { return address.scheme() == u"http" || address.scheme() == u"https"; }

bool IsOriginOf(const QUrl& origin, const QUrl& address)
{
    // "blob:https://host/…" is a document that a page of that host has made.
    const QUrl page = address.scheme() == u"blob" ? QUrl(address.path()) : address;
    return origin.scheme() == page.scheme() && origin.host() == page.host() && origin.port() == page.port();
}
} // namespace

QVWebPage::QVWebPage(QWebEngineProfile* profile, QWidget* view, std::shared_ptr<const QVWebOwner> owner)
    : QWebEnginePage(profile, view),
      m_owner(std::move(owner))
{
    connect(this, &QWebEnginePage::loadingChanged, this, &QVWebPage::OnLoading);
    connect(this, &QWebEnginePage::renderProcessTerminated, this, &QVWebPage::OnProcessGone);
    connect(this, &QWebEnginePage::newWindowRequested, this, &QVWebPage::OnNewWindow);
    connect(this, &QWebEnginePage::windowCloseRequested, this, [this] { Tell(&QVWebOwner::onCloses); });
    connect(this, &QWebEnginePage::urlChanged, this, [this] { Tell(&QVWebOwner::onMoved); });
    // A null authenticator cancels the request. Otherwise the engine would try without a name, and ask again.
    const auto refuse = [](const QUrl&, QAuthenticator* name) { *name = {}; };
    connect(this, &QWebEnginePage::authenticationRequired, this, refuse);
    connect(this, &QWebEnginePage::proxyAuthenticationRequired, this, refuse);
    // Pages may ask for the user's place, for notifications and the like. Without a refusal, they would wait
    // for ever.
    connect(this, &QWebEnginePage::featurePermissionRequested, this,
            [this](const QUrl& origin, Feature feature)
            { setFeaturePermission(origin, feature, PermissionDeniedByUser); });
}

QWebEngineScript QVWebPage::Bridge()
{
    QWebEngineScript script;
    script.setSourceCode(PageScripts::Begin());
    script.setInjectionPoint(QWebEngineScript::DocumentCreation);
    script.setWorldId(QWebEngineScript::MainWorld);
    return script;
}

// The engine sets the pointer's shape on the window, where the next element would replace it. So the shape is
// read from inside the page.
Qt::CursorShape QVWebPage::Cursor() const
{
    const auto* const inner = qobject_cast<QQuickWidget*>(Widget()->focusProxy());
    const auto parts =
        inner && inner->rootObject() ? inner->rootObject()->childItems() : QList<QQuickItem*>();
    return parts.isEmpty() ? Qt::ArrowCursor : parts.front()->cursor().shape();
}

void QVWebPage::SetCookie(const QNetworkCookie& cookie, const QUrl& address)
{
    profile()->cookieStore()->setCookie(cookie, address);
}

bool QVWebPage::acceptNavigationRequest(const QUrl& url, NavigationType type, bool isMainFrame)
{
    if (!isMainFrame)
        return true;
    m_isForm = type == NavigationTypeFormSubmitted || (m_isForm && type == NavigationTypeRedirect);
    const bool isLink = !m_isForm && !m_isSized && IsWeb(url) && std::exchange(m_isNew, false);
    if (isLink)
        QTimer::singleShot(0, this,
                           [this, link = url.toString(QUrl::FullyEncoded)]
                           {
                               Tell(&QVWebOwner::onLink, link);
                               Tell(&QVWebOwner::onCloses);
                           });
    return !isLink;
}

void QVWebPage::Load(const QUrl& address, QVCache cache)
{
    const bool isInIt =
        !m_watch->IsReplaced() && address.hasFragment() && address.matches(url(), QUrl::RemoveFragment);
    const bool isReload = isInIt && !m_isForm && address == url();
    if (!isInIt || m_isForm || isReload)
        m_watch->ExpectDocument();
    else
        m_watch->ExpectLife();
    m_wanted = address;
    if (isReload) // a load would only scroll to the part after the "#"
        return triggerAction(cache == QVCache::Use ? Reload : ReloadAndBypassCache);
    QWebEngineHttpRequest request(isInIt && m_isForm ? address.adjusted(QUrl::RemoveFragment) : address);
    if (cache == QVCache::Bypass)
        request.setHeader("Cache-Control", "no-cache");
    load(request);
    m_watch->ExpectEngine();
}

void QVWebPage::OnProcessGone()
{
    // In its next process, the page no longer has the profile's scripts, so it gets the bridge as its own.
    if (scripts().isEmpty())
        scripts().insert(Bridge());
    // The engine is still clearing up, so the next page has to wait for the loop.
    if (m_watch->LoseProcess())
        QTimer::singleShot(0, this, [this] { load(m_wanted); });
    else
        TellFailed(true);
}

void QVWebPage::OnLoading(const QWebEngineLoadingInfo& load)
{
    if (load.status() == QWebEngineLoadingInfo::LoadStartedStatus && std::exchange(m_isNew, false))
        TellSeen(false);
    // A failure that is reported before the new document begins is that of the old one.
    if (load.status() == QWebEngineLoadingInfo::LoadFailedStatus && load.errorCode() &&
        !m_watch->IsReplaced())
        TellFailed(load.isErrorPage());
}

// Clears the picture of a page without a background. By itself, the engine would paint all that comes over
// what was there before; it begins with an empty picture when the background colour is changed.
void QVWebPage::ClearGround()
{
    for (const QColor& colour : {QColor(255, 255, 255, 1), QColor(Qt::transparent)})
        setBackgroundColor(colour);
}

template <class... Values>
void QVWebPage::Tell(std::function<void(Values...)> QVWebOwner::*what, std::type_identity_t<Values>... values)
{
    const auto held = m_owner->widget.lock();
    if (const auto tell = (*m_owner).*what)
        tell(values...);
}

void QVWebPage::TellSeen(bool isOpaque)
{
    m_watch->EndSilence();
    if (!isOpaque)
        ClearGround();
    Tell(&QVWebOwner::onSeen, isOpaque);
}

void QVWebPage::TellFailed(bool isEmpty)
{
    m_watch->EndSilence();
    Tell(&QVWebOwner::onFailed, isEmpty);
}

void QVWebPage::CountSecond()
{
    if (m_watch->CountSecond())
        TellFailed(true);
}

void QVWebPage::MakeFunctions()
{
    if (!m_watch->IsReplaced()) // else the next document asks for them
        runJavaScript(PageScripts::makeFunctions.arg(u"functions"));
}

bool QVWebPage::CallFunction(const QString& name, const QStringList& arguments, uint32_t cookie,
                             ComPtr<IWebJavaScriptCallback> callback)
{
    // A script that runs before the new document has begun can leave that without our functions.
    if (m_watch->IsReplaced())
        return false;
    QJsonArray call = QJsonArray::fromStringList(arguments);
    call.prepend(name);
    m_calls[cookie] = call;
    runJavaScript(PageScripts::runCall.arg(cookie),
                  [=](const QVariant& result)
                  {
                      if (callback)
                          ::Call(callback.Get(), &IWebJavaScriptCallback::OnResult, cookie,
                                 FromScript(result));
                  });
    return true;
}

// --- What the page asks the user

bool QVWebPage::Ask(const QUrl& origin, QVPageQuestion question, const QString& text, QString& answer)
{
    const Answering answering{m_owner->widget.lock()};
    const auto ask = m_owner->onAsks;
    return ask && !m_watch->IsReplaced() && IsOriginOf(origin, url()) && ask(question, text, answer);
}

void QVWebPage::javaScriptAlert(const QUrl& origin, const QString& text)
{
    QString none;
    Ask(origin, QVPageQuestion::Alert, text, none);
}

bool QVWebPage::javaScriptConfirm(const QUrl& origin, const QString& text)
{
    // The engine asks in the same way before it leaves a page with unsaved changes.
    const bool leaves =
        text == QCoreApplication::translate("QWebEnginePage", "Are you sure you want to leave this page? "
                                                              "Changes that you made may not be saved.");
    if (leaves && m_watch->IsReplaced())
        return true; // we load another page, whatever the user says
    QString none;
    return Ask(origin, leaves ? QVPageQuestion::Leave : QVPageQuestion::Confirm, text, none);
}

QStringList QVWebPage::chooseFiles(FileSelectionMode mode, const QStringList&, const QStringList&)
{
    const auto held = m_owner->widget.lock();
    const auto choose = m_owner->onWantsFile;
    const bool isForFiles = mode == FileSelectOpen || mode == FileSelectOpenMultiple;
    const QString file = choose && isForFiles ? choose() : QString();
    return file.isEmpty() ? QStringList() : QStringList(file);
}

// --- Pages that the page opens

void QVWebPage::OnNewWindow(QWebEngineNewWindowRequest& window)
{
    const QUrl address = window.requestedUrl();
    // The page fills the window by script, or has made its document already.
    const bool isMade = address.scheme() == u"about" || address.scheme() == u"blob";
    const auto held = m_owner->widget.lock();
    const auto open = m_owner->onOpens;
    if (!open || !window.isUserInitiated() || !(isMade || IsWeb(address)))
        return;
    if (IQVWebPage* const page = open())
        static_cast<QVWebPage*>(page)->Adopt(window);
}

void QVWebPage::Adopt(QWebEngineNewWindowRequest& window)
{
    m_isNew = true;
    m_isSized = window.destination() == QWebEngineNewWindowRequest::InNewDialog;
    // The engine makes a page's settings when the first script runs there. Without settings, it crashes when
    // it paints what another page has written into this one. So this script, which does nothing, runs first.
    runJavaScript(QStringLiteral("0"));
    window.openIn(this);
}

// --- What the page's scripts ask us

bool QVWebPage::javaScriptPrompt(const QUrl& origin, const QString& message, const QString& request,
                                 QString* answer)
{
    // The room would stand still while it reads a huge call, or lays out a huge proposal.
    const bool isCall = message == PageScripts::bridge;
    if (request.size() > (isCall ? 100'000 : IQVEdit::DefaultLimit))
        return false;
    if (!isCall)
    {
        *answer = request;
        return Ask(origin, QVPageQuestion::Prompt, message, *answer);
    }
    // When a page does not come, the engine shows an error page of its own, whose scripts have no origin.
    // That may be the only sign of the failure if the page before was still loading.
    if (m_watch->IsReplaced() && origin.isEmpty())
        TellFailed(true);
    if (!IsOriginOf(origin, url()))
        return false;
    const Answering answering{m_owner->widget.lock()};
    const QJsonValue value = Answer(QJsonDocument::fromJson(request.toUtf8()).array());
    *answer = QString::fromUtf8(QJsonDocument(QJsonArray{value}).toJson(QJsonDocument::Compact));
    return true;
}

QJsonValue QVWebPage::Answer(const QJsonArray& request)
{
    const QString what = request.at(0).toString();
    if (what == u"begin")
    {
        m_watch->BeginDocument();
        ClearGround();
        // The page before may have opened a dialog to choose a colour, which nobody needs any more.
        if (auto* const dialog = Widget()->findChild<QDialog*>())
            QMetaObject::invokeMethod(dialog, &QDialog::reject, Qt::QueuedConnection);
        Tell(&QVWebOwner::onBegun);
    }
    if (what == u"seen" && !m_watch->IsReplaced())
        TellSeen(request.at(1).toBool());
    if (what == u"begin" || what == u"functions")
        return QJsonArray::fromStringList(m_owner->functions);
    if (what == u"escape")
        QTimer::singleShot(0, this, [this] { Tell(&QVWebOwner::onEscape); });
    if (what == u"take")
    {
        const auto call = m_calls.extract(uint32_t(request.at(1).toInteger()));
        return call && !m_watch->IsReplaced() ? call.mapped() : QJsonArray();
    }
    return what == u"call" && !m_watch->IsReplaced() ? Serve(request) : QJsonValue();
}

QJsonValue QVWebPage::Serve(const QJsonArray& request)
{
    const QString function = request.at(1).toString();
    const ComPtr<IWebJSHost> host = m_owner->host;
    if (!host || !m_owner->functions.contains(function))
        return {};
    std::vector<KZValue> arguments;
    for (qsizetype i = 2; i < request.size(); ++i)
        arguments.push_back(FromScript(request.at(i).toVariant()));
    KZValue result;
    ::Call(host.Get(), &IWebJSHost::JSInvoke, function.toStdU16String(), arguments, &result);
    return ToScript(result);
}
