#include "ZRMain_old/App/Ctrl/FloatingLogic.h"

#include "Platform/Core/Clock.h"

namespace
{
// In milliseconds. The pointer must rest for showDelay; then the panel stays for shortestStay at least.
constexpr uint64_t showDelay = 500;
constexpr uint64_t shortestStay = 500;
// Under this key, the panel's data holds the logic that showed the panel last.
constexpr char shownBy[] = "shownBy";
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

// While users drag a slider in the panel, the pointer may leave the panel, which must stay open.
void FloatingLogic::WatchPanel(IQVFrame* panel)
{
    Watch(m_panel, panel);
    m_isDragging = false;
    if (!panel)
        return;
    m_panel.listener.OnMessage(panel, QVMsg::MouseMove,
                               [this](QVMessage& move)
                               { m_isDragging = move.flags & QVMessage::LeftButton; });
    m_panel.listener.OnMessage(panel, QVMsg::LeftUp,
                               [this](QVMessage&)
                               {
                                   if (std::exchange(m_isDragging, false))
                                       HideAfter(hideDelay);
                               });
}

void FloatingLogic::OnPointer(Place& place, bool isOn)
{
    place.isUnderPointer = isOn;
    if (&place == &m_panel)
    {
        if (!isOn)
            HideAfter(hideDelay);
    }
    else if (isOn)
        m_rest.SetTimeout(showDelay);
    else
    {
        m_rest.Erase();
        OnLeaveTrigger();
    }
}

void FloatingLogic::OnRest()
{
    if (!m_isEnabled || IsShowing())
        return;
    const ComPtr<IQVFrame> frame = CreateFrame();
    if (frame.Get() != m_panel.element.Get())
        WatchPanel(frame);
    if (!frame)
        return;
    frame->GetData()->Set(shownBy, uint64_t(this));
    m_shownAt = Clock::Now64();
    ShowFrame(frame);
}

bool FloatingLogic::IsShowing() const
{
    const auto& panel = m_panel.element;
    return panel && !panel->IsHidden() && panel->GetData()->GetNumber<uint64_t>(shownBy) == uint64_t(this);
}

void FloatingLogic::HideAfter(uint64_t milliseconds)
{
    if (!IsShowing())
        return;
    const uint64_t stay = std::min(Clock::Now64() - m_shownAt, shortestStay);
    m_away.SetTimeout(std::max(milliseconds, shortestStay - stay));
}

void FloatingLogic::OnAway()
{
    if (!m_trigger.isUnderPointer && !m_panel.isUnderPointer && !m_isDragging)
        Hide();
}

void FloatingLogic::Hide()
{
    m_away.Erase();
    if (IsShowing())
        HideFrame(GetFloatingFrame());
}
