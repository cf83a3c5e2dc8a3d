#include "Host/Services/HostVoices.h"

#include "Platform/Core/Text.h"
#include "Server/User.h"

HostVoices::HostVoices(ComPtr<HostRoomAV> room, const std::vector<const Server::User*>* strays)
    : m_room(std::move(room)),
      m_strays(strays)
{
    constexpr uint64_t second = 1000;
    m_timer.SetInterval(second);
}

void HostVoices::LetSpeak()
{
    constexpr uint64_t turn = 7;
    constexpr uint64_t speech = 5;
    ++m_seconds;
    for (const auto& user : m_room->GetUsers())
        user->SetState(AudioState::Speaking, user->IsMultiTypeStateOn(AudioState::VoiceOpen) &&
                                                 (m_seconds + user->GetUid()) % turn < speech);
    m_room->microphone->SetState(AudioState::Speaking, m_room->microphone->CanSpeak());
}

void HostVoices::ListStrays()
{
    if (!m_strays)
        return;
    std::vector<ZRSpeakerInfo> voices;
    for (const Server::User* const user : *m_strays)
        voices.push_back(HostSpeakers::Voice(user->Uid(), Util::Convert::WSFromUtf8(user->profile.name())));
    m_room->speakers->SetStrayVoices(std::move(voices));
}
