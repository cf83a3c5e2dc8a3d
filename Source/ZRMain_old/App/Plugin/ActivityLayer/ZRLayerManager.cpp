#include "ZRMain_old/App/Plugin/ActivityLayer/ZRLayerManager.h"

#include "ZRMain_old/App/Include/IActivityNewEvent.h"

void ZRLayerManager::Uninit()
{
    m_plugin = {};
    for (const auto& [id, layer] : std::exchange(m_layers, {}))
        layer->Close();
    if (const auto window = std::exchange(m_layerWin, nullptr))
        window->Destroy();
}

void ZRLayerManager::ShowActivityLayer(const ZRActivityLayerInfo& info)
{
    if (info.queueType == ZRActivityLayerInfo::Remove)
        return RemoveLayer(info.id);
    const auto layer = info.id.empty() ? nullptr : GetLayer(info.id);
    if (!layer)
        return;
    Util::Core::FireExtensions(&IActivityNewEvent::OnNew, kActivityNew_Layer, std::u16string_view(info.id));
    layer->AddLayer(info);
}

void ZRLayerManager::ShowLayerById(std::u16string_view id, bool show)
{
    if (const auto found = m_layers.find(id); found != m_layers.end())
        found->second->ShowLayer(show);
}

void ZRLayerManager::RemoveLayer(std::u16string_view id)
{
    if (const auto found = m_layers.find(id); found != m_layers.end())
        m_layers.extract(found).mapped()->Close();
}

ComPtr<ZRActivityLayer> ZRLayerManager::GetLayer(const std::u16string& id)
{
    const auto window = GetLayerWin();
    if (!window)
        return nullptr;
    ComPtr<ZRActivityLayer>& layer = m_layers[id];
    if (!layer)
    {
        layer = Make<ZRActivityLayer>();
        layer->Init(m_plugin.Lock(), window->GetContentFrame());
    }
    return layer;
}

ComPtr<ZRLayerWin> ZRLayerManager::GetLayerWin()
{
    const auto plugin = m_plugin.Lock();
    if (m_layerWin || !plugin)
        return m_layerWin;
    if (const auto window = Make<ZRLayerWin>(); window->Init(plugin))
        m_layerWin = window;
    return m_layerWin;
}
