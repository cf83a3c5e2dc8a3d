#include "Platform/Gui/Private/Input.h"

#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVScrollView.h"
#include "Platform/Gui/IQVTipWin.h"
#include "Platform/Gui/Keys.h"
#include "Platform/Gui/Private/Window.h"

#include <QFocusEvent>

#include <algorithm>

namespace
{
constexpr uint64_t tooltipDelay = 500;
constexpr uint32_t tooltipTime = 10000;

struct ButtonMessages
{
    uint32_t down, up, click;
};
constexpr ButtonMessages leftButton{QVMsg::LeftDown, QVMsg::LeftUp, QVMsg::LeftClick};
constexpr ButtonMessages rightButton{QVMsg::RightDown, QVMsg::RightUp, QVMsg::RightClick};
const ButtonMessages& MessagesOf(uint32_t button)
{
    return button == QVMessage::RightButton ? rightButton : leftButton;
}

// The element that holds both. When press and release hit different parts of a button, it is the button that
// was clicked.
QVNode* CommonAncestor(QVNode* a, QVNode* b)
{
    while (a && !(b && b->IsWithin(*a)))
        a = a->parent;
    return a;
}

bool PressesButton(IQVElement* target, const QKeyEvent& key)
{
    const bool presses =
        key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter || key.key() == Qt::Key_Space;
    return presses && Query<IQVButton>(target);
}

void CollectFocusable(QVNode& node, std::vector<QVNode*>& found)
{
    if (node.hidden || node.IsOff())
        return;
    if (node.focus != QVNode::Focus::Never && !node.IsCovered())
        found.push_back(&node);
    for (const auto& child : node.children.All())
        CollectFocusable(QVNode::Of(*child), found);
}
} // namespace

ComPtr<IQVElement> QVInput::HitTest(QPointF point, uint64_t clock) const
{
    const SIZE dpi = ScreenDpi();
    QVNode& root = m_window.Root();
    auto hit =
        root.HitTest({point.x() * 96 / dpi.cx, point.y() * 96 / dpi.cy}, m_window.ToScreen(point), clock);
    return hit ? hit : ComPtr<IQVElement>(&root.element);
}

QVMessage QVInput::MakeMessage(uint32_t number, uint32_t flags, QVNativeEvent* native) const
{
    return {.number = number, .flags = flags, .point = m_window.ToScreen(m_point), .native = native};
}

void QVInput::Move(QPointF point, uint32_t flags, QEvent* event)
{
    m_point = point;
    const ComPtr<IQVElement> under = HitTest(point);
    if (under->IsDestroyed())
        return;
    Hover(under);
    // The element that was pressed gets all moves of the pointer until the button is released. If there is
    // none, no element hears of a button that is down: it was pressed elsewhere, or the desktop has kept its
    // release.
    if (!m_pressed)
        flags &= ~(QVMessage::LeftButton | QVMessage::RightButton);
    const ComPtr<IQVElement> target = m_pressed ? m_pressed : under;
    QVNativeEvent native{event, point};
    QVMessage message = MakeMessage(QVMsg::MouseMove, flags, &native);
    QVNode::Of(*target).Send(message);
    FindCursor(target);
    FollowTooltip();
}

void QVInput::Press(uint32_t button, QPointF point, uint32_t flags, QEvent* event)
{
    m_point = point;
    HideTooltip();
    const ComPtr<IQVElement> target =
        s_presses.FindMeant(*this, point, static_cast<const QMouseEvent&>(*event));
    if (!target || target->IsDestroyed())
        return;
    if (button)
        SetPressed(target, button == QVMessage::LeftButton);
    for (QVNode* node = QVNode::Of(target); node; node = node->parent)
        if (node->focus == QVNode::Focus::ByPointer)
        {
            SetFocus(node, true);
            break;
        }
    QVNativeEvent native{event, point};
    if (!button)
        return void(QVNode::Of(*target).Pass(native));
    QVMessage message = MakeMessage(MessagesOf(button).down, flags, &native);
    QVNode::Of(*target).Send(message);
}

void QVInput::SetPressed(IQVElement* element, bool isSeen)
{
    const ComPtr<IQVElement> before = std::exchange(m_pressed, element);
    for (QVNode* node = QVNode::Of(before); node; node = node->parent)
        node->SetState(QVLooks::Pressed, false);
    for (QVNode* node = QVNode::Of(element); node; node = node->parent)
        node->SetState(QVLooks::Pressed, isSeen);
}

void QVInput::Release(uint32_t button, QPointF point, uint32_t flags, QEvent* event)
{
    m_point = point;
    const ComPtr<IQVElement> pressed = m_pressed;
    if (button)
        SetPressed(nullptr, false);
    const ComPtr<IQVElement> under = HitTest(point);
    QVNativeEvent native{event, point};
    if (!button)
        return void(QVNode::Of(*under).Pass(native));
    const ComPtr<IQVElement> target = pressed ? pressed : under;
    QVMessage up = MakeMessage(MessagesOf(button).up, flags, &native);
    QVNode::Of(*target).Send(up);

    if (!pressed || pressed->IsDestroyed() || under->IsDestroyed() || !s_presses.IsSame(*pressed))
        return;
    // A panel that has come up over the element meanwhile does not keep the click from it.
    const ComPtr<IQVElement> meant = HitTest(point, s_presses.Seen());
    if (QVNode* const clicked = CommonAncestor(QVNode::Of(pressed), QVNode::Of(meant)))
    {
        QVMessage click = MakeMessage(MessagesOf(button).click, flags, nullptr);
        clicked->Send(click);
    }
}

void QVInput::Wheel(int32_t delta, QPointF point, uint32_t flags, QEvent* event)
{
    m_point = point;
    QVNativeEvent native{event, point};
    QVMessage message = MakeMessage(QVMsg::Wheel, flags, &native);
    message.delta = delta;
    const ComPtr<IQVElement> target = HitTest(point);
    QVNode::Of(*target).Send(message);
}

void QVInput::Leave()
{
    HideTooltip();
    Hover(nullptr);
    FollowTooltip();
}

void QVInput::Abandon()
{
    SetPressed(nullptr, false);
    Leave();
}

bool QVInput::Key(bool down, uint32_t key, uint32_t flags, QEvent* event)
{
    HideTooltip();
    // Keys do not press a button that is covered. A text field keeps the focus, so that typing goes on under
    // a panel that comes and goes.
    if (Focus() && Focus()->focus == QVNode::Focus::ByKey && Focus()->IsCovered())
        SetFocus(nullptr);
    const ComPtr<IQVElement> target = m_focus ? m_focus.Get() : &m_window.Root().element;
    const auto& nativeKey = static_cast<const QKeyEvent&>(*event);
    if (down)
        s_presses.NoteKey();
    // What a button does may cost money, so a key that is held presses it once.
    if (PressesButton(target, nativeKey) && (nativeKey.isAutoRepeat() || !s_presses.AdmitsKey(*target)))
        return true;
    const auto send = [&](uint32_t number, QVNativeEvent* native)
    {
        QVMessage message = MakeMessage(number, flags, native);
        message.key = key;
        return target->IsDestroyed() || QVNode::Of(*target).Send(message);
    };
    QVNativeEvent native{event, {}};
    if (!down)
        return send(QVMsg::KeyUp, &native);
    return send(QVMsg::KeyDown, nullptr) || send(QVMsg::KeyTyped, &native);
}

bool QVInput::Drag(QEvent* event, std::optional<QPointF> point)
{
    const ComPtr<IQVElement> under = point ? HitTest(*point) : nullptr;
    const ComPtr<IQVElement> before =
        std::exchange(m_draggedOver, event->type() == QEvent::Drop ? nullptr : under);
    if (QDragLeaveEvent leave; before && before.Get() != under.Get())
        QVNode::Of(*before).Pass({&leave, {}});
    return under && QVNode::Of(*under).Pass({event, *point});
}

void QVInput::Hover(IQVElement* under)
{
    Chain now;
    for (QVNode* node = QVNode::Of(under); node; node = node->parent)
        now.insert(now.begin(), &node->element);
    const Chain before = std::exchange(m_hovered, now);
    const size_t common = size_t(std::ranges::mismatch(before, now).in1 - before.begin());

    const auto tell = [&](IQVElement& element, bool enters)
    {
        QVNode& node = QVNode::Of(element);
        if (node.destroyed)
            return;
        node.SetState(QVLooks::Hovered, enters);
        QVMessage message = MakeMessage(enters ? QVMsg::MouseEnter : QVMsg::MouseLeave, 0, nullptr);
        node.Send(message);
        if (!node.destroyed)
            node.FireIfHeard(enters ? QVEvent::Enter : QVEvent::Leave);
    };
    for (size_t i = before.size(); i-- > common;)
        tell(*before[i], false);
    for (size_t i = common; i < now.size(); ++i)
        tell(*now[i], true);
}

// A tooltip appears when the pointer has rested on its element for a while. If the element's text changes
// while the tooltip is shown, the new text appears at once.
void QVInput::FollowTooltip()
{
    size_t tipped = m_hovered.size();
    while (tipped > 0 && QVNode::Of(*m_hovered[tipped - 1]).tooltip.empty())
        --tipped;
    const ComPtr<IQVElement> withTip = tipped ? m_hovered[tipped - 1] : nullptr;
    const std::u16string text = withTip ? QVNode::Of(*withTip).tooltip : u"";
    const bool isSameElement = std::exchange(m_tipped, withTip).Get() == withTip.Get();
    if (std::exchange(m_tipText, text) == text && isSameElement)
        return;
    const bool isUp = isSameElement && m_tooltip;
    HideTooltip();
    if (withTip)
        m_tooltipDelay.SetTimeout(isUp ? 0 : tooltipDelay);
}

void QVInput::FindCursor(IQVElement* target)
{
    QVMessage message = MakeMessage(QVMsg::Cursor, 0, nullptr);
    QVNode::Of(*target).Send(message);
    m_cursor = message.cursor;
    for (QVNode* node = QVNode::Of(target); node && m_cursor == QVCursor::Default; node = node->parent)
        m_cursor = node->cursor;
}

void QVInput::ShowTooltip()
{
    if (!m_tipped || m_tipped->IsDestroyed())
        return;
    using Util::QV::DPI::ScaleY;
    constexpr int32_t belowPointer = 20;
    constexpr int32_t farthest = 90;
    const POINT pointer = m_window.ToScreen(m_point);
    // The tip stands below its element, so that a gift's price stays readable. It covers an element that
    // reaches far below the pointer, or it would stand too far away.
    const int32_t under = m_tipped->GetScreenRect().bottom - pointer.y;
    const int32_t down = std::max(ScaleY(belowPointer), under <= ScaleY(farthest) ? under : 0);
    m_tooltip = Make<IQVTipWin>();
    m_tooltip->ShowAt({pointer.x, pointer.y + down}, &m_window.element, QVNode::Of(*m_tipped).tooltip,
                      tooltipTime);
}

void QVInput::HideTooltip()
{
    m_tooltipDelay.Erase();
    if (const auto tooltip = std::exchange(m_tooltip, nullptr))
        tooltip->Close();
}

void QVInput::SetFocus(QVNode* node, bool byUser)
{
    if (node == Focus() || (node && (node->focus == QVNode::Focus::Never || !node->IsUsable())))
        return;
    const auto tell = [=](IQVElement* element, QEvent::Type type)
    {
        if (!element || element->IsDestroyed())
            return;
        QVNode::Of(*element).SetState(QVLooks::Focused, type == QEvent::FocusIn);
        QFocusEvent event(type, byUser ? Qt::MouseFocusReason : Qt::OtherFocusReason);
        QVNativeEvent native{&event, {}};
        QVNode::Of(*element).Pass(native);
    };
    const ComPtr<IQVElement> next = node ? &node->element : nullptr;
    const ComPtr<IQVElement> before = std::exchange(m_focus, next);
    tell(before, QEvent::FocusOut);
    if (m_focus.Get() == next.Get())
        tell(next, QEvent::FocusIn);
}

void QVInput::ShowFocus(bool hasKeys)
{
    if (QVNode* const node = Focus())
        node->SetState(QVLooks::Focused, hasKeys);
}

bool QVInput::MoveFocus(bool forward)
{
    // An element may have a use of its own for the Tab key.
    QVMessage press = MakeMessage(QVMsg::KeyDown, forward ? 0 : QVMessage::Shift, nullptr);
    press.key = QVKey::Tab;
    if (const ComPtr<IQVElement> focused = m_focus; focused && QVNode::Of(*focused).Send(press))
        return true;

    std::vector<QVNode*> order;
    CollectFocusable(m_window.Root(), order);
    if (order.empty())
        return false;
    const size_t count = order.size();
    const size_t now = size_t(std::ranges::find(order, Focus()) - order.begin());
    const size_t next = now == count ? (forward ? 0 : count - 1) : (now + (forward ? 1 : count - 1)) % count;
    SetFocus(order[next], true);
    const ComPtr<IQVElement> reached = m_focus;
    for (QVNode* node = QVNode::Of(reached); node; node = node->parent)
        if (const auto view = Query<IQVScrollView>(&node->element))
            view->Reveal(reached);
    return true;
}

void QVInput::PressDefault()
{
    const auto button = defaultButton.empty() ? nullptr : m_window.element.FindByName(defaultButton);
    QVNode* const node = QVNode::Of(button);
    if (!node || !node->IsUsable() || node->IsCovered() || !s_presses.AdmitsKey(*button))
        return;
    QVMessage click = MakeMessage(QVMsg::LeftClick, 0, nullptr);
    node->Send(click);
}

void QVInput::Withdraw(const QVNode& node)
{
    if (Focus() && Focus()->IsWithin(node))
        SetFocus(nullptr);
}

void QVInput::Forget(const QVNode& node)
{
    const auto isGone = [&](const ComPtr<IQVElement>& element) { return element.Get() == &node.element; };
    std::erase_if(m_hovered, isGone);
    for (ComPtr<IQVElement>* held : {&m_pressed, &m_focus, &m_draggedOver, &m_tipped})
        if (isGone(*held))
            *held = nullptr;
    s_presses.Forget(node);
    // An element that moves to another parent takes its children along.
    Withdraw(node);
}
