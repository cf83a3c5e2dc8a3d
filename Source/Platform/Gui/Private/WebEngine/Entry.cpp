#include "Platform/Gui/Private/WebEngine/WebPage.h"

#include <QApplication>
#include <QLoggingCategory>
#include <QWebEngineProfile>
#include <QWebEngineSettings>
#include <QWebEngineView>

#include <unistd.h>

namespace
{
// The engine's report on its start describes the application's shared OpenGL context, and crashes when there
// is none. We draw without one, and would have to load the graphics driver at every start to get it.
void SilenceStartReport()
{
    static QLoggingCategory::CategoryFilter others = nullptr;
    others = QLoggingCategory::installFilter(
        [](QLoggingCategory* category)
        {
            if (others)
                others(category);
            if (qstrcmp(category->categoryName(), "qt.webenginecontext") == 0)
                category->setEnabled(QtInfoMsg, false);
        });
}

// As root the engine runs only without its sandbox, and with a graphics card its hidden window would show.
void PrepareEngine()
{
    if (geteuid() == 0)
        qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
    qputenv("QT_QUICK_BACKEND", "software");
    SilenceStartReport();
}

QWebEngineProfile* MakeProfile(const QString& folder)
{
    if (folder.isEmpty())
        return new QWebEngineProfile(qApp);
    auto* const profile = new QWebEngineProfile(QStringLiteral("ZR"), qApp);
    // Cookies hold the session key.
    profile->setPersistentCookiesPolicy(QWebEngineProfile::NoPersistentCookies);
    profile->setCachePath(folder + QStringLiteral("/Cache"));
    profile->setPersistentStoragePath(folder + QStringLiteral("/Storage"));
    return profile;
}

QWebEngineProfile* ProfileOf(const QString& folder)
{
    static std::map<QString, QWebEngineProfile*> profiles;
    if (profiles.empty())
        PrepareEngine();
    QWebEngineProfile*& profile = profiles[folder];
    if (!profile)
        profile = MakeProfile(folder);
    return profile;
}

// Tab goes through the fields of the page, and then on through the window.
class PageView final : public QWebEngineView
{
public:
    explicit PageView(std::shared_ptr<const QVWebOwner> owner) : m_owner(std::move(owner)) {}

private:
    bool focusNextPrevChild(bool next) override { return m_owner->onTabbedOut && m_owner->onTabbedOut(next); }

    const std::shared_ptr<const QVWebOwner> m_owner;
};
} // namespace

IQVWebPage* QVMakeWebPage(const QString& folder, double zoom, std::shared_ptr<const QVWebOwner> owner)
{
    QWebEngineProfile* const profile = ProfileOf(folder);
    auto* const view = new PageView(owner);
    view->setContextMenuPolicy(Qt::NoContextMenu);
    auto* const page = new QVWebPage(profile, view, std::move(owner));
    page->setBackgroundColor(Qt::transparent); // the element has one
    page->setZoomFactor(zoom);
    // Else a click would hand a link of the page's choice to the system.
    page->settings()->setUnknownUrlSchemePolicy(QWebEngineSettings::DisallowUnknownUrlSchemes);
    view->setPage(page);
    return page;
}
