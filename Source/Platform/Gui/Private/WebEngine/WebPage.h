#pragma once

#include "Platform/Gui/Private/WebEngine.h"
#include "Platform/Gui/Private/WebEngine/PageWatch.h"

#include <QJsonArray>
#include <QWebEnginePage>
#include <QWebEngineScript>

#include <map>

// The page of a web control, and the bridge between its scripts and us.
//
// The scripts are constant: they ask for everything else with a prompt, which carries data both ways and,
// unlike the engine's own channel, gives a page the result of a call inside the call. Only the page itself is
// answered, not what it frames from elsewhere.
class QVWebPage final : public QWebEnginePage, public IQVWebPage
{
public:
    QVWebPage(QWebEngineProfile* profile, QWidget* view, std::shared_ptr<const QVWebOwner> owner);

    // The script that each document has to run first. It is added to the profile, because scripts that were
    // added to a page can get lost when the process of another page has just been ended.
    static QWebEngineScript Bridge();

    QWidget* Widget() const override { return static_cast<QWidget*>(parent()); }
    QUrl Address() const override { return url(); }
    Qt::CursorShape Cursor() const override;
    void SetCookie(const QNetworkCookie& cookie, const QUrl& address) override;
    void Load(const QUrl& address, QVCache cache) override;
    void ExpectLife() override { m_watch->ExpectLife(); }
    void CountSecond() override;
    void MakeFunctions() override;
    bool CallFunction(const QString& name, const QStringList& arguments, uint32_t cookie,
                      ComPtr<IWebJavaScriptCallback> callback) override;

private:
    struct Answering;

    bool javaScriptPrompt(const QUrl& origin, const QString& message, const QString& request,
                          QString* answer) override;
    void javaScriptAlert(const QUrl& origin, const QString& text) override;
    bool javaScriptConfirm(const QUrl& origin, const QString& text) override;
    QStringList chooseFiles(FileSelectionMode mode, const QStringList&, const QStringList&) override;
    bool acceptNavigationRequest(const QUrl&, NavigationType type, bool isMainFrame) override;
    // What the page's scripts log is dropped.
    void javaScriptConsoleMessage(JavaScriptConsoleMessageLevel, const QString&, int, const QString&) override
    {
    }

    bool Ask(const QUrl& origin, QVPageQuestion question, const QString& text, QString& answer);
    void OnNewWindow(QWebEngineNewWindowRequest& window);
    void Adopt(QWebEngineNewWindowRequest& window);
    void OnProcessGone();
    void OnLoading(const QWebEngineLoadingInfo& load);
    void ClearGround();
    // The listener may destroy the control and turn the loop.
    template <class... Values>
    void Tell(std::function<void(Values...)> QVWebOwner::*what, std::type_identity_t<Values>... values);
    void TellSeen(bool isOpaque);
    void TellFailed(bool isEmpty);
    QJsonValue Answer(const QJsonArray& request);
    QJsonValue Serve(const QJsonArray& request);

    const std::shared_ptr<const QVWebOwner> m_owner;
    QVPageWatch* const m_watch =
        new QVPageWatch(*this, [this](bool counts) { Tell(&QVWebOwner::onWaits, counts); });
    std::map<uint32_t, QJsonArray> m_calls; // calls into the page that it has not taken yet, by cookie
    QUrl m_wanted;
    bool m_isForm = false;  // to load the same page again would send the form again
    bool m_isNew = false;   // another page has opened this one, perhaps only to follow a link
    bool m_isSized = false; // it was given a size, so the other page waits for what is done here
};
