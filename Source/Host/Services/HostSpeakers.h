#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/MessageLoop.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRSpeakerMgr.h"

// The speakers of a room: the open voices in the order of their opening, then stray voices, which no seat has
// opened. Changes are reported from the loop, when all seats are up to date.
class HostSpeakers final : public ComClass<IZRSpeakerMgr, IEventSrcImpl<IZRSpeakerMgrEvt>>
{
public:
    std::vector<ZRSpeakerInfo> GetSpeakerList() override;

    void SetVoiceOpen(uint64_t uid, bool isOpen);
    void SetStrayVoices(std::vector<ZRSpeakerInfo> voices);

    // The record of somebody's voice. Its `kickOutParam` is the name of the voice's stream, which the server
    // gets when the user is removed.
    static ZRSpeakerInfo Voice(uint64_t uid, std::u16string nick = {});

private:
    void OnChange();
    void Tell() { Fire(&IZRSpeakerMgrEvt::OnSpeakerListChange, this); }

    std::vector<ZRSpeakerInfo> m_open;
    std::vector<ZRSpeakerInfo> m_strays;
    AsyncTask::ScopedRunnableMethodFactory<HostSpeakers> m_tasks{this};
};
