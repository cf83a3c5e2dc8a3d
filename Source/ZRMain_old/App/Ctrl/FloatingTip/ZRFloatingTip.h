#pragma once

#include "ZRMain_old/App/Ctrl/FloatingTip/ZRFloatingTipCtrl.h"

// Shows one tip at a time on a page. The page holds this object as a member, so the tip closes with the page.
class ZRFloatingTip
{
public:
    ~ZRFloatingTip() { Close(); }

    // Replaces an earlier tip; false if the new one cannot be built.
    bool Show(std::u16string_view text, IQVElement* parent, POINT position);
    void Close();
    // SetPos and SetVisible do nothing without a tip. A hidden tip still counts as shown.
    void SetPos(POINT position);
    void SetVisible(bool visible);
    bool IsShown() const { return m_tip; }

private:
    ComPtr<ZRFloatingTipCtrl> m_tip;
    QVListener m_listener;
};
