#include "Platform/Gui/Private/Window.h"

#include "Platform/Graphics/Private/QtRect.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/IQVText.h"
#include "Platform/Gui/Private/Desktop.h"
#include "Platform/Gui/Private/Painter.h"
#include "Platform/Gui/Private/Surface.h"

#include <QApplication>
#include <QScopedValueRollback>

#include <algorithm>
#include <cmath>

using namespace Util::QV::DPI;

namespace
{
QRect PixelsOf(const QRectF& units)
{
    const RECT whole{int32_t(std::floor(units.left())), int32_t(std::floor(units.top())),
                     int32_t(std::ceil(units.right())), int32_t(std::ceil(units.bottom()))};
    const RECT pixels = ScaleRECT(whole);
    return ToQt(pixels);
}

// A few rectangles that hold the area and do not meet: Qt paints faster inside a rectangle than inside any
// other shape. Without them, a storm of gifts takes a third more of the processor. Where there are too many,
// the area stays as it is.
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

// --- Screen

QVWindow& QVWindow::OnScreen() const
{
    QVWindow* const hosting = Root().Window();
    return hosting ? *hosting : Of(element);
}

Qt::WindowFlags QVWindow::Flags() const
{
    // A tip is on top from the start: if that changed later, the toolkit would give it a new window and
    // handle.
    if (kind == Kind::Tip)
        return Qt::ToolTip | Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint |
               Qt::WindowTransparentForInput | Qt::WindowDoesNotAcceptFocus;
    // The toolkit tells the desktop the owner of a tool or a dialog, but not that of a plain window.
    const Qt::WindowType type = kind == Kind::Popup ? Qt::Tool : owner ? Qt::Dialog : Qt::Window;
    return type | Qt::FramelessWindowHint;
}

QVSurface* QVWindow::Surface()
{
    if (&OnScreen() != this)
        return OnScreen().Surface();
    if (m_surface || element.IsDestroyed())
        return m_surface;
    const QVLook& look = Root().looks->In(0);
    m_isOpaque = look.background >> 24 == 255 && look.backgroundEnd >> 24 == 255 && !look.radius;
    m_surface = new QVSurface(*this, Flags());
    m_surface->setAttribute(Qt::WA_TranslucentBackground, !m_isOpaque);
    if (caption.empty())
        if (const auto title = Query<IQVText>(element.FindByName(u"title")))
            caption = title->GetText();
    m_surface->setWindowTitle(QStringView(caption).toString());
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
    if (!surface || element.IsDestroyed())
        return;
    // A pop-up without an owner would get lost behind the window that it was opened from.
    if (!owner && leaving != Leaving::Stays)
        SetOwner(MainWindow());
    // Menus and lists are opened to choose from at once.
    if (!IsShown())
        leaving == Leaving::Stays ? Root().changes.Note() : Root().changes.NoteArrival();
    m_inputLost.Erase();
    shown = &element;
    m_shownAt = ++s_showings;
    if (activate && kind != Kind::Tip)
        m_activatedAt = m_shownAt;
    if (kind == Kind::Standard)
        titleBar.ServeButtons();
    const RECT place = element.GetScreenRect();
    if (m_surface && !hasPlace && (owner || MainWindow()))
        element.Centre();
    else if (IsModal())
        MoveInsideScreen({place.left, place.top}, {place.left, place.top});
    surface->setAttribute(Qt::WA_ShowWithoutActivating, !activate || IsBlocked());
    if (surface->isVisible() && activate && !IsBlocked())
        surface->activateWindow();
    Present();
}

// The desktop minimises a window with its owner, and brings it back. We have to hide tips, which the desktop
// does not know, and windows that are shown while their owner is minimised.
void QVWindow::Present()
{
    if (!shown || !m_surface || &OnScreen() != this)
        return;
    const bool waits = HasMinimizedOwner();
    if (waits && kind == Kind::Tip)
        m_surface->hide();
    if (waits || m_surface->isVisible())
        return;
    const QVWindow* const under = ShownOwner();
    // Some window managers lift a modal window above its own pop-ups. So it loses that mark, and we keep the
    // input in the window by ourselves.
    for (const QVWindow* window = under; window && !IsModal() && kind != Kind::Tip;
         window = window->ShownOwner())
        if (window->IsModal())
            QVDesktop::UnmarkModal(*window->m_surface->windowHandle());
    // Without a caption the desktop would list the window by the program's file name.
    if (caption.empty() && under)
        m_surface->setWindowTitle(under->m_surface->windowTitle());
    m_surface->SetFlags(Flags());
    LimitSize();
    m_surface->Appear(under ? under->m_surface.data() : nullptr, IsModal() && !admits);
    if (IsBlocked())
        BringModalForward();
}

void QVWindow::ShowAt(POINT screen, bool activate)
{
    MoveInsideScreen(screen, {screen.x, screen.y});
    element.Show(activate);
}
void QVWindow::Hide()
{
    const ComPtr<IQVWin> held = std::exchange(shown, nullptr);
    if (!m_surface)
        return;
    if (held && kind != Kind::Tip && !QVChanges::byUser)
        QVInput::NoteGone(element.GetScreenRect());
    const bool hadInput = held && QApplication::activeWindow() == m_surface;
    m_surface->hide();
    // Otherwise the desktop would activate the owner, or another program's window.
    if (const QVWindow* const next = hadInput ? Predecessor() : nullptr)
        next->IsBlocked() ? BringModalForward() : next->m_surface->activateWindow();
}
bool QVWindow::IsShown() const { return !Root().hidden && OnScreen().shown; }

POINT QVWindow::ScreenOrigin() const
{
    if (m_surface)
        return {m_surface->x(), m_surface->y()};
    const RECT place = ScaleRECT(Root().place);
    return {place.left, place.top};
}
POINT QVWindow::ToScreen(QPointF point) const
{
    const POINT origin = ScreenOrigin();
    return {origin.x + int32_t(std::floor(point.x())), origin.y + int32_t(std::floor(point.y()))};
}

// The top left corner of a window that is too large stays in sight.
void QVWindow::MoveInsideScreen(POINT screen, QPoint over)
{
    const QRect area = QVDesktop::AreaAt(over);
    const QSize size = PixelSize();
    const QPoint place(std::max(area.left(), std::min(screen.x, area.right() + 1 - size.width())),
                       std::max(area.top(), std::min(screen.y, area.bottom() + 1 - size.height())));
    const ComPtr<IQVWin> held = &element;
    element.MoveToScreen(place.x(), place.y());
    // The element's place was rounded to units, which are coarser than pixels.
    if (m_surface)
        m_surface->move(place);
}

QSize QVWindow::PixelSize() const
{
    const SIZE size = Root().Size();
    return {std::max(1, ScaleX(size.cx)), std::max(1, ScaleY(size.cy))};
}

void QVWindow::LimitSize()
{
    if (!titleBar.IsSizable())
        return m_surface->setFixedSize(PixelSize());
    m_surface->setMaximumSize(QWIDGETSIZE_MAX, QWIDGETSIZE_MAX);
    m_surface->setMinimumSize(ScaleX(smallest.cx), ScaleY(smallest.cy));
}

// --- For the elements

void QVWindow::OnPlaced(const RECT& before)
{
    const RECT place = Root().place;
    if (m_surface && !m_followsSurface)
    {
        const QScopedValueRollback leads(m_leadsSurface, true);
        LimitSize();
        m_surface->setGeometry({QPoint(ScaleX(place.left), ScaleY(place.top)), PixelSize()});
    }
    if (before.left == place.left && before.top == place.top)
        return;
    QVMessage message{.number = QVMsg::Moved};
    Root().Tell(&element, message);
}

void QVWindow::OnSurfacePlaced()
{
    if (m_leadsSurface || !m_surface->isVisible())
        return;
    const RECT before = Root().place;
    const QRect now = m_surface->geometry();
    if (now == QRect(QPoint(ScaleX(before.left), ScaleY(before.top)), PixelSize()))
        return;
    const QScopedValueRollback follows(m_followsSurface, true);
    const POINT corner = UnscalePOINT({now.left(), now.top()});
    if (now.size() == PixelSize() || !titleBar.IsSizable())
        return element.SetPos(corner.x, corner.y);
    // Rounded up, so that the elements reach the last pixel.
    const auto units = [](int32_t pixels, int32_t dpi) { return (pixels * 96 + dpi - 1) / dpi; };
    element.SetRect({corner.x, corner.y, corner.x + units(now.width(), ScreenDpi().cx),
                     corner.y + units(now.height(), ScreenDpi().cy)});
}

void QVWindow::Update(const QRectF& area)
{
    const QRect pixels = PixelsOf(area);
    m_unpainted += pixels;
    if (m_surface)
        m_surface->update(pixels);
}

// Usually this is the picture on the screen: with a second one beside it, a storm of gifts takes a quarter
// more processor time.
QImage& QVWindow::Target()
{
    const QSize size = m_surface ? m_surface->size() : PixelSize();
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
    if (&node == &Root())
        LeaveStack();
}
