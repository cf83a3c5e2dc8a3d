#pragma once

#include "ZRMain_old/App/Ctrl/ZRRowList.h"
#include "ZRMain_old/App/Plugin/SpeakerList/ZRSpeakerListItem.h"

// The page of the speakers' tab: those who are heard, in the order of the room's speaker manager.
class ZRSpeakerListCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{BF970C55-1A55-4D84-8749-9A368523522F}"_guid;

    ZRSpeakerListCtrl();

    // To be called before Create.
    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

private:
    void OnDestroy() override;

    WeakPtr<IZRPlugin> m_plugin;
    ZRRowList<ZRSpeakerInfo, ZRSpeakerListItem> m_rows;
    EventSink<IZRSpeakerMgrEvt> m_speakerEvents;
};
