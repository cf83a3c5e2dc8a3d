#pragma once

#include "Platform/Core/Timer.h"
#include "Platform/Gui/Listener.h"

// Brings up a panel when the pointer rests on an element, and takes it away when the pointer has left both,
// but not before it has been there for half a second. Several logics may share a panel: it belongs to the one
// that showed it last, and only that one hides it. A panel's logic extends it:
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
    ComPtr<IQVElement> GetAnchorElement() const { return m_trigger.element; }
    // The panel that was shown last; it may be hidden.
    ComPtr<IQVFrame> GetFloatingFrame() const { return Query<IQVFrame>(m_panel.element); }
    // While disabled, nothing comes up.
    void SetEnabled(bool enabled) { m_isEnabled = enabled; }
    // The panel is up, and this logic brought it up.
    bool IsShowing() const;
    // Hides the panel at once, wherever the pointer is. Does nothing unless this logic shows the panel.
    void Hide();

protected:
    // The panel, made when it is needed; null when there is nothing to show now.
    virtual ComPtr<IQVFrame> CreateFrame() = 0;
    // Places the panel and shows it: at the pointer, if nobody knows better.
    virtual void ShowFrame(IQVFrame* frame);
    virtual void HideFrame(IQVFrame* frame) { frame->SetHidden(true); }
    // The pointer has left the element. Where the way to the panel is long, give it more time.
    virtual void OnLeaveTrigger() { HideAfter(hideDelay); }
    // Hides the panel then, unless the pointer is on it or on the element.
    void HideAfter(uint64_t milliseconds);

private:
    // Time enough to cross a small gap between the element and its panel.
    static constexpr uint64_t hideDelay = 100;

    // An element that the pointer may be on.
    struct Place
    {
        ComPtr<IQVElement> element = {};
        bool isUnderPointer = false;
        QVListener listener = {};
    };

    void Watch(Place& place, IQVElement* element);
    void WatchPanel(IQVFrame* panel);
    void OnPointer(Place& place, bool isOn);
    void OnRest();
    void OnAway();

    Place m_trigger;
    Place m_panel;
    bool m_isEnabled = true;
    bool m_isDragging = false;
    POINT m_pointer;
    uint64_t m_shownAt = 0;
    CKZTimerCallbackPtr m_rest{[this](uint32_t) { OnRest(); }};
    CKZTimerCallbackPtr m_away{[this](uint32_t) { OnAway(); }};
};
