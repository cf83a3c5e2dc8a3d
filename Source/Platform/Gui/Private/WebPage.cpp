#include "Platform/Gui/Private/WebPage.h"

#include <QJsonDocument>
#include <QWebEngineScript>
#include <QWebEngineScriptCollection>

namespace
{
constexpr char16_t bridge[] = u"zr.bridge";

// Makes our functions, and leaves those that are there.
const QString makeFunctions = QStringLiteral(R"((() => {
    const ask = (...request) => JSON.parse(prompt("zr.bridge", JSON.stringify(request)))[0];
    for (const name of ask("functions"))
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
    return qint64(value.Number<int64_t>());
}

bool IsSameOrigin(const QUrl& a, const QUrl& b)
{
    return a.scheme() == b.scheme() && a.host() == b.host() && a.port() == b.port();
}
} // namespace

QVWebPage::QVWebPage(QWebEngineProfile* profile, QObject* parent,
                     std::shared_ptr<const QVWebFunctions> functions)
    : QWebEnginePage(profile, parent),
      m_functions(std::move(functions))
{
    QWebEngineScript script;
    script.setSourceCode(makeFunctions);
    script.setInjectionPoint(QWebEngineScript::DocumentCreation);
    script.setWorldId(QWebEngineScript::MainWorld);
    scripts().insert(script);
}

void QVWebPage::MakeFunctions() { runJavaScript(makeFunctions); }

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
    const QJsonValue value = Answer(QJsonDocument::fromJson(request.toUtf8()).array());
    *answer = QString::fromUtf8(QJsonDocument(QJsonArray{value}).toJson(QJsonDocument::Compact));
    return true;
}

QJsonValue QVWebPage::Answer(const QJsonArray& request)
{
    const QString what = request.at(0).toString();
    if (what == u"functions")
        return QJsonArray::fromStringList(m_functions->names);
    if (what == u"take")
    {
        const auto call = m_calls.extract(uint32_t(request.at(1).toInteger()));
        return call ? call.mapped() : QJsonArray();
    }
    const QString function = request.at(1).toString();
    if (what != u"call" || !m_functions->names.contains(function) || !m_functions->host)
        return {};
    std::vector<KZValue> arguments;
    for (qsizetype i = 2; i < request.size(); ++i)
        arguments.push_back(FromScript(request.at(i).toVariant()));
    const ComPtr<IWebJSHost> host = m_functions->host;
    KZValue result;
    ::Call(host.Get(), &IWebJSHost::JSInvoke, function.toStdU16String(), arguments, &result);
    return ToScript(result);
}
