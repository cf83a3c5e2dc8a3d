#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "ZRMain_old/App/Ctrl/ZRWindowHolder.h"
#include "ZRMain_old/App/Include/IZRMigrateToFlickPlugin.h"
#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"
#include "ZRMain_old/App/Plugin/MigrateToFlick/PopupWebWindow.h"

namespace ZRMigrateToFlick
{
struct Page;
}

// The web pages that lead users to the live-streaming app. In the first phase, there is a page for each user
// who has moved there; it opens on a click. In the second phase, pages open by themselves: at most one in a
// visit, and each no more often than the server says.
class ZRMigrateToFlickPlugin : public ComClass<IZRPluginImpl<IZRMigrateToFlickPlugin>>
{
public:
    static constexpr GUID clsid = "{F4934D18-2529-4D35-9288-ADD2D3ADD126}"_guid;

    void ShowFirstPhaseGuidePage(const FlickAppUserInfo& anchor) override;

private:
    void OnInit() override;
    void OnUninit() override { m_userEvents.ResetEvtSrc(); }

    void OnUserFlickAppInfoUpdated(const FlickAppUserInfo& user);
    void ShowSecondPhasePage(const ZRMigrateToFlick::Page& page, uint64_t interval,
                             std::u16string_view query = {});
    ComPtr<ZRMigrateToFlick::PopupWebWindow> BuildWindow(const ZRMigrateToFlick::Page& page,
                                                         std::u16string_view query);

    ZRWindowHolder<ZRMigrateToFlick::PopupWebWindow, uint64_t> m_firstPhaseWindows; // by the anchor's uid
    ZRWindowHolder<> m_secondPhaseWindow;
    bool m_isSecondPhaseShown = false;

    ComPtr<IZRUserMgr> m_users;
    EventSink<IZRUserMgrEvt> m_userEvents;
};
