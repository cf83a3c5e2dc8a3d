#include "Platform/Gui/Private/HostedWidget.h"

#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/Values.h"

#include <QApplication>
#include <QInputMethod>
#include <QPainter>
#include <QWheelEvent>

using namespace Util::QV::DPI;

QVHostedWidget::QVHostedWidget(IQVElement& element, QWidget* widget)
    : m_element(element),
      m_widget(widget, std::mem_fn(&QObject::deleteLater)) // its own event may be the reason
{
    // The toolkit closes any list that is open when a plain window comes, even one that nobody sees.
    widget->setWindowFlags(Qt::ToolTip);
    widget->setAttribute(Qt::WA_DontShowOnScreen);
    widget->setAttribute(Qt::WA_TranslucentBackground);
    widget->setAttribute(Qt::WA_QuitOnClose, false);
    widget->installEventFilter(this);
    widget->show(); // a hidden one would not say that it wants to be painted
}

QVHostedWidget::~QVHostedWidget()
{
    m_ear = nullptr;
    m_widget->removeEventFilter(this);
    m_widget->hide();
}

bool QVHostedWidget::eventFilter(QObject*, QEvent* event)
{
    if (event->type() != QEvent::UpdateRequest)
        return false;
    // At times the window system tells it that it is not on the screen. It would then leave this request
    // undone, and never make another.
    m_widget->setAttribute(Qt::WA_Mapped);
    m_element.Redraw();
    return false;
}

void QVHostedWidget::Adapt()
{
    const QVNode& node = QVNode::Of(m_element);
    const QVLook& look = node.looks->In(node.state);
    const SIZE size = node.Size();
    // One that has ever been without a size no longer says that it wants to be painted.
    m_widget->resize(std::max(1, ScaleX(size.cx - look.padding.left - look.padding.right)),
                     std::max(1, ScaleY(size.cy - look.padding.top - look.padding.bottom)));
    if (m_font == look.font && m_colour == look.color)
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
    palette.setColor(QPalette::Highlight, QColor::fromRgba(QVValues::Colour(u"accent").value_or(0xFF3399FF)));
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
    m_widget->render(&painter, corner + Corner(), QRegion(), QWidget::DrawChildren);
}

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
    case QEvent::KeyRelease:
    case QEvent::InputMethod:
    case QEvent::FocusIn:
    case QEvent::FocusOut: return PassKeys(*event.event);
    case QEvent::InputMethodQuery:
        return AnswerInputMethod(static_cast<QInputMethodQueryEvent&>(*event.event));
    default: return false;
    }
}

QWidget* QVHostedWidget::At(QPointF position) const
{
    QWidget* const child = m_widget->childAt(position.toPoint());
    return child ? child : m_widget.get();
}

bool QVHostedWidget::PassMouse(const QMouseEvent& event, QPointF position)
{
    // What the widget opens lies beside it.
    const RECT screen = m_element.GetScreenRect();
    m_widget->move(QPoint(screen.left, screen.top) + Corner());

    const QPointer<QWidget> target = m_pressed ? m_pressed.data() : At(position);
    m_pressed = event.buttons() ? target : nullptr;
    QMouseEvent copy(event.type(), target->mapFrom(&Widget(), position), event.globalPosition(),
                     event.button(), event.buttons(), event.modifiers(), event.pointingDevice());
    copy.setTimestamp(event.timestamp()); // tells double clicks
    QApplication::sendEvent(target, &copy);
    return copy.isAccepted();
}

void QVHostedWidget::Leave()
{
    QEvent leave(QEvent::Leave);
    QApplication::sendEvent(KeyTarget(), &leave);
}

bool QVHostedWidget::PassWheel(const QWheelEvent& event, QPointF position)
{
    QWidget* const target = At(position);
    QWheelEvent copy(target->mapFrom(&Widget(), position), event.globalPosition(), event.pixelDelta(),
                     event.angleDelta(), event.buttons(), event.modifiers(), event.phase(), event.inverted());
    QApplication::sendEvent(target, &copy);
    return copy.isAccepted();
}

bool QVHostedWidget::PassKeys(QEvent& event)
{
    if (const auto* key = dynamic_cast<QKeyEvent*>(&event); key && !takesTab)
        if (key->key() == Qt::Key_Tab || key->key() == Qt::Key_Backtab)
            return false;
    QApplication::sendEvent(KeyTarget(), &event);
    // A widget that is not on the screen does not tell the input method where its caret went.
    QGuiApplication::inputMethod()->update(Qt::ImQueryInput);
    return event.isAccepted();
}

// A web page takes its keys in an inner widget.
QWidget* QVHostedWidget::KeyTarget() const
{
    QWidget* const proxy = m_widget->focusProxy();
    return proxy ? proxy : m_widget.get();
}

bool QVHostedWidget::AnswerInputMethod(QInputMethodQueryEvent& event) const
{
    QApplication::sendEvent(KeyTarget(), &event);
    const QVariant caret = event.value(Qt::ImCursorRectangle);
    if (caret.isValid())
    {
        const RECT place = ScaleRECT(m_element.GetRectInWindow());
        event.setValue(Qt::ImCursorRectangle,
                       caret.toRectF().translated(QPoint(place.left, place.top) + Corner()));
    }
    return true;
}

QVCursor QVHostedWidget::CursorAt(POINT screen) const
{
    const RECT place = m_element.GetScreenRect();
    switch (At(QPoint(screen.x - place.left, screen.y - place.top) - Corner())->cursor().shape())
    {
    case Qt::PointingHandCursor: return QVCursor::Hand;
    case Qt::IBeamCursor: return QVCursor::Text;
    case Qt::SizeAllCursor: return QVCursor::Move;
    default: return QVCursor::Arrow;
    }
}
