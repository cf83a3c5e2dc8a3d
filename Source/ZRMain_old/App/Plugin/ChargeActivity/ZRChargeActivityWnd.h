#pragma once

#include "ZRMain_old/App/Ctrl/WebView/ZRPageWindow.h"

// The window around the page of the recharge activity, which leads on to the pay window.
class ZRChargeActivityWnd : public ZRPageWindow
{
public:
    static constexpr GUID clsid = "{AE9C0114-BBB8-43F8-8B20-A563D38F211D}"_guid;

    HRESULT Create(IQVElement* owner, IKZData* data = nullptr) override;

private:
    void OpenChargeWindow();
};
