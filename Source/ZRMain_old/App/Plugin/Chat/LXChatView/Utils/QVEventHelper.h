#pragma once

#include "Platform/Core/Timer.h"
#include "Platform/Gui/Listener.h"

// A control that draws itself in one element. Points are pixels from the element's top left corner, flags
// those of QVMessage.
class IQVEventHandler
{
public:
    virtual void OnPaint(const CanvasPtr& canvas, const RECT& dirty) = 0;
    virtual void OnSize(SIZE) {}
    virtual QVMessage::HitResult OnHitTest(POINT) { return QVMessage::ByShape; }
    virtual QVCursor OnSetCursor() { return QVCursor::Default; }

    virtual void OnLButtonDown(uint32_t, POINT) {}
    virtual void OnLButtonUp(uint32_t, POINT) {}
    virtual void OnRButtonDown(uint32_t, POINT) {}
    virtual void OnRButtonUp(uint32_t, POINT) {}
    virtual void OnMouseMove(uint32_t, POINT) {}
    // Called once whenever the pointer rests.
    virtual void OnMouseHover(POINT) {}
    virtual void OnMouseLeave() {}

    // These functions return whether they have used the message. If not, the element's ancestors get it.
    virtual bool OnMouseWheel(uint32_t /*flags*/, int32_t /*delta*/, POINT) { return false; }
    virtual bool OnKeyDown(uint32_t /*key*/, uint32_t /*flags*/) { return false; }
    virtual bool OnKeyUp(uint32_t /*key*/, uint32_t /*flags*/) { return false; }

protected:
    ~IQVEventHandler() = default;
};

// Passes the messages of an element to a handler. Messages for the element's children are not passed on,
// except for the wheel.
class QVEventHelper
{
public:
    // The pointer rests if it has not moved for so many milliseconds.
    bool Attach(IQVElement* element, IQVEventHandler* handler, uint32_t hoverDelay = 200);
    void Detach();

private:
    void OnMessage(IQVElement* source, QVMessage& message);
    void OnOwnInput(QVMessage& message);
    void OnLeave();
    POINT ToLocal(POINT screen) const;

    ComPtr<IQVElement> m_element;
    IQVEventHandler* m_handler = nullptr;
    QVListener m_listener;
    uint32_t m_hoverDelay = 0;
    std::optional<POINT> m_pointer;
    CKZTimerCallbackPtr m_rest{[this](uint32_t) { m_handler->OnMouseHover(*m_pointer); }};
};
