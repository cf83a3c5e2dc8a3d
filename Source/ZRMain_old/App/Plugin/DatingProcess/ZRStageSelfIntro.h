#pragma once

#include "VUdod/Include/ZR/Core/IZRAVMgr.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRDatingStageImpl.h"

#include <map>

// Follows whose voice the host has opened.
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

    // Who changes seats is heard by the new one before the old one lets go.
    std::map<SeatKey, EventSink<IAudioLogicEvt>> m_audioEvents;
};
