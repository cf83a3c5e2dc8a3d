#pragma once

#include "ZRMain_old/App/Plugin/SpeakerList/ZRSpeakerListCtrl.h"
#include "ZRMain_old/App/Plugin/ZRTabPlugin.h"

// The tab with the users whose voice is heard. Only the room's host and super administrators have this tab.
class ZRSpeakerListPlugin : public ZRTabPlugin<ZRSpeakerListCtrl>
{
public:
    static constexpr GUID clsid = "{71518761-3693-4144-B83E-D28340B29A35}"_guid;

    ZRSpeakerListPlugin();

private:
    void OnInit() override;
    void OnUninit() override;

    void UpdateTab();

    EventSink<IZRDatingProcessEvt> m_processEvents;
};
