#pragma once

#include "Platform/Core/PlatformCore.h"
#include "ZRMain_old/App/Ctrl/ZRWindowHolder.h"
#include "ZRMain_old/App/Include/IZRFirstChargeMgr.h"
#include "ZRMain_old/App/Plugin/Gift/PayWindow/ZRPayWindow.h"

// Keeps the window with the recharge page. The manager of the first-charge pack decides whether the page
// offers the pack, and what happens when the window closes.
class ZRPayWindowMgr : public ComClass<IZRPayWindowMgr, IKZComponent>
{
public:
    static constexpr GUID clsid = "{C6915670-6566-4C04-9AFF-7DA8CC9B1FD8}"_guid;

    ZRPayWindowMgr();

    void ShowPayWindow(ZRPayPage page, std::u16string_view query) override;
    void ClosePayWindow() override { m_window.Close(); }
    void SetParentElement(IZRPlugin* plugin) override { m_parent = plugin; }
    HRESULT Uninit() override;

private:
    ComPtr<ZRPayWindow> BuildWindow(IZRPlugin* parent);
    void OnBannerClicked();
    void OnWindowClosed();
    // Null while the room is not open.
    ComPtr<IZRPlugin> GetParent() const;
    // The pack is offered in a room only; null elsewhere.
    ComPtr<IZRFirstChargeMgr> GetPack() const;

    WeakPtr<IZRPlugin> m_parent;
    ZRWindowHolder<ZRPayWindow> m_window;
};
