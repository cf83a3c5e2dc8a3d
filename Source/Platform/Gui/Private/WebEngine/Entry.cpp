#include "Platform/Gui/Private/WebEngine/WebPage.h"

#include <QApplication>
#include <QDirIterator>
#include <QLoggingCategory>
#include <QWebEngineProfile>
#include <QWebEngineScriptCollection>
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

// As root the engine runs only without its sandbox. What a graphics card draws could not be painted by the
// page's element. Left to itself, the engine drops clicks and keys until half a second after the load.
void PrepareEngine()
{
    if (geteuid() == 0)
        qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
    qputenv("QT_QUICK_BACKEND", "software");
    qputenv("QTWEBENGINE_CHROMIUM_FLAGS",
            qgetenv("QTWEBENGINE_CHROMIUM_FLAGS") + " --allow-pre-commit-input");
    SilenceStartReport();
}

// The engine lets every server store up to half the disk, and keeps it for ever. What pages remember is far
// smaller, so a store beyond that is some stranger's, and begins anew.
void DropLargeStore(const QString& folder)
{
    constexpr qint64 largest = 64 << 20;
    qint64 bytes = 0;
    QDirIterator files(folder, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
    while (files.hasNext() && bytes <= largest)
        bytes += files.nextFileInfo().size();
    if (bytes > largest)
        QDir(folder).removeRecursively();
}

QWebEngineProfile* MakeProfile(const QString& folder)
{
    if (folder.isEmpty())
        return new QWebEngineProfile(qApp);
    const QString store = folder + QStringLiteral("/Storage");
    DropLargeStore(store);
    // A new profile writes a file into the folder of the user's data before we can name another folder. So
    // ours takes the place of that folder meanwhile.
    constexpr char userData[] = "XDG_DATA_HOME";
    const QByteArray usual = qgetenv(userData);
    qputenv(userData, folder.toUtf8());
    auto* const profile = new QWebEngineProfile(QStringLiteral("ZR"), qApp);
    usual.isNull() ? qunsetenv(userData) : qputenv(userData, usual);
    // Cookies hold the session key, which must reach no file.
    profile->setPersistentCookiesPolicy(QWebEngineProfile::NoPersistentCookies);
    profile->setCachePath(folder + QStringLiteral("/Cache"));
    profile->setPersistentStoragePath(store);
    return profile;
}

// While the engine starts, it writes warnings to the terminal, as root even twice. Only errors are let
// through.
QtMessageHandler usual = nullptr;
void TellErrors(QtMsgType type, const QMessageLogContext& context, const QString& text)
{
    if (type == QtCriticalMsg || type == QtFatalMsg)
        usual(type, context, text);
}

QWebEngineProfile* ProfileOf(const QString& folder)
{
    static std::map<QString, QWebEngineProfile*> profiles;
    if (profiles.empty())
        PrepareEngine();
    QWebEngineProfile*& profile = profiles[folder];
    if (!profile)
    {
        usual = qInstallMessageHandler(TellErrors);
        profile = MakeProfile(folder);
        qInstallMessageHandler(usual);
        profile->scripts()->insert(QVWebPage::Bridge());
    }
    return profile;
}
} // namespace

IQVWebPage* QVMakeWebPage(const QString& folder, double zoom, std::shared_ptr<const QVWebOwner> owner)
{
    QWebEngineProfile* const profile = ProfileOf(folder);
    auto* const view = new QWebEngineView;
    view->setContextMenuPolicy(Qt::NoContextMenu);
    auto* const page = new QVWebPage(profile, view, std::move(owner));
    page->setBackgroundColor(Qt::transparent); // the element has one
    page->setZoomFactor(zoom);
    // By default, a click on a link that is not for the web would open another program, which the page could
    // choose.
    page->settings()->setUnknownUrlSchemePolicy(QWebEngineSettings::DisallowUnknownUrlSchemes);
    view->setPage(page);
    return page;
}
