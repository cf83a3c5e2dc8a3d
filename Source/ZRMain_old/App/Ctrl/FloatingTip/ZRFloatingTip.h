#pragma once

#include "ZRMain_old/App/Ctrl/FloatingTip/ZRFloatingTipCtrl.h"

// One tip at a time, as a member of the page that shows it. It goes with the page.
class ZRFloatingTip
{
public:
    ~ZRFloatingTip() { Close(); }

    // Takes the place of the tip before; false when it could not be built.
    bool Show(std::u16string_view text, IQVElement* parent, POINT position);
    void Close();
    // Both do nothing without a tip. A hidden tip is still there.
    void SetPos(POINT position);
    void SetVisible(bool visible);
    // Until somebody closes it.
    bool IsShown() const { return m_tip; }

private:
    ComPtr<ZRFloatingTipCtrl> m_tip;
    QVListener m_listener;
};
