#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/Timer.h"
#include "VUdod/Base/Util/Pushes.h"
#include "VUdod/Base/Util/Question.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "ZRMain_old/App/Ctrl/ZRWindowHolder.h"
#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"

// The room's contest with another room, on the big screen: both sides' values and the time that is left. The
// result stays for five minutes.
class ZRPKPlugin : public ComClass<IZRPluginImpl<>>
{
public:
    static constexpr GUID clsid = "{FFD3564D-9C87-4295-954F-845A314933F5}"_guid;

    ZRPKPlugin();

private:
    using State = com::corvane::marble::love::proto::PkStateRsp;
    enum Timer : uint32_t
    {
        Countdown = 1,
        NextRequest = 2,
        EndOfResult = 3,
        FirstRequest = 4
    };

    void OnInit() override;
    void OnUninit() override;
    void OnTimer(uint32_t timer);
    void OnDatingListChange();
    uint64_t FindHostUid();

    void requestPkInfo();
    void OnReply(const ZRReply& reply, const State& state);
    void handleRsp(const State& state);
    bool IsPkVisible(const State& state);
    void ShowContest(const State& state);
    void EndContest(const State& state);
    void HideFrame();

    bool StartCountdown(uint64_t seconds);
    void StopCountdown();
    uint64_t GetSecondsLeft() const;

    void ShowLeftTime(uint64_t seconds);
    void ShowPkValues(uint64_t own, uint64_t other);

    uint32_t m_lastState = 0;
    // When the countdown reaches zero, while it runs.
    std::optional<uint64_t> m_deadline;
    bool m_isResultKept = false;
    uint64_t m_hostUid = 0;
    ZRWindowHolder<IQVElement> m_frame;

    ZRQuestion m_question{ZRQuestion::KeptByPushes};
    ZRPushes m_pushes;
    EventSink<IZRDatingListEvt> m_seatEvents;
    CKZTimerCallbackPtr m_timers{[this](uint32_t timer) { OnTimer(timer); }};
};
