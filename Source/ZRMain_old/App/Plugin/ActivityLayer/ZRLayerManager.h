#pragma once

#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityLayer.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRLayerWin.h"

#include <map>

// The layers over the room, one for each id. Layers do not wait for each other.
class ZRLayerManager : public ComClass<IUnknown>
{
public:
    static constexpr GUID clsid = "{80611CC6-B4B6-4685-8DF7-0D04A61B56DF}"_guid;

    void Init(IZRPlugin* plugin) { m_plugin = plugin; }
    void Uninit();

    void ShowActivityLayer(const ZRActivityLayerInfo& info);
    // Does nothing for an unknown id.
    void ShowLayerById(std::u16string_view id, bool show);
    void RemoveLayer(std::u16string_view id);
    // The window is built when it is first needed; null if that fails.
    ComPtr<ZRLayerWin> GetLayerWin();

private:
    ComPtr<ZRActivityLayer> GetLayer(const std::u16string& id);

    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<ZRLayerWin> m_layerWin;
    std::map<std::u16string, ComPtr<ZRActivityLayer>, std::less<>> m_layers;
};
