#pragma once

#include "ZRMain_old/App/Plugin/SpeakerList/ZRSpeakerListCtrl.h"
#include "ZRMain_old/App/Plugin/ZRTabPlugin.h"

// The tab with those who are heard. It is there for whoever has the host's seat, and for super
// administrators.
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
