#pragma once

#include "Platform/Core/PlatformCore.h"
#include "ZRMain_old/App/Ctrl/ZRWindowHolder.h"
#include "ZRMain_old/App/Include/IZRFirstChargeGiftPlugin.h"
#include "ZRMain_old/App/Plugin/Gift/PayWindow/ZRPayWindow.h"

// Chooses the recharge page, keeps its window, and sees to what follows when that closes.
class ZRPayWindowMgr : public ComClass<IZRPayWindowMgr, IKZComponent>
{
public:
    static constexpr GUID clsid = "{C6915670-6566-4C04-9AFF-7DA8CC9B1FD8}"_guid;

    ZRPayWindowMgr();

    void ShowPayWindow(ZRPayPage page, std::u16string_view query) override;
    void SetParentElement(IZRPlugin* plugin) override { m_parent = plugin; }
    HRESULT Uninit() override;

private:
    ComPtr<ZRPayWindow> BuildWindow(IZRPlugin* parent);
    std::u16string BuildPayUrl(ZRPayPage page, std::u16string_view query) const;
    void OnWindowClosed();
    // Null while the room is not open.
    ComPtr<IZRPlugin> GetParent() const;
    ComPtr<IZRFirstChargeGiftPlugin> GetOffer() const;

    WeakPtr<IZRPlugin> m_parent;
    ZRWindowHolder<ZRPayWindow> m_window;
    bool m_buysPack = false;    // when the window closes
    bool m_showsHeader = false; // the page that was asked for last
    uint32_t m_balanceBefore = 0;
};
