#include "ZRMain_old/App/Plugin/RoomNotice/ZRRoomNoticePlugin.h"

#include "Platform/Gui/IQVImage.h"

namespace
{
constexpr uint32_t blinkTimer = 10001;
constexpr uint32_t blinkInterval = 500;
} // namespace

void ZRRoomNoticePlugin::OnInit()
{
    const auto room = GetRoom();
    const auto region = GetPluginCenter()->GetRegion(ZRRegion::ChatCtrl);
    m_notice = room ? room->GetRoomNotice() : nullptr;
    if (!m_notice || !region)
        return;
    m_button = Util::QV::CreateElementByXtml(u"platformxtml:RoomNotice\\RoomNotice.xml|NoticeButton", region);
    if (!m_button)
        return;
    m_listener.On(m_button, QVEvent::Click, [this] { OnNoticeButtonClick(); });
    m_noticeEvents->OnNoticeUpdate = [this](IZRRoomNotice*, uint32_t) { OnNoticeUpdate(); };
    m_noticeEvents.SetEvtSrc(m_notice);
    m_notice->GetNotice();
}

void ZRRoomNoticePlugin::OnUninit()
{
    m_tasks.RevokeAll();
    m_blink.Erase();
    m_noticeEvents.ResetEvtSrc();
    if (const auto button = std::exchange(m_button, nullptr))
        button->Destroy();
    m_notice = nullptr;
}

// This event also comes after a request that failed: then the notice that the kernel holds decides. On a bad
// line, the server may not have heard that the user has read it.
void ZRRoomNoticePlugin::OnNoticeUpdate()
{
    m_button->SetHidden(false);
    const bool isFirstReport = std::exchange(m_isFirstReport, false);
    if (m_panel.Get())
        m_seen = Notice();
    if (m_notice->IsRead() || Notice() == m_seen)
        return;
    if (isFirstReport)
        OnNoticeButtonClick();
    else
        m_blink.SetInterval(blinkInterval, blinkTimer);
}

void ZRRoomNoticePlugin::OnBlink()
{
    m_blinkPhase = !m_blinkPhase;
    ShowSpeaker(m_blinkPhase);
}

void ZRRoomNoticePlugin::ShowSpeaker(bool isLoud)
{
    if (const auto speaker = m_button->FindByName<IQVImage>(u"Speaker"))
        speaker->SetPicture(isLoud ? u"platformres:\\RoomNotice\\speaker_red_small.png"
                                   : u"platformres:\\RoomNotice\\speaker_red_small_silent.png");
}

void ZRRoomNoticePlugin::OnNoticeButtonClick()
{
    m_blink.Erase(blinkTimer);
    ShowSpeaker(true);
    m_notice->SetRead();
    m_seen = Notice();
    m_panel.Open(this, [this] { return BuildNoticePanel(); });
}

ComPtr<ZRRoomNoticeCtrl> ZRRoomNoticePlugin::BuildNoticePanel()
{
    const auto panel = Make<ZRRoomNoticeCtrl>();
    panel->SetRoom(GetRoom());
    if (FAILED(panel->Create(GetPluginCenter()->GetRegion(ZRRegion::ChatCtrl))))
        return nullptr;
    m_listener.On(panel, ZRRoomNoticeCtrl::CloseRequest,
                  [this] { m_tasks.Post(0, &ZRRoomNoticePlugin::CloseNoticePanel); });
    return panel;
}
