#include "Platform/Gui/Private/Window.h"

#include "Platform/Core/MessageLoop.h"
#include "Platform/Gui/Private/HostedWidget.h"
#include "Platform/Gui/Private/Surface.h"

#include <QApplication>
#include <QScopedValueRollback>

#include <algorithm>

namespace
{
std::vector<QVWindow*> windows;
// The windows that run modally, the innermost last.
std::vector<QVWindow*> modalRuns;

// The modal window that has the input. Hidden ones do not count, since nobody could close them.
QVWindow* FrontModal()
{
    const auto found = std::find_if(modalRuns.rbegin(), modalRuns.rend(), std::mem_fn(&QVWindow::IsShown));
    return found == modalRuns.rend() ? nullptr : *found;
}

// The shown windows that fit. They are held, since what is done to one may destroy another.
template <class Fits>
std::vector<ComPtr<IQVWin>> Shown(Fits fits)
{
    std::vector<ComPtr<IQVWin>> found;
    for (const QVWindow* window : windows)
        if (window->IsShown() && fits(*window))
            found.push_back(&window->element);
    return found;
}
} // namespace

QVWindow::QVWindow(IQVWin& element) : element(element) { windows.push_back(this); }
QVWindow::~QVWindow()
{
    std::erase(windows, this);
    if (m_surface)
        m_surface->LetGo();
}
const std::vector<QVWindow*>& QVWindow::All() { return windows; }

// --- Owners

void QVWindow::SetOwner(QVWindow* newOwner)
{
    if (newOwner && (element.IsDestroyed() || newOwner->element.IsDestroyed() || newOwner->IsOwnedBy(*this)))
        newOwner = nullptr;
    if (newOwner == owner)
        return;
    const ComPtr<IQVWin> held = &element;
    if (owner)
        std::erase_if(owner->owned, [this](auto& window) { return window.Get() == &element; });
    owner = newOwner;
    if (owner)
        owner->owned.push_back(&element);
    // The desktop reads the owner of a window only when the window appears, so it is shown anew.
    if (shown && m_surface)
    {
        m_surface->hide();
        Present();
    }
}

QVWindow* QVWindow::HostOrOwner() const { return &OnScreen() != this ? &OnScreen() : owner; }

bool QVWindow::IsOwnedBy(const QVWindow& other) const
{
    const QVWindow* window = this;
    while (window && window != &other)
        window = window->HostOrOwner();
    return window;
}

QVWindow* QVWindow::ShownOwner() const
{
    QVWindow* window = HostOrOwner();
    while (window && !(window->m_surface && window->m_surface->isVisible() && window->kind != Kind::Tip))
        window = window->HostOrOwner();
    return window;
}

// The window that gets the input after this one. Without an owner, the choice is left to the desktop.
QVWindow* QVWindow::Predecessor() const
{
    QVWindow* last = ShownOwner();
    for (QVWindow* window : windows)
        if (last && window->m_activatedAt > last->m_activatedAt && window->m_surface &&
            window->m_surface->isVisible() && !window->IsMinimized() && !window->IsOwnedBy(*this))
            last = window;
    return last;
}

bool QVWindow::HasMinimizedOwner() const
{
    const QVWindow* const window = ShownOwner();
    return window && window->IsMinimized();
}

bool QVWindow::IsMinimized() const { return (m_surface && m_surface->isMinimized()) || HasMinimizedOwner(); }

QVWindow* QVWindow::MainWindow() const
{
    const auto isMain = [this](const QVWindow* window)
    { return window != this && window->shown && window->kind == Kind::Standard && !window->HostOrOwner(); };
    const auto found = std::ranges::find_if(windows, isMain);
    return found == windows.end() ? nullptr : *found;
}

void QVWindow::OnStateChanged()
{
    for (const auto& window : Shown([this](const QVWindow& window) { return window.IsOwnedBy(*this); }))
    {
        Of(*window).titleBar.ShowState();
        Of(*window).Present();
    }
}

void QVWindow::LeaveStack()
{
    Hide();
    for (const auto& window : std::exchange(owned, {}))
        window->Destroy();
    SetOwner(nullptr);
    if (!modalRuns.empty() && modalRuns.back() == this)
        Util::Misc::GetMainThreadLoop()->Quit();
}

// --- Pop-ups

void QVWindow::TellPopups(const QVWindow* pressed, POINT screen)
{
    const auto hears = [=](const QVWindow& window)
    {
        return (window.kind == Kind::Popup || window.leaving != Leaving::Stays) &&
               !pressed->IsOwnedBy(window) && !(pressed->IsBlocked() && window.IsBlocked());
    };
    for (const auto& popup : Shown(hears))
    {
        QVMessage message{.number = QVMsg::LeftDown, .point = screen};
        QVNode::Of(*popup).Tell(popup, message);
        if (!popup->IsDestroyed() && Of(*popup).leaving != Leaving::Stays)
            Of(*popup).HidePopup();
    }
}

void QVWindow::OnActivated()
{
    if (IsBlocked())
        BringModalForward();
    else
        m_activatedAt = ++s_showings;
}

// On a busy machine, the input goes back and forth before it stays in the window that was opened last: window
// manager and toolkit answer late. So what counts is who has it in the end.
void QVWindow::OnDeactivated()
{
    constexpr uint64_t longestWay = 300;
    if (IsShown())
        m_inputLost.SetTimeout(longestWay);
}

// A user who leaves a menu has also left the pop-up from which it was opened.
void QVWindow::LeavePopups()
{
    const auto* const surface = dynamic_cast<QVSurface*>(QApplication::activeWindow());
    const auto isLeft = [&](const QVWindow& window)
    {
        const auto keeps = [&](const QVWindow* other) { return other && other->IsOwnedBy(window); };
        return window.leaving != Leaving::Stays && IsOwnedBy(window) &&
               !keeps(surface ? surface->Window() : nullptr) && !(window.IsBlocked() && keeps(FrontModal()));
    };
    for (const auto& popup : Shown(isLeft))
        if (popup->IsShown())
            Of(*popup).HidePopup();
}

void QVWindow::HidePopup()
{
    const ComPtr<IQVWin> held = &element;
    const auto answer = Make<IKZData>();
    element.Fire(QVEvent::PopupHiding, answer);
    if (answer->GetNumber<int32_t>("bCancelHide") || element.IsDestroyed())
        return;
    element.Hide();
    element.Fire(QVEvent::PopupHidden);
    if (leaving == Leaving::Closes || IsModal())
        element.Close();
}

// --- Modal runs

int32_t QVWindow::RunModal()
{
    AsyncTask::MessageLoop* const loop = Util::Misc::GetMainThreadLoop();
    if (!loop || element.IsDestroyed())
        return 0;
    const ComPtr<IQVWin> held = &element;
    QVHostedWidget::FinishComposing(); // fields of the other windows take no more text from here on
    // Without an owner, the modal window could get lost behind the windows that wait for it.
    if (!owner)
        SetOwner(MainWindow());
    modalRuns.push_back(this);
    const QScopedValueRollback otherActs(QVChanges::byUser, false);
    m_modalSince = s_showings;
    if (!loop->HasEnded())
        element.Show();
    while (!element.IsDestroyed() && !loop->HasEnded())
        loop->Run();
    std::erase(modalRuns, this);
    element.Destroy();
    // The run below this one may have ended meanwhile, but could not leave the loop before this one did.
    if (!modalRuns.empty() && modalRuns.back()->element.IsDestroyed())
        loop->Quit();
    return result;
}

bool QVWindow::IsModal() const { return std::ranges::find(modalRuns, this) != modalRuns.end(); }

bool QVWindow::IsBlocked() const
{
    const QVWindow* const modal = FrontModal();
    return modal && !IsOwnedBy(*modal) && kind != Kind::Tip && !IsAdmittedBy(*modal);
}

bool QVWindow::IsAdmittedBy(const QVWindow& modal) const
{
    return modal.admits && m_shownAt > modal.m_modalSince && !modal.IsOwnedBy(OnScreen());
}

void QVWindow::BringModalForward()
{
    const QVWindow* const modal = FrontModal();
    if (!modal || !modal->m_surface || !modal->m_surface->isVisible() || modal->HasMinimizedOwner())
        return;
    modal->m_surface->raise();
    modal->m_surface->activateWindow();
}
