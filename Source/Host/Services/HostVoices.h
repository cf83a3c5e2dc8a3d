#pragma once

#include "Host/Services/HostAudio.h"
#include "Platform/Core/Timer.h"

namespace Server
{
struct User;
}

// There is no sound, so nobody would be seen speaking: this lets those who may be heard speak, with pauses,
// and lists those whom the simulated server lets be heard without a seat.
class HostVoices
{
public:
    explicit HostVoices(ComPtr<HostRoomAV> room, const std::vector<const Server::User*>* strays = nullptr);

private:
    void LetSpeak();
    void ListStrays();

    const ComPtr<HostRoomAV> m_room;
    const std::vector<const Server::User*>* const m_strays;
    uint64_t m_seconds = 0;
    CKZTimerCallbackPtr m_timer{[this](uint32_t)
                                {
                                    LetSpeak();
                                    ListStrays();
                                }};
};
