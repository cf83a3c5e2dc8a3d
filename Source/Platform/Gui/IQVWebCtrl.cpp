#include "Platform/Gui/IQVWebCtrl.h"

#include "Platform/Core/Paths.h"
#include "Platform/Graphics/ScreenDpi.h"
#include "Platform/Gui/Private/HostedWidget.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/WebPage.h"
#include "Platform/Gui/Private/Window.h"

#include <QApplication>
#include <QHostAddress>
#include <QNetworkCookie>
#include <QWebEngineCookieStore>
#include <QWebEngineProfile>
#include <QWebEngineView>

#include <unistd.h>

namespace
{
// As root the engine runs only without its sandbox, and with a graphics card its hidden window would show.
void PrepareEngine()
{
    if (geteuid() == 0)
        qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
    qputenv("QT_QUICK_BACKEND", "software");
}

// Tab goes through the fields of the page, and then on through the window.
class PageView final : public QWebEngineView
{
public:
    QPointer<QVHostedWidget> hosted; // the engine may ask after that has gone

private:
    bool focusNextPrevChild(bool next) override
    {
        QVWindow* const window = hosted ? QVNode::Of(hosted->Element()).Window() : nullptr;
        return window && window->input.MoveFocus(next);
    }
};

// Pages with one folder share what they store there; without one, nothing is kept.
QWebEngineProfile* ProfileOf(const std::u16string& folder)
{
    static std::map<std::u16string, QWebEngineProfile*> profiles;
    if (profiles.empty())
        PrepareEngine();
    QWebEngineProfile*& profile = profiles[folder];
    if (!profile && folder.empty())
        profile = new QWebEngineProfile(qApp);
    else if (!profile)
    {
        profile = new QWebEngineProfile(QStringLiteral("ZR"), qApp);
        profile->setCachePath(ToQt(folder) + QStringLiteral("/Cache"));
        profile->setPersistentStoragePath(ToQt(folder) + QStringLiteral("/Storage"));
    }
    return profile;
}

// A cookie may go to the host itself, or to the domain that it belongs to.
bool Fits(const QString& host, const QString& domain)
{
    if (domain == host)
        return true;
    return domain.contains(u'.') && host.endsWith(u'.' + domain) && QHostAddress(host).isNull();
}
} // namespace

struct QVWebState
{
    std::u16string folder;
    const std::shared_ptr<QVWebFunctions> functions = std::make_shared<QVWebFunctions>();
    QVWebPage* page = nullptr; // from the first load on
    uint32_t lastCall = 0;
};

IQVWebCtrl::IQVWebCtrl() : m_web(std::make_unique<QVWebState>()) { QVNode::Of(*this).SetKind(u"WebCtrl"); }
IQVWebCtrl::~IQVWebCtrl() { m_web->functions->host = nullptr; }

void IQVWebCtrl::Load(std::u16string_view address)
{
    if (IsDestroyed())
        return;
    if (!m_web->page)
    {
        auto* view = new PageView;
        view->setContextMenuPolicy(Qt::NoContextMenu);
        m_web->page = new QVWebPage(ProfileOf(m_web->folder), view, m_web->functions);
        m_web->page->setBackgroundColor(Qt::transparent); // the element has one
        m_web->page->setZoomFactor(ScreenDpi().cx / 96.0);
        view->setPage(m_web->page);
        auto hosted = std::make_unique<QVHostedWidget>(*this, view);
        hosted->takesTab = true;
        view->hosted = hosted.get();
        QObject::connect(view, &QWebEngineView::loadFinished, hosted->Ear(),
                         [this] { Fire(QVEvent::PageLoaded); });
        Host(std::move(hosted));
    }
    m_web->page->load(QUrl(ToQt(address)));
}

void IQVWebCtrl::Reload()
{
    if (m_web->page)
        m_web->page->triggerAction(QWebEnginePage::Reload);
}

std::u16string IQVWebCtrl::GetAddress() const
{
    return m_web->page ? m_web->page->url().toString().toStdU16String() : std::u16string();
}

void IQVWebCtrl::SetCacheFolder(std::u16string_view path) { m_web->folder = FS::ConvertToPureFile(path); }

bool IQVWebCtrl::SetCookie(std::u16string_view address, std::u16string_view name, std::u16string_view value,
                           std::u16string_view domain, std::u16string_view path)
{
    const QUrl url(ToQt(address));
    QString owner = ToQt(domain).toLower();
    if (owner.startsWith(u'.'))
        owner.remove(0, 1);
    const auto isPlain = [](std::u16string_view text) { return text.find_first_of(u";\r\n") == text.npos; };
    if (url.host().isEmpty() || !Fits(url.host(), owner) || !isPlain(name) || !isPlain(value) ||
        !isPlain(path))
        return false;
    QNetworkCookie cookie(ToQt(name).toUtf8(), ToQt(value).toUtf8());
    cookie.setDomain(owner);
    cookie.setPath(ToQt(path));
    ProfileOf(m_web->folder)->cookieStore()->setCookie(cookie, url);
    return true;
}

void IQVWebCtrl::RegisterScriptFunctions(const std::vector<std::u16string>& names, bool replace)
{
    QStringList& known = m_web->functions->names;
    if (replace)
        known.clear();
    for (const auto& name : names)
        known.push_back(ToQt(name));
    if (m_web->page)
        m_web->page->MakeFunctions();
}

void IQVWebCtrl::SetScriptHost(IWebJSHost* host) { m_web->functions->host = host; }

uint32_t IQVWebCtrl::CallPageFunction(std::u16string_view name, const std::vector<std::u16string>& arguments,
                                      IWebJavaScriptCallback* callback)
{
    if (!m_web->page)
        return 0;
    QStringList values;
    for (const auto& argument : arguments)
        values.push_back(ToQt(argument));
    m_web->page->CallFunction(ToQt(name), values, ++m_web->lastCall, callback);
    return m_web->lastCall;
}

bool IQVWebCtrl::OnNativeEvent(QVNativeEvent& event)
{
    // A page that is not on the screen does not notice by itself.
    if (event.event->type() == QEvent::FocusOut && m_web->page)
        m_web->page->runJavaScript(QStringLiteral("document.activeElement && document.activeElement.blur()"));
    return IQVHosted::OnNativeEvent(event);
}

void IQVWebCtrl::OnDestroy()
{
    m_web->functions->host = nullptr;
    m_web->page = nullptr;
    Host(nullptr);
    IQVHosted::OnDestroy();
}
