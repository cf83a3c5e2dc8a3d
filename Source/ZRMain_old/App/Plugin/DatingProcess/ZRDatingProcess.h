#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/Timer.h"
#include "VUdod/Base/Util/Patience.h"
#include "VUdod/Base/Util/Pushes.h"
#include "VUdod/Include/ZR/Core/IZRAVMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "ZRMain_old/App/Include/IZRDatingProcess.h"

class ZRStageChooseLover;

// Follows the room's seats and its stage, keeps the object of the running stage, and keeps the room's sound
// up while the user is in the room.
class ZRDatingProcess : public ComClass<IZRDatingProcess, IEventSrcImpl<IZRDatingProcessEvt>>
{
public:
    ZRDatingProcess();
    ~ZRDatingProcess() override;

    bool SetRoom(IZRRoom* room) override;
    ComPtr<IZRDatingStage> GetDatingStage() override { return m_stage; }
    bool CheckHostRole() override;
    ComPtr<IZRHostAction> GetHostAction() override;
    ComPtr<IZRVipAction> GetVipAction() override;
    ComPtr<IZRSeat> GetSelfVipSeat() override { return m_selfVipSeat; }

private:
    void OnDatingStageNoChange(ZRDatingStage stage);
    ComPtr<IZRDatingStage> CreateDatingStage(ZRDatingStage stage);
    void OnUserChange(IZRSeat* seat, IZRUser* user);
    void OnVipChange(IZRSeat* seat, IZRUser* user);
    void OnHostChange(IZRUser* user);
    void SetSelfVipSeat(ComPtr<IZRSeat> seat);

    void OnRoomStateChange(ZRRoomState state);
    void StartAVSession();
    void StopAVSession();
    void OnAVSessionStateChange(int32_t state);
    void EnsureHostVoiceOpen();
    void OnHostVoiceOpen();

    ComPtr<IZRRoom> m_room;
    ComPtr<IZRDatingList> m_datingList;
    ComPtr<IZRDatingStage> m_stage;
    ZRDatingStage m_stageNo = ZRDatingStage::Unknown;
    ComPtr<IZRSeat> m_selfVipSeat;
    bool m_selfIsHost = false;
    ComPtr<ZRRoomAVSession> m_avSession;
    CKZTimerCallbackPtr m_restart{[this](uint32_t) { StartAVSession(); }};
    ZRPatience m_voicePatience;
    CKZTimerCallbackPtr m_openVoiceAgain{[this](uint32_t) { EnsureHostVoiceOpen(); }};

    ExtensionPtr<IZRLoginEvt> m_loginEvents;
    ZRPushes m_pushes;
    EventSink<IZRDatingListEvt> m_datingListEvents;
    EventSink<IZRSeatEvt> m_seatEvents;
    EventSink<IZRRoomEvt> m_roomEvents;
    EventSink<ZRRoomAVSessionEvt> m_avSessionEvents;
    EventSink<IAudioLogicEvt> m_voiceEvents;
};
