#pragma once

#include "Host/Services/HostAudio.h"
#include "Platform/Core/Timer.h"

namespace Server
{
struct User;
}

// Without sound, the room would never show anybody speaking. So this class marks everybody with an open voice
// as speaking, with pauses. It also lists the stray voices of the simulated server.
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
