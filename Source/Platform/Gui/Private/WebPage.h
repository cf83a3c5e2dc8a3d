#pragma once

#include "Platform/Gui/IQVWebCtrl.h"

#include <QJsonArray>
#include <QWebEnginePage>

#include <map>

// What scripts may call, and who serves it. The control cuts the tie when it goes.
struct QVWebFunctions
{
    QStringList names;
    ComPtr<IWebJSHost> host;
};

// The page of a web control, and the bridge between its scripts and us.
//
// The scripts are constant: they ask for everything else with a prompt, which carries data both ways and,
// unlike the engine's own channel, gives a page the result of a call inside the call. Only the page itself is
// answered, not what it frames from elsewhere.
class QVWebPage final : public QWebEnginePage
{
public:
    QVWebPage(QWebEngineProfile* profile, QObject* parent, std::shared_ptr<const QVWebFunctions> functions);

    // There are new functions: the page that is shown gets them, too.
    void MakeFunctions();
    void CallFunction(const QString& name, const QStringList& arguments, uint32_t cookie,
                      ComPtr<IWebJavaScriptCallback> callback);

private:
    bool javaScriptPrompt(const QUrl& origin, const QString& message, const QString& request,
                          QString* answer) override;
    // A page opens no windows of its own, and its chatter is nobody's business.
    void javaScriptAlert(const QUrl&, const QString&) override {}
    bool javaScriptConfirm(const QUrl&, const QString&) override { return false; }
    void javaScriptConsoleMessage(JavaScriptConsoleMessageLevel, const QString&, int, const QString&) override
    {
    }

    QJsonValue Answer(const QJsonArray& request);

    const std::shared_ptr<const QVWebFunctions> m_functions;
    std::map<uint32_t, QJsonArray> m_calls; // into the page, by cookie; until it takes them
};
