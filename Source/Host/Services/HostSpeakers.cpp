#include "Host/Services/HostSpeakers.h"

#include <algorithm>

std::vector<ZRSpeakerInfo> HostSpeakers::GetSpeakerList()
{
    auto speakers = m_open;
    for (const ZRSpeakerInfo& stray : m_strays)
        if (!std::ranges::count(m_open, stray.uid, &ZRSpeakerInfo::uid))
            speakers.push_back(stray);
    return speakers;
}

void HostSpeakers::SetVoiceOpen(uint64_t uid, bool isOpen)
{
    const auto found = std::ranges::find(m_open, uid, &ZRSpeakerInfo::uid);
    if (isOpen == (found != m_open.end()))
        return;
    if (isOpen)
        m_open.push_back(Voice(uid));
    else
        m_open.erase(found);
    OnChange();
}

void HostSpeakers::SetStrayVoices(std::vector<ZRSpeakerInfo> voices)
{
    if (voices == m_strays)
        return;
    m_strays = std::move(voices);
    OnChange();
}

ZRSpeakerInfo HostSpeakers::Voice(uint64_t uid, std::u16string nick)
{
    return {.nick = std::move(nick), .uid = uid, .kickOutParam = "voice-" + std::to_string(uid)};
}

// Several changes in one turn of the loop are told once.
void HostSpeakers::OnChange()
{
    m_tasks.RevokeAll();
    m_tasks.Post(0, &HostSpeakers::Tell);
}
