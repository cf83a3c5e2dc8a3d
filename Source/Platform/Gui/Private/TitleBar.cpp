#include "Platform/Gui/Private/TitleBar.h"

#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Private/Surface.h"
#include "Platform/Gui/Private/Window.h"

namespace
{
constexpr char16_t maximizeButton[] = u"maximizebutton";

QVCursor CursorOf(Qt::Edges edges)
{
    const bool isAcross = edges & (Qt::LeftEdge | Qt::RightEdge);
    const bool isDown = edges & (Qt::TopEdge | Qt::BottomEdge);
    if (isAcross != isDown)
        return isAcross ? QVCursor::SizeHorizontal : QVCursor::SizeVertical;
    const bool isFalling = edges == (Qt::TopEdge | Qt::LeftEdge) || edges == (Qt::BottomEdge | Qt::RightEdge);
    return isFalling ? QVCursor::SizeFalling : QVCursor::SizeRising;
}
} // namespace

void QVTitleBar::ServeButtons()
{
    const auto serve = [this](std::u16string_view name, auto press)
    {
        const auto button = m_window.element.FindByName(name);
        return button && m_buttons.On(button, QVEvent::Click, press);
    };
    serve(u"closebutton", [this] { m_window.element.Close(); });
    serve(u"minimizebutton", [this] { m_window.element.Minimize(); });
    m_isSizable = serve(maximizeButton, [this] { ToggleMaximized(); });
    ShowState();
}

void QVTitleBar::ShowState()
{
    if (const auto button = m_isSizable ? m_window.element.FindByName(maximizeButton) : nullptr)
        QVNode::Of(*button).SetState(QVLooks::Chosen, m_window.element.IsMaximized());
}

void QVTitleBar::ToggleMaximized()
{
    IQVWin& element = m_window.element;
    element.IsMaximized() ? element.Restore() : element.Maximize();
}

bool QVTitleBar::Act(QVMessage& message)
{
    if (message.number != QVMsg::Cursor && message.number != QVMsg::LeftDown)
        return false;
    const Qt::Edges edges = EdgesAt(message.point);
    if (message.number == QVMsg::Cursor)
        return edges && (message.cursor = CursorOf(edges), true);
    if (!edges && !Contains(message.point))
        return false;
    const bool isSecondPress = message.native && message.native->event->type() == QEvent::MouseButtonDblClick;
    if (isSecondPress && !edges && m_isSizable)
        ToggleMaximized();
    else
        m_window.Surface()->BeginDrag(edges);
    return true;
}

bool QVTitleBar::Contains(POINT screen) const
{
    const int32_t top = m_window.element.GetScreenRect().top;
    return screen.y >= top && screen.y < top + Util::QV::DPI::ScaleY(height);
}

Qt::Edges QVTitleBar::EdgesAt(POINT screen) const
{
    if (!m_isSizable || m_window.element.IsMaximized())
        return {};
    constexpr int32_t width = 5;
    const RECT place = m_window.element.GetScreenRect();
    const int32_t edge = Util::QV::DPI::ScaleX(width);
    return (screen.x < place.left + edge ? Qt::LeftEdge : Qt::Edges()) |
           (screen.x >= place.right - edge ? Qt::RightEdge : Qt::Edges()) |
           (screen.y < place.top + edge ? Qt::TopEdge : Qt::Edges()) |
           (screen.y >= place.bottom - edge ? Qt::BottomEdge : Qt::Edges());
}
