#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/MessageLoop.h"
#include "Platform/Gui/IQVTipWin.h"
#include "Platform/Gui/Wait.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomMgr.h"
#include "ZRMain_old/App/Ctrl/ZRWindowHolder.h"
#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"

// Two buttons of the title bar: the star, which makes the room a favourite or no longer one, and the ticket,
// which copies an invitation.
class ZRRoomFavoritePlugin : public ComClass<IZRPluginImpl<>>
{
public:
    static constexpr GUID clsid = "{08158037-EE57-4641-B53D-47375D947CB8}"_guid;

    ZRRoomFavoritePlugin();

private:
    void OnInit() override;
    void OnUninit() override;

    ComPtr<IQVElement> TakeButton(std::u16string_view name, void (ZRRoomFavoritePlugin::*onClick)());
    void ReportClick(std::u16string_view module);

    void OnFavorRoomClick();
    void OnFavorRoomCallback(uint32_t code);
    void UpdateFavorButton();
    void ShowFavorMsgBox();
    void ShowFavorFailPrompt();

    void OnFlyTicketClick();

    ComPtr<IZRRoomMgr> m_rooms;
    ComPtr<IQVElement> m_star;
    std::shared_ptr<void> m_waitForList;
    ComPtr<IQVElement> m_ticket;
    ZRWindowHolder<IQVTipWin> m_tip;

    QVListener m_listener;
    EventSink<IZRRoomMgrEvt> m_roomEvents;
    AsyncTask::ScopedRunnableMethodFactory<ZRRoomFavoritePlugin> m_tasks{this};
};
