#include "ZRMain_old/App/Plugin/VipSeats/EmotionFace/ZRSeatEmotionFaceCtrlLogic.h"

#include "Platform/Gui/Awaited.h"
#include "ZRMain_old/App/ZRAppUtil.h"

#include <algorithm>

namespace
{
// The gap between head and picker, and the milliseconds that the pointer has for crossing it.
constexpr int32_t gap = 10;
constexpr uint64_t crossing = 1000;
} // namespace

ZRSeatEmotionFaceCtrlLogic::~ZRSeatEmotionFaceCtrlLogic()
{
    if (m_picker)
        m_picker->Destroy();
}

void ZRSeatEmotionFaceCtrlLogic::Init(IZRSeatCtrl* control, uint64_t roomId)
{
    m_control = control;
    m_roomId = roomId;
    SetTriggerElement(control->FindByName(u"head"));
}

void ZRSeatEmotionFaceCtrlLogic::SetOwnSeat(bool isOwn)
{
    SetEnabled(isOwn);
    if (!isOwn)
        Hide();
}

ComPtr<IQVFrame> ZRSeatEmotionFaceCtrlLogic::CreateFrame()
{
    const auto area = ZRAppUtil::GetMainFrame(m_control);
    if (!area || m_control->IsShowingEmotionFace())
        return nullptr;
    if (!m_picker)
    {
        const auto picker = Make<ZREmotionFaceCtrl>();
        if (FAILED(picker->Create(area)))
            return nullptr;
        picker->SetRoomId(m_roomId);
        m_picker = picker;
    }
    m_picker->CreateEmotionItem();
    return m_picker;
}

// Right of the head and level with it, as far as it stays in the window.
void ZRSeatEmotionFaceCtrlLogic::ShowFrame(IQVFrame* frame)
{
    frame->SetHidden(false);
    const RECT head = GetAnchorElement()->GetRectInWindow();
    const RECT area = frame->GetParent()->GetRectInWindow();
    const SIZE size = frame->GetSize();
    const bool fitsRight = head.right + gap + size.cx <= area.right;
    const int32_t left = fitsRight ? head.right + gap : head.left - gap - size.cx;
    const int32_t top = std::min(head.top + head.Height() / 2 - size.cy / 2, area.bottom - size.cy);
    frame->SetPos(left - area.left, std::max(top - area.top, 0));
    NoteAwaited(frame, GetAnchorElement());
}

void ZRSeatEmotionFaceCtrlLogic::OnLeaveTrigger() { HideAfter(crossing); }
