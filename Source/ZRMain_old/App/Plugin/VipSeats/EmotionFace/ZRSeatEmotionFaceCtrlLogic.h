#pragma once

#include "ZRMain_old/App/Ctrl/FloatingLogic.h"
#include "ZRMain_old/App/Plugin/VipSeats/EmotionFace/ZREmotionFaceCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/IZRSeatCtrl.h"

// Brings up the picker beside the head of a seat, when the pointer rests on that head.
class ZRSeatEmotionFaceCtrlLogic final : public FloatingLogic
{
public:
    ~ZRSeatEmotionFaceCtrlLogic() override;

    // The control must outlive this object.
    void Init(IZRSeatCtrl* control, uint64_t roomId);
    // Faces are sent from the own seat only.
    void SetOwnSeat(bool isOwn);

private:
    ComPtr<IQVFrame> CreateFrame() override;
    void ShowFrame(IQVFrame* frame) override;
    void OnLeaveTrigger() override;

    IZRSeatCtrl* m_control = nullptr; // not counted: it owns this object
    uint64_t m_roomId = 0;
    ComPtr<ZREmotionFaceCtrl> m_picker;
};
