#pragma once

#include "ZRMain_old/App/Plugin/ActivityLayer/ZRLayerImpl.h"

#include <deque>

class ZRActivityLayer;

struct IZRActivityLayerEvt final : EventSet<IZRActivityLayerEvt>
{
    static constexpr GUID iid = "{56A5B5AD-29A8-4451-8B62-993E82C1AD86}"_guid;

    // A show is over, and no other waits.
    Event<ZRActivityLayer*> OnShowEnd;
};

// The shows of one layer id, one after the other. One page or player serves them for as long as their kind
// stays the same.
class ZRActivityLayer : public ComClass<IEventSrcImpl<IZRActivityLayerEvt>>
{
public:
    static constexpr GUID clsid = "{A9069397-65AD-4900-AC54-22FB7DA13ED6}"_guid;

    ZRActivityLayer();

    void Init(IZRPlugin* plugin, IQVFrame* parent);
    // For good.
    void Close();

    void AddLayer(const ZRActivityLayerInfo& info);
    // The queue stays as it is.
    void ShowLayer(bool show);

private:
    void ShowNext();
    bool Start(const ZRActivityLayerInfo& info);
    void CreateLayerByType(bool isFlash);
    void CloseCurrentLayer();

    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<IQVFrame> m_parent;
    std::deque<ZRActivityLayerInfo> m_queue;
    ComPtr<ZRLayerImpl> m_layer; // stays after its show
    EventSink<IZRLayerEvt> m_layerEvents;
};
