#include "Platform/Gui/Private/WebEngine/WebPage.h"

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

#include <csignal>

using namespace std::chrono_literals;

// One of our answers, for which the engine waits: the owner may ask the user, and destroy the control
// meanwhile.
class QVWebPage::Answering
{
public:
    explicit Answering(const QVWebOwner& owner) : m_held(owner.widget.lock()) { ++s_count; }
    ~Answering() { --s_count; }
    Answering(const Answering&) = delete;
    Answering& operator=(const Answering&) = delete;

    static bool IsAnywhere() { return s_count > 0; }

private:
    inline static int s_count = 0;
    const std::shared_ptr<QWidget> m_held;
};

namespace
{
constexpr char16_t bridge[] = u"zr.bridge";

// What all our scripts ask with. The page may have a prompt of its own later.
const QString makeAsk = QStringLiteral(R"(Object.defineProperty(window, "zrAsk", {
    value: (prompt => (...request) => JSON.parse(prompt("zr.bridge", JSON.stringify(request)))[0])(prompt)
});)");

// Makes our functions in the page, and leaves those that are there. A new document asks with "begin".
const QString makeFunctions = QStringLiteral(R"(for (const name of zrAsk("%1"))
    window[name] = (...values) => zrAsk("call", name, ...values);)");

// The engine gives the window all keys that a page has no use for, but this one. A page that looks different
// afterwards has used it: for a dialog, or to clear a field.
const QString leaveEscape = QStringLiteral(R"((tasks => addEventListener("keydown", event => {
    if (event.key !== "Escape" || event.isComposing)
        return;
    const field = document.activeElement;
    const look = () => document.documentElement.outerHTML + field?.value;
    const before = look();
    // At once, as some pages never stop moving.
    tasks.postTask(() => event.defaultPrevented || look() !== before || zrAsk("escape"),
                   {priority: "user-blocking"});
}, true))(scheduler);)");

// People see the first thing that is painted, however much is still to come. A hidden page is not painted.
// Some pages lose the ground of their first picture later.
const QString tellSeen = QStringLiteral(R"((() => {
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
            looks.observe(part, {attributes: true, childList: true});
    };
    const looks = new MutationObserver(seen);
    new PerformanceObserver(seen).observe({type: "paint", buffered: true});
    addEventListener("DOMContentLoaded", () => document.hidden && seen());
    addEventListener("load", seen);
})())");

const QString runCall = QStringLiteral(R"((() => {
    const [name, ...values] = zrAsk("take", %1);
    return typeof window[name] === "function" ? window[name](...values) : undefined;
})())");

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

bool IsSameOrigin(const QUrl& a, const QUrl& b)
{
    return a.scheme() == b.scheme() && a.host() == b.host() && a.port() == b.port();
}
} // namespace

QVWebPage::QVWebPage(QWebEngineProfile* profile, QWidget* view, std::shared_ptr<const QVWebOwner> owner)
    : QWebEnginePage(profile, view),
      m_owner(std::move(owner))
{
    connect(this, &QWebEnginePage::loadingChanged, this, &QVWebPage::OnLoading);
    connect(this, &QWebEnginePage::renderProcessTerminated, this, &QVWebPage::OnProcessGone);
    connect(this, &QWebEnginePage::newWindowRequested, this, &QVWebPage::OnNewWindow);
    connect(this, &QWebEnginePage::windowCloseRequested, this, &QVWebPage::TellClosed);
    m_patience->callOnTimeout(
        [this]
        {
            if (!StandsStill() && --m_secondsLeft == 0)
                EndProcess();
        });
    m_nextLook->setSingleShot(true);
    m_nextLook->callOnTimeout(
        [this]
        {
            if (m_isReplaced)
                ExpectLifeWithin(8);
        });
    // A null authenticator cancels the request. Otherwise the engine would try without a name, and ask again.
    const auto refuse = [](const QUrl&, QAuthenticator* name) { *name = {}; };
    connect(this, &QWebEnginePage::authenticationRequired, this, refuse);
    connect(this, &QWebEnginePage::proxyAuthenticationRequired, this, refuse);
    // Place, notifications and the like. Without an answer, the page would wait for ever.
    connect(this, &QWebEnginePage::featurePermissionRequested, this,
            [this](const QUrl& origin, Feature feature)
            { setFeaturePermission(origin, feature, PermissionDeniedByUser); });
}

QWebEngineScript QVWebPage::Bridge()
{
    QWebEngineScript script;
    script.setSourceCode(
        QStringList{makeAsk, makeFunctions.arg(u"begin"), leaveEscape, tellSeen}.join(u'\n'));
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
    const bool isLink = !m_isForm && IsWeb(url) && std::exchange(m_isNew, false);
    if (isLink)
        QTimer::singleShot(0, this,
                           [this, link = url.toString(QUrl::FullyEncoded)]
                           {
                               if (const auto tell = m_owner->onLink)
                                   tell(link);
                               TellClosed();
                           });
    return !isLink;
}

bool QVWebPage::Load(const QUrl& address, QVCache cache)
{
    // A page in an endless loop would never make way for the next one.
    if (!m_isReplaced)
        ExpectLifeWithin(8);
    const bool isInIt =
        !m_isReplaced && address.hasFragment() && address.matches(url(), QUrl::RemoveFragment);
    const bool isReload = isInIt && !m_isForm && address == url();
    m_isReplaced = !isInIt || m_isForm || isReload;
    m_wanted = address;
    if (isReload) // to load it would only scroll to the address's "#"
        return triggerAction(cache == QVCache::Use ? Reload : ReloadAndBypassCache), true;
    QWebEngineHttpRequest request(isInIt && m_isForm ? address.adjusted(QUrl::RemoveFragment) : address);
    if (cache == QVCache::Bypass)
        request.setHeader("Cache-Control", "no-cache");
    load(request);
    // The first answer shows that the engine has started. We ask for a text, because a script that runs in a
    // document before that has begun can cost it our functions.
    if (!s_hasStarted)
        toPlainText([](const QString&) { s_hasStarted = true; });
    return m_isReplaced;
}

void QVWebPage::ExpectLife()
{
    if (!m_patience->isActive())
        ExpectLifeWithin(20);
}

bool QVWebPage::StandsStill() const { return !s_hasStarted || Answering::IsAnywhere(); }

void QVWebPage::ExpectLifeWithin(int seconds)
{
    m_secondsLeft = seconds;
    m_patience->start(1s);
    // The page itself may be gone by then.
    runJavaScript(QStringLiteral("0"),
                  [patience = m_patience, nextLook = m_nextLook](const QVariant&)
                  {
                      patience->stop();
                      nextLook->start(1s);
                  });
}

void QVWebPage::EndProcess()
{
    m_patience->stop();
    const auto process = pid_t(renderProcessPid());
    m_isStuck = process > 0 && kill(process, SIGKILL) == 0;
}

void QVWebPage::OnProcessGone()
{
    m_patience->stop();
    // In its next process, the page has only its own scripts.
    if (scripts().isEmpty())
        scripts().insert(Bridge());
    // The engine is still clearing up, so the next page has to wait for the loop.
    if (std::exchange(m_isStuck, false) && m_isReplaced)
        QTimer::singleShot(0, this, [this] { load(m_wanted); });
    else
        TellFailed(true);
}

void QVWebPage::OnLoading(const QWebEngineLoadingInfo& load)
{
    if (load.status() == QWebEngineLoadingInfo::LoadStartedStatus && std::exchange(m_isNew, false))
        TellSeen(false);
    // Until the new document begins, the engine tells the end of the old one.
    if (load.status() == QWebEngineLoadingInfo::LoadFailedStatus && load.errorCode() && !m_isReplaced)
        TellFailed(load.isErrorPage());
}

// Where a page has no ground, the engine would paint all that comes over what was there before. It starts
// afresh when its own colour changes.
void QVWebPage::ClearGround()
{
    for (const QColor& colour : {QColor(255, 255, 255, 1), QColor(Qt::transparent)})
        setBackgroundColor(colour);
}

void QVWebPage::TellSeen(bool isOpaque)
{
    if (!isOpaque)
        ClearGround();
    if (const auto tell = m_owner->onSeen)
        tell(isOpaque);
}

void QVWebPage::TellFailed(bool isEmpty)
{
    const Answering answering(*m_owner);
    if (const auto tell = m_owner->onFailed)
        tell(isEmpty);
}

void QVWebPage::TellClosed()
{
    if (const auto tell = m_owner->onCloses)
        tell();
}

void QVWebPage::MakeFunctions()
{
    if (!m_isReplaced) // else the next document asks for them
        runJavaScript(makeFunctions.arg(u"functions"));
}

bool QVWebPage::CallFunction(const QString& name, const QStringList& arguments, uint32_t cookie,
                             ComPtr<IWebJavaScriptCallback> callback)
{
    // A script that runs in a document before that has begun can cost it our functions.
    if (m_isReplaced)
        return false;
    QJsonArray call = QJsonArray::fromStringList(arguments);
    call.prepend(name);
    m_calls[cookie] = call;
    runJavaScript(runCall.arg(cookie),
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
    const Answering answering(*m_owner);
    const auto ask = m_owner->onAsks;
    return ask && !m_isReplaced && IsSameOrigin(origin, url()) && ask(question, text, answer);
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
    if (leaves && m_isReplaced)
        return true; // what we load comes all the same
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
    const bool isEmpty = address.scheme() == u"about"; // the page will fill it
    const auto open = m_owner->onOpens;
    if (!open || !window.isUserInitiated() || !(isEmpty || IsWeb(address)))
        return;
    if (IQVWebPage* const page = open())
        static_cast<QVWebPage*>(page)->Adopt(window);
}

void QVWebPage::Adopt(QWebEngineNewWindowRequest& window)
{
    m_isNew = true;
    // The engine makes a page's settings with its first script, and crashes when it has to paint what another
    // page has written into one without them.
    runJavaScript(QStringLiteral("0"));
    window.openIn(this);
}

// --- What the page's scripts ask us

bool QVWebPage::javaScriptPrompt(const QUrl& origin, const QString& message, const QString& request,
                                 QString* answer)
{
    if (message != bridge)
    {
        *answer = request;
        return Ask(origin, QVPageQuestion::Prompt, message, *answer);
    }
    // The engine has words of its own for a page that does not come. They have no origin, and may be the only
    // sign of the failure when the page before was still loading.
    if (m_isReplaced && origin.isEmpty())
        TellFailed(true);
    if (!IsSameOrigin(origin, url()))
        return false;
    const Answering answering(*m_owner);
    const QJsonValue value = Answer(QJsonDocument::fromJson(request.toUtf8()).array());
    *answer = QString::fromUtf8(QJsonDocument(QJsonArray{value}).toJson(QJsonDocument::Compact));
    return true;
}

QJsonValue QVWebPage::Answer(const QJsonArray& request)
{
    const QString what = request.at(0).toString();
    if (what == u"begin")
    {
        m_isReplaced = false;
        m_patience->stop();
        ClearGround();
        // The colours that the page before asked for.
        if (auto* const dialog = Widget()->findChild<QDialog*>())
            QMetaObject::invokeMethod(dialog, &QDialog::reject, Qt::QueuedConnection);
        if (m_owner->onBegun)
            m_owner->onBegun();
    }
    if (what == u"seen" && !m_isReplaced)
        TellSeen(request.at(1).toBool());
    if (what == u"begin" || what == u"functions")
        return QJsonArray::fromStringList(m_owner->functions);
    if (what == u"escape")
        QTimer::singleShot(0, Widget(),
                           [this]
                           {
                               if (const auto pass = m_owner->onEscape)
                                   pass();
                           });
    if (what == u"take")
    {
        const auto call = m_calls.extract(uint32_t(request.at(1).toInteger()));
        return call && !m_isReplaced ? call.mapped() : QJsonArray();
    }
    return what == u"call" && !m_isReplaced ? Serve(request) : QJsonValue();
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
