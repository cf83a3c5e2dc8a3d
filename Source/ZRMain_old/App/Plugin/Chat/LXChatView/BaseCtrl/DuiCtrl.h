#pragma once

#include "Platform/Core/Geometry.h"

// A control that has no element of its own: its owner draws it, and passes the pointer on to it. Its
// rectangle is in the owner's pixels.
class CDuiCtrl
{
public:
    // What a scroll bar has done.
    enum class Scroll
    {
        LineUp = 0,
        LineDown = 1,
        PageUp = 2,
        PageDown = 3,
        Thumb = 4,
        Start = 6,
        End = 7
    };

    CDuiCtrl() = default;
    virtual ~CDuiCtrl() = default;
    CDuiCtrl(const CDuiCtrl&) = delete;
    CDuiCtrl& operator=(const CDuiCtrl&) = delete;

    void SetRect(const RECT& rect) { m_rect = rect; }
    const RECT& GetRect() const { return m_rect; }
    virtual void SetVisible(bool visible) { m_isVisible = visible; }
    bool IsVisible() const { return m_isVisible; }
    void SetOwner(CDuiCtrl* owner) { m_owner = owner; }

    // --- What an owner hears

    virtual void OnVScroll(Scroll /*code*/, int32_t /*position*/) {}
    virtual void OnRepaintRequest(const CDuiCtrl& /*sender*/) {}

protected:
    CDuiCtrl* GetOwner() const { return m_owner; }

private:
    RECT m_rect;
    bool m_isVisible = true;
    CDuiCtrl* m_owner = nullptr;
};
