#pragma once

#include "ZRMain_old/App/Plugin/VipSeats/DatingRank/ZRDatingRankCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/EmotionFace/ZRSeatEmotionFaceCtrlLogic.h"
#include "ZRMain_old/App/Plugin/VipSeats/EmotionFace/ZRShowEmotionCtrlLogic.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRSeatCtrlImpl.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRSeatLoverLogic.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRTruthGameStateLogic.h"

// A guest's seat: besides what all seats show, its number, the guest's level, the hearts and the faces.
class ZRVipSeatCtrl : public ZRSeatCtrlImpl
{
public:
    static constexpr GUID clsid = "{7F59821F-1CE9-4E8A-879F-E025265B2FD6}"_guid;

    ZRVipSeatCtrl();

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    bool IsShowingEmotionFace() override { return m_faces.IsShowing(); }

protected:
    void OnUserChange(IZRUser* user) override;
    bool HasMenu(IZRUser* user) const override;

private:
    void ShowLevel(uint32_t level);

    uint64_t m_uid = 0;
    ComPtr<ZRDatingRankCtrl> m_level;
    ZRSeatLoverLogic m_lover;
    ZRTruthGameStateLogic m_truthGame{ZRTruthGameStateLogic::Seat};
    ZRSeatEmotionFaceCtrlLogic m_picker;
    ZRShowEmotionCtrlLogic m_faces;
    EventSink<IZRSeatEvt> m_levelEvents;
};
