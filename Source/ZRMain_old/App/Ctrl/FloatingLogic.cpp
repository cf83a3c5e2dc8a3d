#include "ZRMain_old/App/Ctrl/FloatingLogic.h"

namespace
{
// How long the pointer must rest, in milliseconds.
constexpr uint64_t showDelay = 500;
// Time enough to cross a gap between the element and its panel.
constexpr uint64_t hideDelay = 100;

bool IsShown(IQVFrame* frame) { return frame && !frame->IsHidden(); }
} // namespace

void FloatingLogic::SetTriggerElement(IQVElement* element)
{
    if (element == m_trigger.element.Get())
        return;
    Watch(m_trigger, element);
    if (element)
        m_trigger.listener.OnMessage(element, QVMsg::MouseMove,
                                     [this](QVMessage& message)
                                     {
                                         if (std::exchange(m_pointer, message.point) != message.point)
                                             m_rest.SetTimeout(showDelay);
                                     });
}

void FloatingLogic::ShowFrame(IQVFrame* frame)
{
    frame->MoveToScreen(m_pointer.x, m_pointer.y);
    frame->SetHidden(false);
}

void FloatingLogic::Watch(Place& place, IQVElement* element)
{
    place.listener.LeaveAll();
    place.element = element;
    place.isUnderPointer = false;
    if (!element)
        return;
    place.listener.OnMessage(element, QVMsg::MouseEnter, [&](QVMessage&) { OnPointer(place, true); });
    place.listener.OnMessage(element, QVMsg::MouseLeave, [&](QVMessage&) { OnPointer(place, false); });
    place.listener.OnDestroyed(element,
                               [&]
                               {
                                   place.element = nullptr;
                                   OnPointer(place, false);
                               });
}

void FloatingLogic::OnPointer(Place& place, bool isOn)
{
    place.isUnderPointer = isOn;
    if (!isOn)
        m_away.SetTimeout(hideDelay);
    if (&place != &m_trigger)
        return;
    if (isOn)
        m_rest.SetTimeout(showDelay);
    else
        m_rest.Erase();
}

void FloatingLogic::OnRest()
{
    if (!m_isEnabled || IsShown(GetFloatingFrame()))
        return;
    const ComPtr<IQVFrame> frame = CreateFrame();
    if (frame.Get() != m_panel.element.Get())
        Watch(m_panel, frame);
    if (frame)
        ShowFrame(frame);
}

void FloatingLogic::OnAway()
{
    const ComPtr<IQVFrame> frame = GetFloatingFrame();
    if (IsShown(frame) && !m_trigger.isUnderPointer && !m_panel.isUnderPointer)
        HideFrame(frame);
}
