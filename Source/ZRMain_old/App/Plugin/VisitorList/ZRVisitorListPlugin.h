#pragma once

#include "ZRMain_old/App/Plugin/VisitorList/ZRVisitorListCtrl.h"
#include "ZRMain_old/App/Plugin/ZRTabPlugin.h"

// The tab with everybody in the room. Its caption has their number: the heartbeat's until the tab is first
// opened, and the list's from then on.
class ZRVisitorListPlugin : public ZRTabPlugin<ZRVisitorListCtrl>
{
public:
    static constexpr GUID clsid = "{EEC6347F-1190-4BCA-9990-0C9D728B74D0}"_guid;

    ZRVisitorListPlugin();

private:
    void OnInit() override;
    void OnUninit() override;
    void OnPageCreated() override;

    void UpdateTabTitle(uint32_t count);

    EventSink<IZRRoomEvt> m_roomEvents;
    EventSink<IZRVisitorMgrEvt> m_visitorEvents;
};
