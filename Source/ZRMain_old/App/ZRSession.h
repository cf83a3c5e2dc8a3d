#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/Listener.h"
#include "VUdod/Include/ZR/Core/HostEvents.h"
#include "VUdod/Include/ZR/Core/IZRAppContext.h"
#include "ZRMain_old/App/Include/IZRPluginCenter.h"
#include "ZRMain_old/App/Include/IZRRoomEntry.h"
#include "ZRMain_old/App/Include/IZRSession.h"

class ZRSession : public ComClass<IZRSessionOld>
{
public:
    static constexpr GUID clsid = "{C7DB093B-462D-40F6-B776-B9A0FA9178D3}"_guid;

    ZRSession();
    ~ZRSession() override;

    void SetParentElement(IZRAppContext* context) override { m_appContext = context; }
    HRESULT Start(uint64_t showNo, IQVWin* hostWindow, IKZData* startValues) override;
    HRESULT Stop() override;

    ComPtr<IZRRoom> GetRoom() override { return m_roomEntry ? m_roomEntry->GetRoom() : nullptr; }
    ComPtr<IZRMainWnd> GetMainWnd() override { return m_mainWnd; }
    ComPtr<IZRPluginCenter> GetPluginCenter() override { return m_pluginCenter; }

private:
    enum class State : int32_t
    {
        Created = 0,
        Entering = 1,
        InRoom = 2,
        Stopping = 3,
        Stopped = 4
    };

    // True if the room is being left or has been left, so that nobody waits for it any more.
    bool IsLeaving() const;
    void ChooseRoom(uint64_t showNo);

    void OnRoomEnter(uint32_t code, std::u16string_view text);
    void OnEnterFailed(uint32_t code, std::u16string_view text);
    void OnRoomExit();
    void OnSelfBeKickOutRoom();
    void OnProcessExit();
    void ReleaseExitLock();
    void OnMainWndClose();

    bool OpenMainWnd();
    void CloseMainWnd();
    void Prompt(IQVWin* owner, std::u16string_view text, std::u16string_view secondButton = {});

    State m_state = State::Created;
    uint64_t m_showNo = 0;
    ComPtr<IZRAppContext> m_appContext;
    ComPtr<IQVWin> m_hostWindow;
    ComPtr<IZRRoomEntry> m_roomEntry;
    ComPtr<IZRMainWnd> m_mainWnd;
    ComPtr<IZRPluginCenter> m_pluginCenter;
    // The process waits until the room has been left.
    bool m_holdsExitLock = false;

    EventSink<IZRRoomEntryEvt> m_entryEvents;
    ExtensionPtr<IProcessExitEvt> m_processEvents;
    QVListener m_listener;
};
