#pragma once

#include "ZRMain_old/App/Plugin/ActivityLayer/ZRLayerImpl.h"

#include <deque>

class ZRActivityLayer;

struct IZRActivityLayerEvt final : EventSet<IZRActivityLayerEvt>
{
    static constexpr GUID iid = "{56A5B5AD-29A8-4451-8B62-993E82C1AD86}"_guid;

    // A show has ended, and no other is waiting.
    Event<ZRActivityLayer*> OnShowEnd;
};

// Shows everything with the same layer id, one after the other. The page or movie player is kept for the next
// show if that is of the same kind.
class ZRActivityLayer : public ComClass<IEventSrcImpl<IZRActivityLayerEvt>>
{
public:
    static constexpr GUID clsid = "{A9069397-65AD-4900-AC54-22FB7DA13ED6}"_guid;

    ZRActivityLayer();

    void Init(IZRPlugin* plugin, IQVFrame* parent);
    // Ends all shows. The layer cannot show anything afterwards.
    void Close();

    void AddLayer(const ZRActivityLayerInfo& info);
    // Shows or hides the current content. The queue stays as it is.
    void ShowLayer(bool show);

private:
    void ShowNext();
    bool Start(const ZRActivityLayerInfo& info);
    void CreateLayerByType(bool isFlash);
    void CloseCurrentLayer();

    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<IQVFrame> m_parent;
    std::deque<ZRActivityLayerInfo> m_queue;
    ComPtr<ZRLayerImpl> m_layer; // kept after its show, for the next one
    EventSink<IZRLayerEvt> m_layerEvents;
};
