#pragma once

#include "Platform/Core/Timer.h"
#include "Platform/Gui/Listener.h"

// Brings up a panel when the pointer rests on an element, and takes it away when the pointer has left both. A
// panel's logic extends it:
//
//     class ZRVolumeLogic final : public FloatingLogic
//     {
//         ComPtr<IQVFrame> CreateFrame() override { … }
//     };
class FloatingLogic
{
public:
    FloatingLogic() = default;
    virtual ~FloatingLogic() = default;
    FloatingLogic(const FloatingLogic&) = delete;
    FloatingLogic& operator=(const FloatingLogic&) = delete;

    void SetTriggerElement(IQVElement* element);
    ComPtr<IQVElement> GetAnchorElement() const { return m_trigger; }
    // The panel that was shown last; it may be hidden.
    ComPtr<IQVFrame> GetFloatingFrame() const { return m_frame; }
    // While disabled, the pointer changes nothing.
    void SetEnabled(bool enabled);

protected:
    // The panel, made when it is needed; null when there is nothing to show now.
    virtual ComPtr<IQVFrame> CreateFrame() = 0;
    // Places the panel and shows it: at the pointer, if nobody knows better. False when it stays hidden.
    virtual bool ShowFrame(IQVFrame* frame);
    virtual void HideFrame(IQVFrame* frame) { frame->SetHidden(true); }

private:
    void OnTimer(uint32_t id);
    void ShowFloatingFrame();
    void HideFloatingFrame();
    void Listen(IQVElement* element, bool& isOver);

    ComPtr<IQVElement> m_trigger;
    ComPtr<IQVFrame> m_frame;
    bool m_isEnabled = true;
    bool m_isOverTrigger = false;
    bool m_isOverFrame = false;
    POINT m_pointer;
    QVListener m_listener;
    CKZTimerCallbackPtr m_timer{[this](uint32_t id) { OnTimer(id); }};
};
