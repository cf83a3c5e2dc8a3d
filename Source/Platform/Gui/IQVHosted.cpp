#include "Platform/Gui/IQVHosted.h"

#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Private/HostedWidget.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/Painter.h"

#include <QFocusEvent>

IQVHosted::IQVHosted()
{
    QVNode::Of(*this).solid = true;
    QVNode::Of(*this).focus = QVNode::Focus::ByPointer;
}
IQVHosted::~IQVHosted() = default;

void IQVHosted::Host(std::unique_ptr<QVHostedWidget> widget)
{
    m_widget = std::move(widget);
    Redraw();
}

// The font gives the height of a field, when the layout gives no size.
SIZE IQVHosted::CalcSize(int32_t width, int32_t height)
{
    if (!m_widget)
        return IQVControl::CalcSize(width, height);
    m_widget->Adapt();
    const QSize hint = m_widget->Widget().sizeHint();
    const RECT& padding = QVNode::Of(*this).looks->In(0).padding;
    return {Util::QV::DPI::UnscaleX(hint.width()) + padding.left + padding.right,
            Util::QV::DPI::UnscaleY(hint.height()) + padding.top + padding.bottom};
}

void IQVHosted::ArrangeChildren()
{
    IQVControl::ArrangeChildren();
    if (m_widget)
        m_widget->Adapt();
}

void IQVHosted::Draw(QVPainter& painter)
{
    if (m_widget)
        m_widget->Draw(painter.Qt(), painter.Box().topLeft());
}

bool IQVHosted::Act(QVMessage& message)
{
    if (message.number == QVMsg::MouseLeave && m_widget)
        m_widget->Leave();
    if (message.number != QVMsg::Cursor || !m_widget)
        return IQVControl::Act(message);
    message.cursor = m_widget->CursorAt(message.point);
    return true;
}

bool IQVHosted::OnNativeEvent(QVNativeEvent& event)
{
    if (!m_widget)
        return false;
    const bool isUsed = m_widget->Pass(event);
    if (event.event->type() == QEvent::FocusIn &&
        static_cast<QFocusEvent*>(event.event)->reason() != Qt::OtherFocusReason)
        OnFocused();
    return isUsed;
}
