#include "Platform/Gui/IQVWebCtrl.h"

#include "Platform/Core/Paths.h"
#include "Platform/Core/Timer.h"
#include "Platform/Gui/Beat.h"
#include "Platform/Gui/IQVWin.h"
#include "Platform/Gui/Keys.h"
#include "Platform/Gui/Private/HostedWidget.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/WebEngine.h"
#include "Platform/Gui/Private/Window.h"
#include "Platform/Windows/FileDialog.h"
#include "Platform/Windows/Shell.h"

#include <QHostAddress>
#include <QKeyEvent>
#include <QScopedValueRollback>

namespace
{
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
    const std::shared_ptr<QVWebOwner> owner = std::make_shared<QVWebOwner>();
    IQVWebPage* page = nullptr;                           // from the first load on
    std::vector<std::pair<QNetworkCookie, QUrl>> cookies; // until then
    uint32_t lastCall = 0;
    bool passesEscape = false;
    CKZFileDialog* fileDialog = nullptr; // while it is open
    std::function<void()> postponedLoad;
    CKZTimerCallbackPtr retry{[this](uint32_t) { std::exchange(postponedLoad, nullptr)(); }};
    CKZTimerCallbackPtr second{[this](uint32_t) { page->CountSecond(); }};
};

IQVWebCtrl::IQVWebCtrl() : m_web(std::make_unique<QVWebState>())
{
    QVNode::Of(*this).SetKind(u"WebCtrl");
    QVNode::Of(*this).solid = false; // until there is something to see
}
IQVWebCtrl::~IQVWebCtrl() { *m_web->owner = {}; }

bool IQVWebCtrl::MakePage()
{
    m_web->page = QVWebEngine::MakePage(ToQt(m_web->folder), m_web->owner);
    if (!m_web->page)
        return false;
    Host(std::make_unique<QVHostedWidget>(*this, m_web->page->Widget()));
    Hosted()->wearsLooks = false;
    QVWebOwner& owner = *m_web->owner;
    owner.widget = Hosted()->Lease();
    owner.onMoved = [this] { Fire(QVPageEvent::Moved); };
    owner.onBegun = [this] { OnBegun(); };
    owner.onSeen = [this](bool isOpaque) { OnSeen(isOpaque); };
    owner.onWaits = [this](bool waits)
    {
        m_web->second.Erase();
        if (waits)
            m_web->second.SetInterval(1000);
    };
    owner.onFailed = [this](bool isEmpty) { OnLoaded(true, isEmpty); };
    owner.onAsks = [this](QVPageQuestion question, const QString& text, QString& answer)
    {
        const ComPtr<IQVElement> held = this;
        std::u16string given = answer.toStdU16String();
        const bool isYes = AskUser(question, text.toStdU16String(), given);
        answer = ToQt(given);
        return isYes;
    };
    owner.onWantsFile = [this]
    {
        const ComPtr<IQVElement> held = this;
        CKZFileDialog dialog(u"", GetOwnerWin());
        const QScopedValueRollback open(m_web->fileDialog, &dialog);
        return dialog.DoModal() ? ToQt(dialog.GetFileFullName()) : QString();
    };
    owner.onEscape = [this]
    {
        const ComPtr<IQVElement> held = this;
        const QScopedValueRollback passing(m_web->passesEscape, true);
        const QScopedValueRollback act(QVChanges::byUser, true);
        QKeyEvent escape(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
        // A script may claim an Escape that nobody has pressed. It counts only while the page has the focus,
        // since the key goes to the focused element.
        if (QVWindow* const window = QVNode::Of(*this).Window(); window && HasFocus())
            window->input.Key(true, QVKey::Escape, 0, &escape);
    };
    owner.onOpens = [this]() -> IQVWebPage*
    {
        const ComPtr<IQVElement> held = this;
        const ComPtr<IQVWebCtrl> opened = onOpens ? onOpens() : nullptr;
        if (!opened)
            return nullptr;
        opened->m_web->folder = m_web->folder; // an opened page has to share the store of its opener
        return opened->MakePage() ? opened->m_web->page : nullptr;
    };
    owner.onLink = [](const QString& link) { ShellExecuteW(link.toStdU16String()); };
    owner.onCloses = [this] { Fire(QVPageEvent::Closes); };
    for (const auto& [cookie, address] : std::exchange(m_web->cookies, {}))
        m_web->page->SetCookie(cookie, address);
    return true;
}

void IQVWebCtrl::Load(std::u16string_view address, QVCache cache)
{
    m_web->retry.Erase();
    // While the window is minimised, a page waits to be loaded, since each costs a process: by the time that
    // the window is back, many pages would have come and gone unseen.
    if (QVBeat::IsUnwatched() && !IsDestroyed())
    {
        m_web->postponedLoad = [this, address = std::u16string(address), cache] { Load(address, cache); };
        m_web->retry.SetTimeout(QVBeat::TimeToNext(QVBeat::unwatchedFrame));
    }
    else if (m_web->page || (!IsDestroyed() && MakePage()))
        m_web->page->Load(QUrl(ToQt(address)), cache);
}

// A page comes into sight and goes with what is painted, not with the control.
void IQVWebCtrl::SetSolid(bool solid)
{
    QVNode& node = QVNode::Of(*this);
    if (std::exchange(node.solid, solid) != solid)
        node.changes.NoteTurn();
}

void IQVWebCtrl::OnBegun()
{
    SetSolid(false);
    // The dialog asks for a file for the page before.
    if (m_web->fileDialog)
        m_web->fileDialog->Cancel();
    Fire(QVPageEvent::Begun);
}

void IQVWebCtrl::OnSeen(bool isOpaque)
{
    const ComPtr<IQVElement> held = this;
    const auto data = Make<IKZData>();
    data->Set("bOpaque", isOpaque);
    Fire(QVPageEvent::Ground, data);
    if (!IsDestroyed() && !QVNode::Of(*this).solid)
        OnLoaded(false, false);
}

void IQVWebCtrl::OnLoaded(bool hasFailed, bool isEmpty)
{
    if (!isEmpty)
        SetSolid(true);
    const auto data = Make<IKZData>();
    data->Set("bFailed", hasFailed);
    data->Set("bEmpty", isEmpty);
    Fire(QVEvent::PageLoaded, data);
}

std::u16string IQVWebCtrl::GetAddress() const
{
    return m_web->page ? m_web->page->Address().toString().toStdU16String() : std::u16string();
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
    cookie.setSecure(url.scheme() == u"https");
    if (m_web->page)
        m_web->page->SetCookie(cookie, url);
    else
        m_web->cookies.emplace_back(cookie, url);
    return true;
}

void IQVWebCtrl::RegisterScriptFunctions(const std::vector<std::u16string>& names, bool replace)
{
    QStringList& known = m_web->owner->functions;
    if (replace)
        known.clear();
    for (const auto& name : names)
        known.push_back(ToQt(name));
    if (m_web->page)
        m_web->page->MakeFunctions();
}

void IQVWebCtrl::SetScriptHost(IWebJSHost* host) { m_web->owner->host = host; }

uint32_t IQVWebCtrl::CallPageFunction(std::u16string_view name, const std::vector<std::u16string>& arguments,
                                      IWebJavaScriptCallback* callback)
{
    QStringList values;
    for (const auto& argument : arguments)
        values.push_back(ToQt(argument));
    const bool isTaken =
        m_web->page && m_web->page->CallFunction(ToQt(name), values, m_web->lastCall + 1, callback);
    return isTaken ? ++m_web->lastCall : 0;
}

bool IQVWebCtrl::Act(QVMessage& message)
{
    // The engine also passes on an Escape that the page has used, such as to close a list. An Escape for
    // which the page has no use comes by onEscape.
    if (message.number == QVMsg::KeyDown && message.key == QVKey::Escape && !m_web->passesEscape)
        return true;
    if (message.number != QVMsg::Cursor || !m_web->page)
        return IQVHosted::Act(message);
    message.cursor = CursorOf(m_web->page->Cursor());
    return true;
}

bool IQVWebCtrl::OnNativeEvent(QVNativeEvent& event)
{
    if (event.event->type() == QEvent::MouseButtonPress && m_web->page)
        m_web->page->ExpectLife();
    return IQVHosted::OnNativeEvent(event);
}

void IQVWebCtrl::OnDestroy()
{
    *m_web->owner = {};
    m_web->page = nullptr;
    m_web->retry.Erase();
    m_web->second.Erase();
    Host(nullptr);
    IQVHosted::OnDestroy();
}
