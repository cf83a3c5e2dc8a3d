#include "ZRMain_old/App/Plugin/VipSeats/Audio/ZRAudioVolumeCtrlLogic.h"

#include "Platform/Gui/Awaited.h"
#include "ZRMain_old/App/Plugin/VipSeats/Audio/ZRAudioVolumeCtrl.h"
#include "ZRMain_old/App/ZRAppUtil.h"

ZRAudioVolumeCtrlLogic::~ZRAudioVolumeCtrlLogic()
{
    if (const auto popup = GetFloatingFrame())
        popup->Destroy();
}

void ZRAudioVolumeCtrlLogic::Init(IQVElement* button, IAudioLogic* audio)
{
    if (!button || !audio)
        return;
    m_audio = audio;
    SetTriggerElement(button);
    m_listener.On(button, QVEvent::Click, [this] { Switch(); });
}

ComPtr<IQVFrame> ZRAudioVolumeCtrlLogic::CreateFrame()
{
    const auto area = ZRAppUtil::GetMainFrame(GetAnchorElement());
    if (!area)
        return nullptr;
    auto popup = area->FindByName<IZRAudioVolumeCtrl>(u"AudioVolumeCtrl");
    if (!popup)
    {
        popup = Make<ZRAudioVolumeCtrl>();
        if (FAILED(popup->Create(area)))
            return nullptr;
    }
    popup->SetAudioLogic(m_audio);
    // The pop-up's foot covers the button, which shows through and keeps the pointer: its clicks, its look
    // and its tip.
    m_listener.OnMessage(popup, QVMsg::HitTest,
                         [this](QVMessage& test)
                         {
                             const auto button = GetAnchorElement();
                             if (button && button->GetScreenRect().Contains(test.point))
                                 test.result = QVMessage::Outside;
                         });
    return popup;
}

void ZRAudioVolumeCtrlLogic::ShowFrame(IQVFrame* frame)
{
    frame->SetHidden(false);
    const RECT button = GetAnchorElement()->GetRectInWindow();
    const RECT area = frame->GetParent()->GetRectInWindow();
    frame->SetPos(button.left - area.left, button.bottom - frame->GetSize().cy - area.top);
    NoteAwaited(frame, GetAnchorElement());
}
