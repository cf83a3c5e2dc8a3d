#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RepaintGate.h"

#include "Platform/Core/Clock.h"
#include "Platform/Gui/Dpi.h"

void CRepaintGate::SetElement(IQVElement* element)
{
    m_element = element;
    m_isDue = false;
    m_timer.Erase();
}

void CRepaintGate::Open()
{
    if (std::exchange(m_isClosed, false) && m_isDue)
        Ask();
}

void CRepaintGate::Ask()
{
    m_isDue = m_isClosed;
    m_timer.Erase();
    if (m_isClosed || !m_element)
        return;
    m_last = Clock::Now64();
    m_element->Redraw();
}

void CRepaintGate::AskSoon(uint64_t milliseconds)
{
    const uint64_t due = m_last + milliseconds;
    if (m_isClosed || !m_gathers)
        Ask();
    else if (m_element && !std::exchange(m_isDue, true))
        m_timer.SetTimeout(due - std::min(due, Clock::Now64()));
}

void CRepaintGate::Ask(const RECT& part)
{
    if (m_isClosed)
        m_isDue = true;
    else if (m_element && !part.IsEmpty())
        m_element->RedrawRect(Util::QV::DPI::UnitsAround(part));
}
