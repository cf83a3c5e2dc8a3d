#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/QVEventHelper.h"

#include "Platform/Core/Log.h"

bool QVEventHelper::Attach(IQVElement* element, IQVEventHandler* handler, uint32_t hoverDelay)
{
    if (!element || !handler)
        return KZAssert(u"FALSE"), false;
    Detach();
    m_element = element;
    m_handler = handler;
    m_hoverDelay = hoverDelay;
    m_listener.OnDestroyed(element, [this] { m_rest.Erase(); });
    return m_listener.OnMessage(
        element, QVMsg::All, [this](IQVElement* source, QVMessage& message) { OnMessage(source, message); });
}

void QVEventHelper::Detach()
{
    m_rest.Erase();
    m_listener.LeaveAll();
    m_pointer.reset();
    m_element = nullptr;
}

POINT QVEventHelper::ToLocal(POINT screen) const
{
    const RECT place = m_element->GetScreenRect();
    return {screen.x - place.left, screen.y - place.top};
}

void QVEventHelper::OnMessage(IQVElement* source, QVMessage& message)
{
    switch (message.number)
    {
    case QVMsg::Paint: return m_handler->OnPaint(message.paint->GetCanvas(), message.paint->dirty);
    case QVMsg::Sized:
    {
        const RECT place = m_element->GetScreenRect();
        return m_handler->OnSize({place.Width(), place.Height()});
    }
    case QVMsg::MouseLeave: return OnLeave();
    case QVMsg::Wheel:
        message.handled = m_handler->OnMouseWheel(message.flags, message.delta, ToLocal(message.point));
        return;
    }
    if (source == m_element.Get())
        OnOwnInput(message);
    else if (message.number == QVMsg::MouseMove && m_pointer)
        OnLeave();
}

void QVEventHelper::OnOwnInput(QVMessage& message)
{
    const POINT point = ToLocal(message.point);
    switch (message.number)
    {
    case QVMsg::LeftDown: return m_handler->OnLButtonDown(message.flags, point);
    case QVMsg::LeftUp: return m_handler->OnLButtonUp(message.flags, point);
    case QVMsg::RightDown: return m_handler->OnRButtonDown(message.flags, point);
    case QVMsg::RightUp: return m_handler->OnRButtonUp(message.flags, point);
    case QVMsg::MouseMove:
        if (std::exchange(m_pointer, point) != point)
            m_rest.SetTimeout(m_hoverDelay);
        return m_handler->OnMouseMove(message.flags, point);
    case QVMsg::KeyDown: message.handled = m_handler->OnKeyDown(message.key, message.flags); return;
    case QVMsg::KeyUp: message.handled = m_handler->OnKeyUp(message.key, message.flags); return;
    case QVMsg::HitTest: message.result = m_handler->OnHitTest(point); return;
    case QVMsg::Cursor:
        message.cursor = m_handler->OnSetCursor();
        message.handled = true;
        return;
    }
}

void QVEventHelper::OnLeave()
{
    m_rest.Erase();
    m_pointer.reset();
    m_handler->OnMouseLeave();
}
