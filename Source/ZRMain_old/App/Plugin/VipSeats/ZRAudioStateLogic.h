#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/Listener.h"
#include "VUdod/Include/ZR/Core/IZRAVMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "ZRMain_old/App/Include/IZRAction.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRVipSeatAnimation.h"

// Shows on a control whether the user of a seat may be heard ("micAuth") and speaks (the waves, where the
// control has them). The room's host opens and closes the user's voice with "micLocker".
class ZRAudioStateLogic
{
public:
    ZRAudioStateLogic();

    // Can be called again for another seat. The control must outlive this object.
    void Init(IQVElement* control, IZRPlugin* plugin, IZRSeat* seat);

private:
    void OnUserChange();
    void OnStateChange(uint32_t state);
    void ShowVoice();
    void ShowSpeaking();
    void SwitchVoice();
    bool IsVoiceOpen() const;

    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<IZRSeat> m_seat;
    ComPtr<IZRSeat> m_hostSeat;
    ComPtr<IQVImage> m_mark;
    ComPtr<IQVButton> m_switch;
    ZRVipSeatAnimation m_waves;
    bool m_hasWaves = false;

    QVListener m_listener;
    EventSink<IZRSeatEvt> m_seatEvents;
    EventSink<IZRUserEvt> m_userEvents;
    EventSink<IAudioLogicEvt> m_audioEvents;
    SinkPtr<IZRActionEvt> m_actionEvents;
};
