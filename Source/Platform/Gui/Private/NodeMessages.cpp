#include "Platform/Gui/Private/Node.h"

#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Private/Native.h"
#include "Platform/Gui/Private/Window.h"

#include <algorithm>

namespace
{
bool Climbs(uint32_t message)
{
    return message >= QVMsg::MouseMove && message <= QVMsg::KeyUp && message != QVMsg::MouseEnter &&
           message != QVMsg::MouseLeave;
}

bool IsOfPointer(const QVHandler& handler)
{
    if (handler.kind == QVHandler::Event)
        return handler.number >= QVEvent::Click && handler.number <= QVEvent::Leave;
    return handler.kind == QVHandler::Message &&
           (handler.number == QVMsg::All ||
            (handler.number >= QVMsg::MouseMove && handler.number <= QVMsg::Cursor));
}
} // namespace

void QVNode::Call(QVHandler::Kind kind, uint32_t number, const QVHandler::Call& call)
{
    if (handlers.IsEmpty())
        return;
    const ComPtr<IQVElement> held = &element;
    for (const auto& handler : handlers.All())
    {
        if (destroyed && kind != QVHandler::Destroyed)
            return;
        if (handler->Fits(kind, number))
            handler->function(call);
        if (call.message && call.message->handled)
            return;
    }
}

bool QVNode::Hears(QVHandler::Kind kind, uint32_t number) const
{
    return std::ranges::any_of(handlers.All(), [=](auto& handler) { return handler->Fits(kind, number); });
}

bool QVNode::FireIfHeard(uint32_t event)
{
    if (!Hears(QVHandler::Event, event))
        return false;
    const auto data = Make<IKZData>();
    data->Set("name", name);
    Call(QVHandler::Event, event, {.source = &element, .data = data});
    return true;
}

void QVNode::Tell(IQVElement* source, QVMessage& message)
{
    const ComPtr<IQVElement> held = &element;
    Call(QVHandler::Message, message.number, {.source = source, .message = &message});
    if (!message.handled && !destroyed)
        element.OnMessage(source, message);
}

bool QVNode::Send(QVMessage& message)
{
    std::vector<ComPtr<IQVElement>> way;
    for (QVNode* node = this; node; node = Climbs(message.number) ? node->parent : nullptr)
        way.push_back(&node->element);
    for (const auto& step : way)
    {
        if (!Of(*step).destroyed)
            Of(*step).Tell(&element, message);
        if (message.handled)
            return true;
    }
    for (const auto& step : way)
        if (!Of(*step).destroyed &&
            (step->Act(message) || (message.native && Of(*step).Pass(*message.native))))
            return true;
    return false;
}

bool QVNode::Pass(const QVNativeEvent& event)
{
    const POINT origin = OriginInWindow();
    QVNativeEvent local{event.event, event.position - QPointF(Util::QV::DPI::ScaleX(origin.x),
                                                              Util::QV::DPI::ScaleY(origin.y))};
    return !destroyed && element.OnNativeEvent(local);
}

ComPtr<IQVElement> QVNode::HitTest(QPointF point, POINT screen, uint64_t clock)
{
    if (hidden != changes.HasTurnedSince(clock) || destroyed || IsOff())
        return nullptr;
    const QRectF box(0, 0, place.Width(), place.Height());
    if (IsTurned())
        point = Turn(box.center()).inverted().map(point);
    const bool isInside =
        point.x() >= 0 && point.y() >= 0 && point.x() < box.width() && point.y() < box.height();
    if (clips && !isInside)
        return nullptr;
    const auto all = FarToNear();
    for (auto child = all.end(); child != all.begin();)
    {
        QVNode& node = Of(**--child);
        if (auto hit = node.HitTest(point - QPointF(node.place.left, node.place.top), screen, clock))
            return hit;
    }
    if (!isInside || destroyed)
        return nullptr;
    QVMessage message{.number = QVMsg::HitTest, .point = screen};
    Tell(&element, message);
    return message.result == QVMessage::Outside || destroyed ? nullptr : &element;
}

bool QVNode::TakesPointer() const
{
    const QVLook& look = looks->In(state);
    return solid || look.background >> 24 || look.picture || look.borderWidth || HearsPointer();
}

bool QVNode::HearsPointer() const
{
    return std::ranges::any_of(handlers.All(),
                               [](auto& handler) { return IsOfPointer(*handler) && *handler->ownerLives; });
}

bool QVNode::IsUsable() const { return !IsOff() && (!parent || (!hidden && parent->IsUsable())); }

bool QVNode::IsCovered() const
{
    const RECT place = element.GetScreenRect();
    const POINT screen{(place.left + place.right) / 2, (place.top + place.bottom) / 2};
    QPointF point = Middle();
    for (const QVNode* node = this; node->parent; node = node->parent)
    {
        const QVNode& around = *node->parent;
        point += QPointF(node->place.left, node->place.top);
        // An element that is scrolled out of sight counts as covered only if the whole view is: the user can
        // scroll back to it.
        if (around.clips && !around.Box().Contains({int32_t(point.x()), int32_t(point.y())}))
            return around.IsCovered();
        bool isNearer = false;
        for (const auto& child : around.FarToNear())
        {
            QVNode& other = Of(*child);
            if (isNearer && other.HitTest(point - QPointF(other.place.left, other.place.top), screen))
                return true;
            isNearer = isNearer || &other == node;
        }
    }
    return false;
}

void QVNode::GiveUpFocus()
{
    QVWindow* const hosting = Window();
    if (hosting && !IsUsable())
        hosting->input.Withdraw(*this);
}
