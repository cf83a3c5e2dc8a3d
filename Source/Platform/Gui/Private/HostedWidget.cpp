#include "Platform/Gui/Private/HostedWidget.h"

#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/Surface.h"
#include "Platform/Gui/Private/Window.h"
#include "Platform/Gui/StyleColour.h"

#include <QAbstractScrollArea>
#include <QApplication>
#include <QChildEvent>
#include <QInputMethod>
#include <QPainter>
#include <QScopedValueRollback>
#include <QWheelEvent>

using namespace Util::QV::DPI;

namespace
{
std::vector<QVHostedWidget*> all;
bool isComposing = false; // an input method is composing a word in one of them

bool IsSeen(const QVNode* node)
{
    while (node && !node->hidden)
        node = node->parent;
    return !node;
}
} // namespace

QVHostedWidget::QVHostedWidget(IQVElement& element, QWidget* widget)
    : m_element(element),
      m_widget(widget, std::mem_fn(&QObject::deleteLater)) // the widget may be in the middle of an event
{
    widget->setAttribute(Qt::WA_TransparentForMouseEvents);
    widget->setAttribute(Qt::WA_NoMousePropagation); // events that it does not use go to the elements
    widget->installEventFilter(this);
    for (QObject* const part : widget->children())
        part->installEventFilter(this);
    all.push_back(this);
}

QVHostedWidget::~QVHostedWidget()
{
    std::erase(all, this);
    m_signalReceiver = nullptr;
    m_widget->removeEventFilter(this);
    Place(nullptr);
}

// --- In the window

void QVHostedWidget::PlaceAll(QVSurface& surface)
{
    // To show or hide one widget may destroy another, so this goes through a copy.
    for (const QPointer<QVHostedWidget>& hosted :
         std::vector<QPointer<QVHostedWidget>>(all.begin(), all.end()))
    {
        const QVWindow* const window = hosted ? QVNode::Of(hosted->m_element).Window() : nullptr;
        const bool isHere = window && &window->OnScreen() == surface.Window();
        if (isHere || (hosted && hosted->m_widget->parent() == &surface))
            hosted->Place(isHere ? &surface : nullptr);
    }
}

void QVHostedWidget::Place(QVSurface* surface)
{
    const std::shared_ptr<QWidget> widget = m_widget;
    if (widget->parent() != surface)
    {
        GiveUpFocus();
        widget->setParent(surface);
    }
    if (!surface)
        return;
    Adapt();
    const RECT place = ScaleRECT(m_element.GetRectInWindow());
    const QPoint before = widget->pos();
    widget->move(QPoint(place.left, place.top) + Corner());
    if (QWidget* const page = widget->focusProxy())
    {
        // The toolkit takes a page with a background for opaque, and would paint nothing behind it, so not
        // even the element.
        page->setAttribute(Qt::WA_OpaquePaintEvent, false);
        // The engine opens lists and calendars at the place of its inner widget. That place changes only with
        // such an event.
        if (widget->pos() != before)
        {
            QMoveEvent moved(page->pos(), page->pos());
            QApplication::sendEvent(page, &moved);
        }
    }
    widget->setVisible(IsSeen(&QVNode::Of(m_element)));
    // The element may have got the focus before its widget was in the window.
    if (surface->focusWidget() == surface && m_element.HasFocus())
        widget->setFocus();
}

// Some input methods hand over their word when they are to commit it, others only when they are reset. A word
// that the user has given up must not be committed: the toolkit's side of ibus still has it.
void QVHostedWidget::FinishComposing()
{
    if (isComposing)
        QGuiApplication::inputMethod()->commit();
    QGuiApplication::inputMethod()->reset();
}

bool QVHostedWidget::eventFilter(QObject* part, QEvent* event)
{
    if (event->type() == QEvent::InputMethod)
        isComposing = !static_cast<QInputMethodEvent*>(event)->preeditString().isEmpty();
    // Input methods and pages keep their keys to themselves.
    if (event->type() == QEvent::InputMethod || event->type() == QEvent::KeyPress)
        QVInput::NoteKey();
    switch (event->type())
    {
    case QEvent::ChildAdded:
        if (part == m_widget.get())
            static_cast<QChildEvent*>(event)->child()->installEventFilter(this);
        return false;
    // Drop-down lists are windows, and paint themselves.
    case QEvent::Paint: return !m_isDrawing && !static_cast<QWidget*>(part)->isWindow();
    case QEvent::InputMethod:
    case QEvent::KeyPress:
    case QEvent::KeyRelease:
        if (const QVWindow* const window = QVNode::Of(m_element).Window(); window && window->IsBlocked())
            return true;
        // Elements get the keys of a text field first. A web page has its focus in an inner part, and passes
        // the keys that it does not use to the window.
        if (event->type() == QEvent::InputMethod || part != m_widget.get() || !m_widget->parent())
            return false;
        QApplication::sendEvent(m_widget->parent(), event);
        event->accept(); // or the toolkit would pass it to the parent once more
        return true;
    // A page names the tip of what is under the pointer, and the element shows as much of it as has room.
    case QEvent::ToolTipChange:
        if (part == m_widget.get())
            m_element.SetTooltip(m_widget->toolTip().left(1000).toStdU16String());
        return false;
    case QEvent::ToolTip: return true;
    default: return false;
    }
}

void QVHostedWidget::GiveUpFocus()
{
    QWidget* const surface = m_widget->parentWidget();
    if (surface && m_widget->isAncestorOf(surface->focusWidget()))
        surface->setFocus();
}

// --- Looks

void QVHostedWidget::Adapt()
{
    const QVNode& node = QVNode::Of(m_element);
    const QVLook& look = node.looks->In(node.state);
    const SIZE size = node.Size();
    m_widget->resize(ScaleX(size.cx - look.padding.left - look.padding.right),
                     ScaleY(size.cy - look.padding.top - look.padding.bottom));
    if (!wearsLooks || (m_font == look.font && m_colour == look.color))
        return;
    m_font = look.font;
    m_colour = look.color;
    const QColor text = QColor::fromRgba(look.color);
    QColor prompt = text;
    prompt.setAlphaF(text.alphaF() / 2);
    QPalette palette;
    palette.setColor(QPalette::Base, Qt::transparent);
    palette.setColor(QPalette::Text, text);
    palette.setColor(QPalette::PlaceholderText, prompt);
    palette.setColor(QPalette::Highlight, QColor::fromRgba(Util::QV::StyleColour(u"accent")));
    palette.setColor(QPalette::HighlightedText, Qt::white);
    m_widget->setPalette(palette);
    m_widget->setFont(look.Font());
}

QPoint QVHostedWidget::Corner() const
{
    const RECT& padding = QVNode::Of(m_element).looks->In(0).padding;
    return {ScaleX(padding.left), ScaleY(padding.top)};
}

void QVHostedWidget::Draw(QPainter& painter, QPoint corner)
{
    Adapt();
    const QScopedValueRollback drawing(m_isDrawing, true);
    m_widget->render(&painter, corner + Corner(), QRegion(), QWidget::DrawChildren);
}

// --- Events from the element

bool QVHostedWidget::Pass(const QVNativeEvent& event)
{
    switch (event.event->type())
    {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseMove:
        return PassMouse(static_cast<QMouseEvent&>(*event.event), event.position - Corner());
    case QEvent::Wheel: return PassWheel(static_cast<QWheelEvent&>(*event.event), event.position - Corner());
    case QEvent::KeyPress:
    case QEvent::KeyRelease: return PassKey(*event.event);
    case QEvent::FocusIn: m_widget->setFocus(static_cast<QFocusEvent*>(event.event)->reason()); return true;
    case QEvent::FocusOut: GiveUpFocus(); return true;
    default: return false;
    }
}

QWidget* QVHostedWidget::At(QPointF position) const
{
    // The toolkit's text fields take the pointer in their viewport, also what falls into their padding.
    if (const auto* const field = qobject_cast<QAbstractScrollArea*>(m_widget.get()))
        return field->viewport();
    QWidget* const child = m_widget->childAt(position.toPoint());
    return child ? child : m_widget.get();
}

bool QVHostedWidget::PassMouse(const QMouseEvent& event, QPointF position)
{
    const QPointer<QWidget> target = m_pressed ? m_pressed.data() : At(position);
    m_pressed = event.buttons() ? target : nullptr;
    QPointF place = target->mapFrom(&Widget(), position);
    if (event.type() != QEvent::MouseMove) // a click in the padding of a field means the nearest line
        place.setY(std::clamp(place.y(), 0.0, std::max(0.0, target->height() - 1.0)));
    QMouseEvent copy(event.type(), place, event.globalPosition(), event.button(), event.buttons(),
                     event.modifiers(), event.pointingDevice());
    copy.setTimestamp(event.timestamp()); // the toolkit recognises double clicks by it
    QApplication::sendEvent(target, &copy);
    return copy.isAccepted();
}

void QVHostedWidget::Leave()
{
    QWidget* const page = m_widget->focusProxy();
    QEvent leave(QEvent::Leave);
    QApplication::sendEvent(page ? page : m_widget.get(), &leave);
}

bool QVHostedWidget::PassWheel(const QWheelEvent& event, QPointF position)
{
    QWidget* const target = At(position);
    // With Ctrl the web engine would enlarge a page, whose frame keeps its size.
    QWheelEvent copy(target->mapFrom(&Widget(), position), event.globalPosition(), event.pixelDelta(),
                     event.angleDelta(), event.buttons(), event.modifiers() & ~Qt::ControlModifier,
                     event.phase(), event.inverted());
    QApplication::sendEvent(target, &copy);
    return copy.isAccepted();
}

bool QVHostedWidget::PassKey(QEvent& event)
{
    if (m_widget->focusProxy())
        return false; // a page gets its keys before the elements do
    event.accept();
    // QApplication::sendEvent would lead back to our filter.
    static_cast<QObject&>(*m_widget).event(&event);
    return event.isAccepted();
}

QVCursor QVHostedWidget::CursorAt(POINT screen) const
{
    const RECT place = m_element.GetScreenRect();
    return CursorOf(At(QPoint(screen.x - place.left, screen.y - place.top) - Corner())->cursor().shape());
}
