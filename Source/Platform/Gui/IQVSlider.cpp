#include "Platform/Gui/IQVSlider.h"

#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Keys.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/Painter.h"
#include "Platform/Gui/Private/Values.h"

#include <algorithm>

using namespace Util::QV::DPI;

namespace
{
constexpr int32_t thumbSize = 12;
constexpr int32_t grooveWidth = 4;
} // namespace

IQVSlider::IQVSlider()
{
    QVNode& node = QVNode::Of(*this);
    node.SetKind(u"Slider");
    node.solid = true;
    node.focus = QVNode::Focus::ByPointer;
}

void IQVSlider::SetValue(int32_t value)
{
    m_value = std::clamp(value, m_min, m_max);
    Redraw();
}

void IQVSlider::MoveTo(int32_t value)
{
    const int32_t before = m_value;
    SetValue(value);
    if (m_value != before)
        Fire(QVEvent::SliderMove);
}

bool IQVSlider::SetAttribute(std::string_view name, std::u16string_view value)
{
    constexpr std::pair<std::string_view, int32_t IQVSlider::*> numbers[] = {
        {"min", &IQVSlider::m_min}, {"max", &IQVSlider::m_max}, {"step", &IQVSlider::m_step}};
    for (const auto& [known, member] : numbers)
        if (known == name)
            return QVValues::Take(QVValues::Number(value), [&](int32_t number) { this->*member = number; });
    return IQVControl::SetAttribute(name, value);
}

// The groove is fainter beyond the thumb.
void IQVSlider::Draw(QVPainter& painter)
{
    const QVNode& node = QVNode::Of(*this);
    const uint32_t colour = node.looks->In(node.state).color;
    const uint32_t faint = (colour >> 24) / 4 << 24 | (colour & 0xFFFFFF);

    const QRectF box = painter.Box();
    const double thumb = ScaleX(thumbSize);
    const double groove = ScaleX(grooveWidth);
    const double part = m_max > m_min ? double(m_value - m_min) / (m_max - m_min) : 0;
    QRectF whole;
    QRectF filled;
    QPointF middle;
    if (IsUpright())
    {
        middle = {box.center().x(), box.bottom() - thumb / 2 - part * (box.height() - thumb)};
        whole = {middle.x() - groove / 2, box.top(), groove, box.height()};
        filled = whole.adjusted(0, middle.y() - whole.top(), 0, 0);
    }
    else
    {
        middle = {box.left() + thumb / 2 + part * (box.width() - thumb), box.center().y()};
        whole = {box.left(), middle.y() - groove / 2, box.width(), groove};
        filled = whole.adjusted(0, 0, middle.x() - whole.right(), 0);
    }
    painter.FillRound(whole, groove / 2, faint);
    painter.FillRound(filled, groove / 2, colour);
    painter.FillRound({middle.x() - thumb / 2, middle.y() - thumb / 2, thumb, thumb}, thumb / 2, colour);
}

bool IQVSlider::Act(QVMessage& message)
{
    const bool isDrag = message.number == QVMsg::MouseMove && message.flags & QVMessage::LeftButton;
    if (message.number == QVMsg::LeftDown || isDrag)
        return MoveTo(ValueAt(message.point)), true;
    if (message.number != QVMsg::KeyDown)
        return IQVControl::Act(message);
    switch (message.key)
    {
    case QVKey::Left:
    case QVKey::Down: return MoveTo(m_value - m_step), true;
    case QVKey::Right:
    case QVKey::Up: return MoveTo(m_value + m_step), true;
    case QVKey::Home: return MoveTo(m_min), true;
    case QVKey::End: return MoveTo(m_max), true;
    default: return false;
    }
}

int32_t IQVSlider::ValueAt(POINT screen) const
{
    const RECT place = GetScreenRect();
    const int32_t thumb = ScaleX(thumbSize);
    const int32_t way = (IsUpright() ? place.Height() : place.Width()) - thumb;
    const int32_t at = (IsUpright() ? place.bottom - screen.y : screen.x - place.left) - thumb / 2;
    if (way <= 0 || m_step <= 0)
        return m_value;
    const double part = std::clamp(double(at) / way, 0.0, 1.0);
    return m_min + int32_t(std::lround(part * (m_max - m_min) / m_step)) * m_step;
}
