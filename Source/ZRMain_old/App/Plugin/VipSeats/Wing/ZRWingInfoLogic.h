#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/Timer.h"
#include "Platform/Gui/IQVFlash.h"
#include "Platform/Gui/Listener.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"

// Plays the wing of a seat's user, a movie, in the frame around the seat. Fires
// IFullScreenAnimationEventExt::OnShowHostWing when the host's wing comes and goes.
class ZRWingInfoLogic
{
public:
    ZRWingInfoLogic();

    // Without a frame, nothing plays.
    void Init(IQVFrame* frame, IZRSeat* seat);

private:
    void OnUserChange();
    void Update();
    void Play(const std::u16string& movie);
    void Stop();
    void Announce(bool show);

    ComPtr<IQVFrame> m_frame;
    ComPtr<IZRSeat> m_seat;
    ComPtr<IQVFlash> m_player;
    std::u16string m_playing;
    QVListener m_listener;
    EventSink<IZRSeatEvt> m_seatEvents;
    EventSink<IZRUserEvt> m_userEvents;
    // Looks at the wing a moment after a change: several changes often come together.
    CKZTimerCallbackPtr m_update{[this](uint32_t) { Update(); }};
};
