#pragma once

#include "VUdod/Include/ZR/Core/IZRAVMgr.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRDatingStageImpl.h"

#include <map>

// Knows which guests may speak: those whose voice the host has opened.
class ZRStageSelfIntro : public ZRDatingStageImpl<IZRStageSelfIntro, IZRStageSelfIntroEvt>
{
public:
    static constexpr GUID clsid = "{60A247AE-858E-4530-A78D-885BD080B94F}"_guid;

    explicit ZRStageSelfIntro(IZRDatingList* datingList = nullptr, int32_t previousStageNo = -1)
        : ZRDatingStageImpl(datingList, previousStageNo)
    {
    }

    void Stop() override;
    ZRSelfIntroState GetSelfIntroState() override;
    std::vector<ComPtr<IZRSeat>> GetSpeakingSeats() override;

private:
    void OnUserChange(IZRSeat* seat) override;
    void UpdateSelfIntroVip();

    // By seat, because a guest's new seat subscribes before the old one unsubscribes.
    std::map<SeatKey, EventSink<IAudioLogicEvt>> m_audioEvents;
};
