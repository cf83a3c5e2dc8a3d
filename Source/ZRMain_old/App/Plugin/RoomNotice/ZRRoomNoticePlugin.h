#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/MessageLoop.h"
#include "Platform/Core/Timer.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomNotice.h"
#include "ZRMain_old/App/Ctrl/ZRWindowHolder.h"
#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"
#include "ZRMain_old/App/Plugin/RoomNotice/ZRRoomNoticeCtrl.h"

// The speaker beside the tabs, which opens the room's notice above the chat. A notice that is unread at the
// entry opens by itself; for a later one the speaker blinks.
class ZRRoomNoticePlugin : public ComClass<IZRPluginImpl<>>
{
public:
    static constexpr GUID clsid = "{51010CBB-FBC5-48BE-B7F4-62D62C553AA1}"_guid;

private:
    void OnInit() override;
    void OnUninit() override;

    std::pair<uint64_t, std::u16string> Notice() const
    {
        return {m_notice->GetNoticeId(), m_notice->GetContent()};
    }
    void OnNoticeUpdate();
    void OnBlink();
    void ShowSpeaker(bool isLoud);
    void OnNoticeButtonClick();
    ComPtr<ZRRoomNoticeCtrl> BuildNoticePanel();
    void CloseNoticePanel() { m_panel.Close(); }

    ComPtr<IZRRoomNotice> m_notice;
    ComPtr<IQVElement> m_button;
    ZRWindowHolder<ZRRoomNoticeCtrl> m_panel;
    bool m_isFirstReport = true;
    std::pair<uint64_t, std::u16string> m_seen; // id and text of the last notice that the panel has shown
    bool m_blinkPhase = false;

    QVListener m_listener;
    EventSink<IZRRoomNoticeEvt> m_noticeEvents;
    CKZTimerCallbackPtr m_blink{[this](uint32_t) { OnBlink(); }};
    AsyncTask::ScopedRunnableMethodFactory<ZRRoomNoticePlugin> m_tasks{this};
};
