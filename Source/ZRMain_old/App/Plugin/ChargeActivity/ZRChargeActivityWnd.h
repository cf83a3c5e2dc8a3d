#pragma once

#include "Platform/Gui/IQVWin.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Ctrl/WebView/ZRSignedInPage.h"

// The window around the page of the recharge activity, which leads on to the pay window.
class ZRChargeActivityWnd : public ControlBase<IQVStandardWin>
{
public:
    static constexpr GUID clsid = "{AE9C0114-BBB8-43F8-8B20-A563D38F211D}"_guid;

    HRESULT Create(IQVElement* owner, IKZData* data = nullptr) override;

private:
    void OpenChargeWindow();

    ZRSignedInPage m_page;
};
