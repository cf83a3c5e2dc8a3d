#include "Platform/Gui/IQVScrollBar.h"

#include "Platform/Graphics/Private/QtRect.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/Painter.h"

#include <algorithm>

namespace
{
constexpr int32_t shortestThumb = 24;
constexpr int32_t notHeld = -1;
constexpr int32_t width = 6;
constexpr int32_t toEdge = 2;
constexpr int32_t aboveContent = -1000;
} // namespace

IQVScrollBar::IQVScrollBar() : m_grip(notHeld)
{
    QVNode& node = QVNode::Of(*this);
    node.SetKind(u"ScrollBar");
    node.solid = true;
    node.hidden = true;
    node.anchor = QVNode::Top | QVNode::Right | QVNode::Bottom;
    node.wish.cx = width;
    node.margins = {0, toEdge, toEdge, toEdge};
    node.z = aboveContent;
}

void IQVScrollBar::SetRange(int32_t whole, int32_t seen)
{
    m_whole = whole;
    m_seen = seen;
    m_pos = std::clamp(m_pos, 0, std::max(0, whole - seen));
    // A hidden element redraws nothing, so the first call is for a bar that goes, and the second for one that
    // comes. SetHidden would also lay out the parent, which the bar does not affect.
    Redraw();
    QVNode::Of(*this).hidden = whole <= seen;
    Redraw();
}

void IQVScrollBar::SetScrollPos(int32_t pos)
{
    const int32_t within = std::clamp(pos, 0, std::max(0, m_whole - m_seen));
    if (std::exchange(m_pos, within) == within)
        return;
    Redraw();
    if (QVNode* const parent = QVNode::Of(*this).parent)
        parent->Rearrange();
}

RECT IQVScrollBar::Thumb() const
{
    const SIZE size = GetSize();
    if (m_whole <= m_seen)
        return {0, 0, size.cx, size.cy};
    const int32_t length = std::min(size.cy, std::max(shortestThumb, MulDiv(size.cy, m_seen, m_whole)));
    const int32_t top = MulDiv(size.cy - length, m_pos, m_whole - m_seen);
    return {0, top, size.cx, top + length};
}

void IQVScrollBar::Draw(QVPainter& painter)
{
    const QVNode& node = QVNode::Of(*this);
    const RECT thumb = Util::QV::DPI::ScaleRECT(Thumb());
    const QRect place = ToQt(thumb).translated(painter.Box().topLeft());
    painter.FillRound(place, thumb.Width() / 2.0, node.looks->In(node.state).color);
}

bool IQVScrollBar::Act(QVMessage& message)
{
    const int32_t y = Util::QV::DPI::UnscaleY(message.point.y - GetScreenRect().top);
    const RECT thumb = Thumb();
    switch (message.number)
    {
    case QVMsg::LeftDown:
        if (thumb.Contains({thumb.left, y}))
            m_grip = y - thumb.top;
        else
            SetScrollPos(m_pos + (y < thumb.top ? -m_seen : m_seen));
        return true;
    case QVMsg::MouseMove:
        if (const int32_t way = GetSize().cy - thumb.Height(); m_grip != notHeld && way > 0)
            SetScrollPos(MulDiv(y - m_grip, m_whole - m_seen, way));
        return true;
    case QVMsg::LeftUp: m_grip = notHeld; return true;
    default: return IQVControl::Act(message);
    }
}
