#pragma once

#include "VUdod/Base/Util/Pushes.h"
#include "ZRMain_old/App/Include/IZRActivityLayerPlugin.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityLayerNetMgr.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityWindowManager.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZREmbedWindowManager.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRLayerManager.h"
#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"

// Shows what the server, a page or another feature configures: layers over the room, windows with a page, and
// pages in the right panel. Each kind has its manager, and all of it ends with the room.
class ZRActivityLayerPlugin : public ComClass<IZRPluginImpl<IZRActivityLayerPlugin>>
{
public:
    static constexpr GUID clsid = "{83720E9D-45DA-4EB0-AF7D-CEB002390DBA}"_guid;

    ZRActivityLayerPlugin();

    void ShowWindows(std::u16string_view configuration) override;
    void ShowLayer(std::u16string_view name, bool show) override { m_layers->ShowLayerById(name, show); }
    void DestroyLayer(std::u16string_view name) override { m_layers->RemoveLayer(name); }
    ComPtr<IQVFrame> GetContentFrame() override;

private:
    void OnInit() override;
    void OnUninit() override;
    void OnActivityLayerInfoCallback(const ZRActivityConfig& config);

    const ComPtr<ZRLayerManager> m_layers = Make<ZRLayerManager>();
    const ComPtr<ZRActivityWindowManager> m_windows = Make<ZRActivityWindowManager>();
    const ComPtr<ZREmbedWindowManager> m_embeds = Make<ZREmbedWindowManager>();
    const ComPtr<ZRActivityLayerNetMgr> m_netMgr = Make<ZRActivityLayerNetMgr>();
    EventSink<IZRActivityLayerNetMgrEvt> m_documents;
    ZRPushes m_pushes;
};
