#include "Platform/Gui/Private/Presses.h"

#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/Private/Input.h"
#include "Platform/Windows/System.h"

#include <QMouseEvent>

namespace
{
// Quick presses count as one row for so many milliseconds. Whoever goes on for longer has seen what is there
// now.
constexpr uint64_t longestRow = 1000;
static_assert(longestRow + reactionTime <= QVChanges::memory);

bool HasChangedSince(const IQVElement& element, uint64_t clock)
{
    const QVNode* node = &QVNode::Of(element);
    while (node && node->changes.Last() < clock)
        node = node->parent;
    return node;
}

// Whether the element was under the pointer already at that time. If not, the press was meant for what was
// there then. An element that has not moved may be seen beside its place, if it is turned.
bool WasUnder(QPointF point, const IQVElement& element, uint64_t clock)
{
    const RECT then = QVNode::Of(element).PlaceInWindowAt(clock);
    return then == element.GetRectInWindow() ||
           Util::QV::DPI::ScaleRECT(then).Contains({int32_t(point.x()), int32_t(point.y())});
}

// Whether the upper element takes clicks from the other one. A mere picture leaves them to what they have in
// common, such as a seat.
bool TakesClicksFrom(const QVNode& upper, const QVNode& other)
{
    const QVNode* node = &upper;
    while (!other.IsWithin(*node) && node->focus == QVNode::Focus::Never && !node->HearsPointer())
        node = node->parent;
    return !other.IsWithin(*node);
}

// Whose the press is: that of the element that lay on top when the hand set out, or does now. Null if the
// former has gone.
ComPtr<IQVElement> Choose(const ComPtr<IQVElement>& former, const ComPtr<IQVElement>& present)
{
    const QVNode& then = QVNode::Of(*former);
    const QVNode& now = QVNode::Of(*present);
    if (!then.IsUsable())
        return TakesClicksFrom(then, now) ? nullptr : present;
    // What has come up in an element, such as a row in its list, takes no click yet, and leaves none to it.
    return now.IsWithin(then) && TakesClicksFrom(now, then) ? present : former;
}
} // namespace

ComPtr<IQVElement> QVPresses::FindMeant(const QVInput& input, QPointF point, const QMouseEvent& press)
{
    constexpr qreal shake = 5;
    const ComPtr<IQVElement> under = input.HitTest(point);
    const Last before = std::exchange(m_last, {press.globalPosition(), press.timestamp(), Clock::Now64()});
    const bool isRepeated = (m_last.place - before.place).manhattanLength() <= shake &&
                            m_last.time - before.time <= GetDoubleClickTime() &&
                            m_last.time - m_first.time < longestRow;
    if (!isRepeated)
        m_first = {&input, point, under.Get(), m_last.time, m_last.clock};
    const QPoint pixel = press.globalPosition().toPoint();
    const POINT screen{pixel.x(), pixel.y()};
    m_seen = m_first.clock - reactionTime + 1;
    // Whoever has waited for a panel sets out for it when it comes up.
    if (m_awaited.panel.Contains(screen) && !m_awaited.element.Contains(screen))
        m_seen = std::max(m_seen, m_awaited.clock + 1);
    if (m_gone.clock >= Seen() && m_gone.place.Contains(screen))
        return nullptr;
    m_gone = {}; // the press beside a menu is what has closed it
    // All presses of a quick row are meant for what was there when the hand set out for the first one.
    const ComPtr<IQVElement> meant = Choose(input.HitTest(point, Seen()), under);
    if (!meant || HasChangedSince(*meant, Seen()) || !WasUnder(point, *meant, Seen()))
        return nullptr;
    const auto button = Query<IQVButton>(meant);
    const bool counts =
        !isRepeated || (m_first.input == &input && input.HitTest(m_first.point).Get() == m_first.target &&
                        !(button && button->IsCareful()));
    return counts ? meant : nullptr;
}

bool QVPresses::IsSame(const IQVElement& pressed) const { return !HasChangedSince(pressed, m_last.clock); }

void QVPresses::Forget(const QVNode& node)
{
    if (m_first.target == &node.element)
        m_first.target = nullptr; // a new element may get its address
}

void QVPresses::NoteKey()
{
    const uint64_t before = std::exchange(m_lastKey, Clock::Now64());
    if (m_lastKey - before > GetDoubleClickTime())
        m_typingSince = m_lastKey;
}

bool QVPresses::AdmitsKey(const IQVElement& button) const
{
    return QVNode::Of(button).Root().changes.Last() <= m_typingSince &&
           !HasChangedSince(button, m_lastKey - reactionTime + 1);
}
