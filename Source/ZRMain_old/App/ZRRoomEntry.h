#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/MessageLoop.h"
#include "VUdod/Include/ZR/Core/HostEvents.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserModify.h"
#include "ZRMain_old/App/Include/IZRMainWnd.h"
#include "ZRMain_old/App/Include/IZRRoomEntry.h"
#include "ZRMain_old/App/ZRBootData.h"

#include <deque>

class ZRRoomEntry : public ComClass<IZRRoomEntry, IEventSrcImpl<IZRRoomEntryEvt>>
{
public:
    static constexpr GUID clsid = "{2515F797-476A-4590-9D9C-147CC2966828}"_guid;

    ZRRoomEntry();

    void Init(uint64_t showNo) override;
    void SetParams(IKZData* startValues) override;
    void SetWindow(IZRMainWnd* window) override { m_window = window; }
    void Enter() override;
    void Exit() override;
    ComPtr<IZRRoom> GetRoom() override { return m_room; }

private:
    // Where the entry's owner wants to be.
    enum class Goal
    {
        Out,
        In,
        InAfterExit // the room is on its way out, and is entered after that
    };

    uint64_t GetRoomId() const { return m_room ? m_room->GetId() : 0; }
    ZRRoomState GetRoomState() const { return m_room ? m_room->GetRoomState() : ZRRoomState::Out; }
    // 70001 for a request without a result.
    uint32_t GetFailure(ZRRoomRequest request) const;

    // Enters the room that was just left, unless Exit has been called meanwhile.
    void EnterAgain();
    void OnStateChange(ZRRoomState state, uint32_t flag);
    void OnEntered(uint32_t flag);
    void OnLeft(uint32_t flag);
    // Reports the state that the room was in already when Enter or Exit was called, unless the room has left
    // that state meanwhile.
    void OnEnterState(ZRRoomState state);
    void TellShell();

    // Fills the profile of a new user. False when there is nothing to fill it with.
    bool InitUserInfo();
    void OnCommit(uint32_t code);

    // --- Usage records

    void ScheduleEnterReports();
    // Sends at once what the last entry has not reported yet.
    void FinishEnterReports();
    void ReportStartParams();
    void ReportEnterRoom();
    void ReportQuitRoom();
    // Sends the reports of all exits at once, because an ending process runs no more tasks.
    void FinishQuitReports();
    std::u16string GetWindowSizeText() const;

    ComPtr<IZRRoom> m_room;
    uint64_t m_showNo = 0;
    ComPtr<IKZData> m_startValues = Make<IKZData>();
    ZRBootData m_bootData;
    ComPtr<IZRMainWnd> m_window;
    Goal m_goal = Goal::Out;
    bool m_processExits = false;

    uint32_t m_enterTick = 0;
    uint32_t m_timeConsumed = 0;
    bool m_isStartReportDue = false;
    bool m_isEnterReportDue = false;
    bool m_isQuitReportDue = false;
    std::deque<std::u16string> m_quitWindowSizes; // of the exits whose report is posted

    EventSink<IZRRoomEvt> m_roomEvents;
    EventSink<IZRUserModifyEvt> m_userEvents;
    ExtensionPtr<IProcessExitEvt> m_processEvents;
    AsyncTask::ScopedRunnableMethodFactory<ZRRoomEntry> m_tasks;
    AsyncTask::ScopedRunnableMethodFactory<ZRRoomEntry> m_enterReports;
};
