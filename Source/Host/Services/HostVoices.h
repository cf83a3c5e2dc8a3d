#pragma once

#include "Host/Services/HostAudio.h"
#include "Platform/Core/Timer.h"

// There is no sound, so nobody would be seen speaking: this lets those who may be heard speak, with pauses.
class HostVoices
{
public:
    explicit HostVoices(ComPtr<HostRoomAV> room) : m_room(std::move(room))
    {
        constexpr uint64_t second = 1000;
        m_timer.SetInterval(second);
    }

private:
    void Turn()
    {
        constexpr uint64_t turn = 7;
        constexpr uint64_t speech = 5;
        ++m_seconds;
        for (const auto& user : m_room->GetUsers())
            user->SetState(AudioState::Speaking, user->IsMultiTypeStateOn(AudioState::VoiceOpen) &&
                                                     (m_seconds + user->GetUid()) % turn < speech);
        m_room->microphone->SetState(AudioState::Speaking, m_room->microphone->CanSpeak());
    }

    const ComPtr<HostRoomAV> m_room;
    uint64_t m_seconds = 0;
    CKZTimerCallbackPtr m_timer{[this](uint32_t) { Turn(); }};
};
