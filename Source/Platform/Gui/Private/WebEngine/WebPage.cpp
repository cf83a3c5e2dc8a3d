#include "Platform/Gui/Private/WebEngine/WebPage.h"

#include <QJsonDocument>
#include <QWebEngineCookieStore>
#include <QWebEngineHttpRequest>
#include <QWebEngineLoadingInfo>
#include <QWebEngineProfile>
#include <QWebEngineScript>
#include <QWebEngineScriptCollection>

namespace
{
constexpr char16_t bridge[] = u"zr.bridge";

// Makes our functions, and leaves those that are there. A new document asks with "begin".
const QString makeFunctions = QStringLiteral(R"((() => {
    const ask = (...request) => JSON.parse(prompt("zr.bridge", JSON.stringify(request)))[0];
    for (const name of ask("%1"))
        window[name] = (...values) => ask("call", name, ...values);
})())");

const QString runCall = QStringLiteral(R"((() => {
    const [name, ...values] = JSON.parse(prompt("zr.bridge", JSON.stringify(["take", %1])))[0];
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

bool IsSameOrigin(const QUrl& a, const QUrl& b)
{
    return a.scheme() == b.scheme() && a.host() == b.host() && a.port() == b.port();
}
} // namespace

QVWebPage::QVWebPage(QWebEngineProfile* profile, QWidget* view, std::shared_ptr<const QVWebOwner> owner)
    : QWebEnginePage(profile, view),
      m_owner(std::move(owner))
{
    QWebEngineScript script;
    script.setSourceCode(makeFunctions.arg(u"begin"));
    script.setInjectionPoint(QWebEngineScript::DocumentCreation);
    script.setWorldId(QWebEngineScript::MainWorld);
    scripts().insert(script);
    connect(this, &QWebEnginePage::loadingChanged, this, &QVWebPage::OnLoading);
    connect(this, &QWebEnginePage::renderProcessTerminated, this, [this] { TellLoaded(true, true); });
}

void QVWebPage::SetCookie(const QNetworkCookie& cookie, const QUrl& address)
{
    profile()->cookieStore()->setCookie(cookie, address);
}

void QVWebPage::Load(const QUrl& address, QVCache cache)
{
    if (!address.hasFragment() || !address.matches(url(), QUrl::RemoveFragment))
        m_isReplaced = true;
    m_wanted = address;
    QWebEngineHttpRequest request(address);
    if (cache == QVCache::Bypass)
        request.setHeader("Cache-Control", "no-cache");
    load(request);
}

void QVWebPage::Reload()
{
    m_isReplaced = true;
    triggerAction(QWebEnginePage::Reload);
}

void QVWebPage::OnLoading(const QWebEngineLoadingInfo& load)
{
    if (load.status() == QWebEngineLoadingInfo::LoadStartedStatus)
        return;
    // The failure of a page that has been given up is not that of its successor.
    const bool isWanted = !m_isReplaced || load.url() == m_wanted;
    const bool hasFailed =
        isWanted && load.status() == QWebEngineLoadingInfo::LoadFailedStatus && load.errorCode();
    TellLoaded(hasFailed, hasFailed && load.isErrorPage());
}

void QVWebPage::TellLoaded(bool hasFailed, bool isEmpty)
{
    const auto held = m_owner->widget.lock();
    if (const auto tell = m_owner->onLoaded)
        tell(hasFailed, isEmpty);
}

// A page that is not on the screen does not notice by itself.
void QVWebPage::LoseFocus()
{
    runJavaScript(QStringLiteral("document.activeElement && document.activeElement.blur()"));
}

void QVWebPage::MakeFunctions() { runJavaScript(makeFunctions.arg(u"functions")); }

void QVWebPage::CallFunction(const QString& name, const QStringList& arguments, uint32_t cookie,
                             ComPtr<IWebJavaScriptCallback> callback)
{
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
}

bool QVWebPage::javaScriptPrompt(const QUrl& origin, const QString& message, const QString& request,
                                 QString* answer)
{
    if (message != bridge || !IsSameOrigin(origin, url()))
        return false;
    const auto held = m_owner->widget.lock();
    const QJsonValue value = Answer(QJsonDocument::fromJson(request.toUtf8()).array());
    *answer = QString::fromUtf8(QJsonDocument(QJsonArray{value}).toJson(QJsonDocument::Compact));
    return true;
}

QJsonValue QVWebPage::Answer(const QJsonArray& request)
{
    const QString what = request.at(0).toString();
    if (what == u"begin")
        m_isReplaced = false;
    if (what == u"begin" || what == u"functions")
        return QJsonArray::fromStringList(m_owner->functions);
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
