#include "Platform/Gui/Private/Window.h"

#include "Platform/Core/MessageLoop.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Private/Painter.h"
#include "Platform/Gui/Private/Surface.h"

#include <QApplication>
#include <QScopedValueRollback>
#include <QScreen>
#include <QWindow>

#include <algorithm>
#include <cmath>

namespace
{
// All that exist, in order of creation.
std::vector<QVWindow*> windows;
// The innermost last.
std::vector<QVWindow*> modalRuns;

Qt::WindowFlags FlagsOf(QVWindow::Kind kind)
{
    switch (kind)
    {
    case QVWindow::Kind::Standard: return Qt::Window | Qt::FramelessWindowHint;
    case QVWindow::Kind::Popup: return Qt::Tool | Qt::FramelessWindowHint;
    case QVWindow::Kind::Tip:
        return Qt::ToolTip | Qt::FramelessWindowHint | Qt::WindowTransparentForInput |
               Qt::WindowDoesNotAcceptFocus;
    }
    return {};
}

QRect PixelsOf(const QRectF& units)
{
    const RECT whole{int32_t(std::floor(units.left())), int32_t(std::floor(units.top())),
                     int32_t(std::ceil(units.right())), int32_t(std::ceil(units.bottom()))};
    const RECT pixels = Util::QV::DPI::ScaleRECT(whole);
    return {pixels.left, pixels.top, pixels.Width(), pixels.Height()};
}

// A few rectangles that hold the area and do not meet: Qt paints much faster inside a rectangle than inside
// any other shape. Where there are too many, the area stays as it is.
std::vector<QRegion> Patches(const QRegion& area)
{
    constexpr size_t most = 32;
    std::vector<QRect> patches;
    for (QRect patch : area)
    {
        const auto touches = [&](const QRect& other)
        { return patch.adjusted(-1, -1, 1, 1).intersects(other); };
        for (auto found = std::ranges::find_if(patches, touches); found != patches.end();
             found = std::ranges::find_if(patches, touches))
        {
            patch |= *found;
            patches.erase(found);
        }
        patches.push_back(patch);
        if (patches.size() > most)
            return {area};
    }
    return {patches.begin(), patches.end()};
}
} // namespace

QVWindow::QVWindow(IQVWin& element) : element(element) { windows.push_back(this); }
QVWindow::~QVWindow()
{
    std::erase(windows, this);
    if (m_surface)
        m_surface->LetGo();
}

// --- Screen

QVWindow& QVWindow::OnScreen() const { return *Root().Window(); }

QVSurface* QVWindow::Surface()
{
    if (&OnScreen() != this)
        return OnScreen().Surface();
    if (m_surface || element.IsDestroyed())
        return m_surface;
    const QVLook& look = Root().looks->In(0);
    m_isOpaque = look.background >> 24 == 255 && look.backgroundEnd >> 24 == 255 && !look.radius;
    m_surface = new QVSurface(*this, FlagsOf(kind));
    m_surface->setAttribute(Qt::WA_TranslucentBackground, !m_isOpaque);
    m_surface->setWindowTitle(QString::fromStdU16String(caption));
    OnPlaced(Root().place);
    return m_surface;
}

HWND QVWindow::Handle()
{
    QVSurface* const surface = Surface();
    return surface ? HWND(surface->winId()) : nullptr;
}

void QVWindow::Show(bool activate)
{
    QVSurface* const surface = Surface();
    if (!surface)
        return;
    shown = &element;
    if (kind == Kind::Standard)
        ServeButtons();
    surface->setAttribute(Qt::WA_ShowWithoutActivating, !activate);
    surface->winId();
    if (QVSurface* const ownerSurface = owner ? owner->Surface() : nullptr;
        ownerSurface && ownerSurface->windowHandle())
        surface->windowHandle()->setTransientParent(ownerSurface->windowHandle());
    surface->show();
    if (activate)
        surface->activateWindow();
}
void QVWindow::ShowAt(POINT screen, bool activate)
{
    if (const QScreen* const display = QGuiApplication::primaryScreen())
    {
        const QRect room = display->availableGeometry();
        const RECT now = element.GetScreenRect();
        screen.x = std::max(room.left(), std::min(screen.x, room.right() + 1 - now.Width()));
        screen.y = std::max(room.top(), std::min(screen.y, room.bottom() + 1 - now.Height()));
    }
    element.MoveToScreen(screen.x, screen.y);
    element.Show(activate);
}
void QVWindow::Hide()
{
    const ComPtr<IQVWin> held = std::exchange(shown, nullptr);
    if (m_surface)
        m_surface->hide();
}
bool QVWindow::IsShown() const
{
    const QVWindow& screen = OnScreen();
    return !Root().hidden && screen.m_surface && screen.m_surface->isVisible();
}

POINT QVWindow::ScreenOrigin() const
{
    if (m_surface)
        return {m_surface->x(), m_surface->y()};
    const RECT place = Util::QV::DPI::ScaleRECT(Root().place);
    return {place.left, place.top};
}
POINT QVWindow::ToScreen(QPointF point) const
{
    const POINT origin = ScreenOrigin();
    return {origin.x + int32_t(std::floor(point.x())), origin.y + int32_t(std::floor(point.y()))};
}

bool QVWindow::IsCaption(POINT screen) const
{
    const POINT origin = ScreenOrigin();
    return screen.y >= origin.y && screen.y < origin.y + Util::QV::DPI::ScaleY(captionHeight);
}

Qt::Edges QVWindow::EdgesAt(POINT screen) const
{
    if (!m_isSizable || element.IsMaximized())
        return {};
    constexpr int32_t width = 5;
    const RECT place = element.GetScreenRect();
    const int32_t edge = Util::QV::DPI::ScaleX(width);
    return (screen.x < place.left + edge ? Qt::LeftEdge : Qt::Edges()) |
           (screen.x >= place.right - edge ? Qt::RightEdge : Qt::Edges()) |
           (screen.y < place.top + edge ? Qt::TopEdge : Qt::Edges()) |
           (screen.y >= place.bottom - edge ? Qt::BottomEdge : Qt::Edges());
}

// The buttons of a title bar work by themselves. What can be maximised can be sized as well.
void QVWindow::ServeButtons()
{
    const auto serve = [this](std::u16string_view name, auto press)
    {
        if (const auto button = element.FindByName(name))
            m_buttons.On(button, QVEvent::Click, press);
    };
    serve(u"closebutton", [this] { element.Close(); });
    serve(u"minimizebutton", [this] { element.Minimize(); });
    serve(u"maximizebutton", [this] { element.IsMaximized() ? element.Restore() : element.Maximize(); });
    m_isSizable = element.FindByName(u"maximizebutton");
}

// --- For the elements

void QVWindow::OnPlaced(const RECT& before)
{
    const RECT place = Util::QV::DPI::ScaleRECT(Root().place);
    if (m_surface && !m_followsSurface)
        m_surface->setGeometry(place.left, place.top, std::max(1, place.Width()),
                               std::max(1, place.Height()));
    if (before.left == Root().place.left && before.top == Root().place.top)
        return;
    QVMessage message{.number = QVMsg::Moved};
    Root().Tell(&element, message);
}

void QVWindow::OnSurfacePlaced()
{
    const RECT expected = Util::QV::DPI::ScaleRECT(Root().place);
    const QRect now = m_surface->geometry();
    if (now == QRect(expected.left, expected.top, expected.Width(), expected.Height()) || !IsShown())
        return;
    const QScopedValueRollback follows(m_followsSurface, true);
    element.SetRect({Util::QV::DPI::UnscaleX(now.left()), Util::QV::DPI::UnscaleY(now.top()),
                     Util::QV::DPI::UnscaleX(now.left() + now.width()),
                     Util::QV::DPI::UnscaleY(now.top() + now.height())});
}

void QVWindow::Update(const QRectF& area)
{
    const QRect pixels = PixelsOf(area);
    m_unpainted += pixels;
    if (m_surface)
        m_surface->update(pixels);
}

// A second picture beside that of the screen would only cost memory and time.
QImage& QVWindow::Target()
{
    const RECT place = Util::QV::DPI::ScaleRECT(Root().place);
    const QSize size(std::max(1, place.Width()), std::max(1, place.Height()));
    QImage* const onScreen = m_surface ? m_surface->Pixels() : nullptr;
    if (onScreen && onScreen->size() == size)
        m_picture = QImage();
    else if (m_picture.size() != size)
        m_picture = QImage(size, m_isOpaque ? QImage::Format_RGB32 : QImage::Format_ARGB32_Premultiplied);
    QImage& target = m_picture.isNull() ? *onScreen : m_picture;
    if (std::exchange(m_painted, target.constBits()) != target.constBits())
        m_unpainted = target.rect();
    return target;
}

const QImage& QVWindow::Paint(QRegion area)
{
    QImage& target = Target();
    m_unpainted -= area;
    for (const QRegion& patch : Patches(area & target.rect()))
    {
        QVPainter painter(target, patch);
        if (!m_isOpaque)
            painter.Clear();
        Root().Paint(painter, {});
    }
    return target;
}

const QImage& QVWindow::Picture()
{
    Target();
    return Paint(m_unpainted);
}

void QVWindow::Forget(const QVNode& node)
{
    input.Forget(node);
    if (&node != &Root())
        return;
    for (const auto& window : std::exchange(owned, {}))
        window->Destroy();
    if (owner)
        std::erase_if(owner->owned, [&](auto& window) { return window.Get() == &element; });
    owner = nullptr;
    Hide();
    if (!modalRuns.empty() && modalRuns.back() == this)
        Util::Misc::GetMainThreadLoop()->Quit();
}

// --- Other windows

bool QVWindow::IsOwnedBy(const QVWindow& other) const
{
    const QVWindow* window = this;
    while (window && window != &other)
        window = window->owner;
    return window;
}

bool QVWindow::IsBlocked() const
{
    return !modalRuns.empty() && !IsOwnedBy(*modalRuns.back()) && kind != Kind::Tip;
}

void QVWindow::TellPopups(const QVWindow* pressed, POINT screen)
{
    std::vector<ComPtr<IQVWin>> popups;
    for (const QVWindow* window : windows)
        if (window->IsShown() && !pressed->IsOwnedBy(*window) &&
            (window->kind == Kind::Popup || window->leaving != Leaving::Stays))
            popups.push_back(&window->element);
    for (const auto& popup : popups)
    {
        QVMessage message{.number = QVMsg::LeftDown, .point = screen};
        QVNode::Of(*popup).Tell(popup, message);
        if (!popup->IsDestroyed() && Of(*popup).leaving != Leaving::Stays)
            Of(*popup).HidePopup();
    }
}

void QVWindow::OnDeactivated()
{
    const auto* const active = dynamic_cast<QVSurface*>(QApplication::activeWindow());
    if (leaving != Leaving::Stays && IsShown() && !(active && active->Window()->IsOwnedBy(*this)))
        HidePopup();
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
    if (leaving == Leaving::Closes)
        element.Close();
}

int32_t QVWindow::RunModal()
{
    AsyncTask::MessageLoop* const loop = Util::Misc::GetMainThreadLoop();
    if (!loop || element.IsDestroyed())
        return 0;
    const ComPtr<IQVWin> held = &element;
    modalRuns.push_back(this);
    while (!element.IsDestroyed())
        loop->Run();
    std::erase(modalRuns, this);
    // A run below may have ended meanwhile, and could not leave the loop.
    if (!modalRuns.empty() && modalRuns.back()->element.IsDestroyed())
        loop->Quit();
    return result;
}

bool QVWindow::IsModal() const { return std::ranges::find(modalRuns, this) != modalRuns.end(); }
