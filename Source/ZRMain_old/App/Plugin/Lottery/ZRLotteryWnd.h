#pragma once

#include "ZRMain_old/App/Ctrl/WebView/ZRPageWindow.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// The window around the lottery's page, on which the user draws.
class ZRLotteryWnd : public ZRPageWindow
{
public:
    static constexpr GUID clsid = "{AA05428A-E684-4ED3-B9B1-99F97FB8AA16}"_guid;

    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* owner, IKZData* data = nullptr) override;

private:
    void OpenUserInfoCard(std::u16string_view uid);

    WeakPtr<IZRPlugin> m_plugin;
};
