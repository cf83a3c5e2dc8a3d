#include "Platform/Gui/Private/Surface.h"

#include "Platform/Gui/Keys.h"
#include "Platform/Gui/Private/Desktop.h"
#include "Platform/Gui/Private/HostedWidget.h"
#include "Platform/Gui/Private/Window.h"

#include <QBackingStore>
#include <QBitmap>
#include <QKeyEvent>
#include <QPainter>
#include <QScopedValueRollback>
#include <QWindow>

namespace
{
uint32_t FlagsOf(Qt::MouseButtons buttons, Qt::KeyboardModifiers modifiers)
{
    return (buttons & Qt::LeftButton ? QVMessage::LeftButton : 0) |
           (buttons & Qt::RightButton ? QVMessage::RightButton : 0) |
           (modifiers & Qt::ShiftModifier ? QVMessage::Shift : 0) |
           (modifiers & Qt::ControlModifier ? QVMessage::Ctrl : 0);
}

// 0 for the middle button, and for those at the side.
uint32_t ButtonOf(const QMouseEvent& event) { return FlagsOf(event.button(), {}); }

uint32_t WindowsKey(const QKeyEvent& event)
{
    constexpr std::pair<int, uint32_t> keys[] = {{Qt::Key_Backspace, QVKey::Backspace},
                                                 {Qt::Key_Tab, QVKey::Tab},
                                                 {Qt::Key_Backtab, QVKey::Tab},
                                                 {Qt::Key_Return, QVKey::Return},
                                                 {Qt::Key_Enter, QVKey::Return},
                                                 {Qt::Key_Shift, QVKey::Shift},
                                                 {Qt::Key_Control, QVKey::Control},
                                                 {Qt::Key_Alt, QVKey::Alt},
                                                 {Qt::Key_Escape, QVKey::Escape},
                                                 {Qt::Key_PageUp, QVKey::PageUp},
                                                 {Qt::Key_PageDown, QVKey::PageDown},
                                                 {Qt::Key_End, QVKey::End},
                                                 {Qt::Key_Home, QVKey::Home},
                                                 {Qt::Key_Left, QVKey::Left},
                                                 {Qt::Key_Up, QVKey::Up},
                                                 {Qt::Key_Right, QVKey::Right},
                                                 {Qt::Key_Down, QVKey::Down},
                                                 {Qt::Key_Delete, QVKey::Delete},
                                                 {Qt::Key_Insert, QVKey::Insert}};
    for (const auto& [key, code] : keys)
        if (key == event.key())
            return code;
    if (event.key() >= Qt::Key_F1 && event.key() <= Qt::Key_F24)
        return QVKey::F1 + uint32_t(event.key() - Qt::Key_F1);
    // Letters, digits and the space have the same codes in the toolkit and in Windows.
    return event.key() <= Qt::Key_Z ? uint32_t(event.key()) : 0;
}

constexpr std::pair<QVCursor, Qt::CursorShape> cursors[] = {{QVCursor::Arrow, Qt::ArrowCursor},
                                                            {QVCursor::Hand, Qt::PointingHandCursor},
                                                            {QVCursor::Text, Qt::IBeamCursor},
                                                            {QVCursor::SizeVertical, Qt::SizeVerCursor},
                                                            {QVCursor::SizeHorizontal, Qt::SizeHorCursor},
                                                            {QVCursor::SizeFalling, Qt::SizeFDiagCursor},
                                                            {QVCursor::SizeRising, Qt::SizeBDiagCursor},
                                                            {QVCursor::Move, Qt::SizeAllCursor}};
} // namespace

Qt::CursorShape ShapeOf(QVCursor cursor)
{
    const auto found = std::ranges::find(cursors, cursor, &std::pair<QVCursor, Qt::CursorShape>::first);
    return found == std::end(cursors) ? Qt::ArrowCursor : found->second;
}

QVCursor CursorOf(Qt::CursorShape shape)
{
    const auto found = std::ranges::find(cursors, shape, &std::pair<QVCursor, Qt::CursorShape>::second);
    return found == std::end(cursors) ? QVCursor::Arrow : found->first;
}

QVSurface::QVSurface(QVWindow& window, Qt::WindowFlags flags) : QWidget(nullptr, flags), m_window(&window)
{
    setMouseTracking(true);
    setAcceptDrops(true);
    setFocus(); // or the toolkit would choose a field when the window comes forward
    setAttribute(Qt::WA_OpaquePaintEvent);
}

void QVSurface::LetGo()
{
    m_window = nullptr;
    QVHostedWidget::PlaceAll(*this); // takes the fields out, as they may outlive the window
    hide();
    deleteLater();
}

void QVSurface::SetFlags(Qt::WindowFlags flags)
{
    if (flags == windowFlags())
        return;
    overrideWindowFlags(flags);
    if (windowHandle())
        windowHandle()->setFlags(flags);
}

void QVSurface::Appear(QVSurface* owner, bool isModal)
{
    winId();
    windowHandle()->setTransientParent(owner ? owner->windowHandle() : nullptr);
    if (isModal)
        QVDesktop::MarkModal(*windowHandle());
    if (!m_shape && testAttribute(Qt::WA_TranslucentBackground) && !QVDesktop::BlendsWindows())
        m_shape.emplace();
    // The window may have been hidden while it was minimised with its owner.
    if (isMinimized())
        setWindowState(windowState() & ~Qt::WindowMinimized);
    show();
    if (!testAttribute(Qt::WA_ShowWithoutActivating))
        activateWindow();
}

void QVSurface::BeginDrag(Qt::Edges edges)
{
    m_isDragged = edges ? windowHandle()->startSystemResize(edges) : windowHandle()->startSystemMove();
    // The desktop does not tell us when the button is released.
    if (m_isDragged)
        m_window->input.Abandon();
}

bool QVSurface::event(QEvent* event)
{
    // The handlers below need the window.
    if (!m_window)
        return QObject::event(event); // NOLINT(bugprone-parent-virtual-call)
    // A handler may close the window.
    const ComPtr<IQVWin> held = &m_window->element;
    const QEvent::Type type = event->type();
    const bool isAct = type == QEvent::MouseButtonPress || type == QEvent::MouseButtonDblClick ||
                       type == QEvent::MouseButtonRelease || type == QEvent::KeyPress;
    const QScopedValueRollback act(QVChanges::byUser, isAct);
    if (type == QEvent::MouseButtonRelease && std::exchange(m_isDragged, false))
        QVDesktop::CancelDrag(*windowHandle());
    if ((event->isInputEvent() || type == QEvent::InputMethod) && m_window->IsBlocked())
        return OnBlockedInput(*event), true;
    if (type == QEvent::UpdateRequest)
        QVHostedWidget::PlaceAll(*this);
    if (type == QEvent::Show)
        windowHandle()->installEventFilter(this);
    if (type == QEvent::WindowActivate || type == QEvent::WindowDeactivate)
        m_window->input.ShowFocus(type == QEvent::WindowActivate);
    if (type == QEvent::WindowActivate)
        m_window->OnActivated();
    else if (type == QEvent::WindowDeactivate)
        m_window->OnDeactivated();
    else if (type == QEvent::WindowStateChange)
        m_window->OnStateChanged();
    return QWidget::event(event);
}

// Usually an update request places the widgets. A frame that the display asks for, such as a window's first
// one, comes without such a request.
bool QVSurface::eventFilter(QObject*, QEvent* event)
{
    if (event->type() == QEvent::Expose)
        QVHostedWidget::PlaceAll(*this);
    return false;
}

void QVSurface::OnBlockedInput(const QEvent& event)
{
    m_window->input.Abandon();
    unsetCursor();
    if (event.type() != QEvent::MouseButtonPress && event.type() != QEvent::MouseButtonDblClick)
        return;
    const QPoint screen = static_cast<const QMouseEvent&>(event).globalPosition().toPoint();
    QVWindow::TellPopups(m_window, {screen.x(), screen.y()});
    QVWindow::BringModalForward();
}

QImage* QVSurface::Pixels() const
{
    QPaintDevice* const device = backingStore() ? backingStore()->paintDevice() : nullptr;
    const bool isPicture = device && device->devType() == QInternal::Image && device->depth() == 32;
    return isPicture ? static_cast<QImage*>(device) : nullptr;
}

void QVSurface::paintEvent(QPaintEvent* event)
{
    const QImage& picture = m_window->Paint(event->region());
    if (&picture != Pixels())
        QPainter(this).drawImage(0, 0, picture);
    if (m_shape)
        Shape(picture, event->region());
}

// Only the desktop's window gets the mask: with a mask on the widget, nothing new would be painted outside
// it.
void QVSurface::Shape(const QImage& picture, const QRegion& painted)
{
    QRegion shape = (*m_shape - painted) & rect();
    for (const QRect& part : painted)
        shape += QRegion(QBitmap::fromImage(picture.copy(part).createAlphaMask())).translated(part.topLeft());
    m_shape = shape;
    // An empty mask would be none at all.
    const QRegion mask = shape.isEmpty() ? QRegion(-1, -1, 1, 1) : shape;
    if (mask != windowHandle()->mask())
        windowHandle()->setMask(mask);
}

// The user or the system moved or sized the window.
void QVSurface::resizeEvent(QResizeEvent*) { m_window->OnSurfacePlaced(); }
void QVSurface::moveEvent(QMoveEvent*) { m_window->OnSurfacePlaced(); }
void QVSurface::closeEvent(QCloseEvent* event)
{
    event->ignore();
    m_window->element.Close();
}

void QVSurface::mouseMoveEvent(QMouseEvent* event)
{
    m_window->input.Move(event->position(), FlagsOf(event->buttons(), event->modifiers()), event);
    setCursor(ShapeOf(m_window->input.Cursor()));
}
void QVSurface::mousePressEvent(QMouseEvent* event)
{
    const QPoint screen = event->globalPosition().toPoint();
    const ComPtr<IQVElement> seen = m_window->input.HitTest(event->position());
    const RECT place = seen->GetScreenRect();
    QVHostedWidget::FinishComposing(); // the press may send the text
    // The last word may close what was pressed, such as the list of names.
    if (m_window->input.HitTest(event->position()) != seen)
        QVInput::NoteGone(place);
    // What is open at the second half of a double click has come since the first one, and the desktop may not
    // show it yet.
    if (event->type() != QEvent::MouseButtonDblClick)
        QVWindow::TellPopups(m_window, {screen.x(), screen.y()});
    m_window->input.Press(ButtonOf(*event), event->position(), FlagsOf(event->buttons(), event->modifiers()),
                          event);
}
void QVSurface::mouseReleaseEvent(QMouseEvent* event)
{
    m_window->input.Release(ButtonOf(*event), event->position(),
                            FlagsOf(event->buttons(), event->modifiers()), event);
}
void QVSurface::wheelEvent(QWheelEvent* event)
{
    m_window->input.Wheel(event->angleDelta().y(), event->position(),
                          FlagsOf(event->buttons(), event->modifiers()), event);
}
void QVSurface::leaveEvent(QEvent*) { m_window->input.Leave(); }

// A drag that is refused at the window's edge would not be offered to the elements further in.
void QVSurface::dragEnterEvent(QDragEnterEvent* event) { event->accept(); }
void QVSurface::dragMoveEvent(QDragMoveEvent* event) { dropEvent(event); }
void QVSurface::dragLeaveEvent(QDragLeaveEvent* event) { m_window->input.Drag(event, std::nullopt); }
void QVSurface::dropEvent(QDropEvent* event)
{
    event->setAccepted(!m_window->IsBlocked() && m_window->input.Drag(event, event->position()));
}

void QVSurface::keyPressEvent(QKeyEvent* event)
{
    if (m_window->input.Key(true, WindowsKey(*event), FlagsOf({}, event->modifiers()), event))
        return;
    // The key that opened a box may still be held, and must not answer it.
    const int key = event->key();
    if ((key == Qt::Key_Return || key == Qt::Key_Enter) && !event->isAutoRepeat())
        m_window->input.PressDefault();
}
void QVSurface::keyReleaseEvent(QKeyEvent* event)
{
    m_window->input.Key(false, WindowsKey(*event), FlagsOf({}, event->modifiers()), event);
}

bool QVSurface::focusNextPrevChild(bool next) { return m_window && m_window->input.MoveFocus(next); }
