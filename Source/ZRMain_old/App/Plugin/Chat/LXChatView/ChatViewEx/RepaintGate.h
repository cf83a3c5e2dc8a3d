#pragma once

#include "Platform/Core/Timer.h"
#include "Platform/Gui/IQVElement.h"

// Decides when an element is asked to repaint. Rectangles are pixels.
class CRepaintGate
{
public:
    // Null when the element has gone; what was due then is forgotten.
    void SetElement(IQVElement* element);
    // Gathers what `AskSoon` wants into one repaint.
    void SetGathers(bool gathers) { m_gathers = gathers; }
    // Between Close and Open, the element is asked for nothing.
    void Close() { m_isClosed = true; }
    void Open();

    void Ask();
    // Asks so long after the last repaint; at once when repaints are not gathered.
    void AskSoon(uint64_t milliseconds);
    void Ask(const RECT& part);
    // A repaint of everything is still to come.
    bool IsWaiting() const { return m_isDue && !m_isClosed; }

private:
    ComPtr<IQVElement> m_element;
    bool m_gathers = true;
    bool m_isClosed = false;
    bool m_isDue = false; // a repaint, which is not asked for yet
    uint64_t m_last = 0;
    CKZTimerCallbackPtr m_timer{[this](uint32_t) { Ask(); }};
};
