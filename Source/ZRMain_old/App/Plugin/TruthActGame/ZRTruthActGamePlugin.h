#pragma once

#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"
#include "ZRMain_old/App/Ctrl/ZRWindowHolder.h"
#include "ZRMain_old/App/Include/IZRTruthActGamePlugin.h"
#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"
#include "ZRMain_old/App/Plugin/TruthActGame/AskingQuesListWnd.h"
#include "ZRMain_old/App/Plugin/TruthActGame/ZRTruthActGameCtrl.h"

// The truth game of a room: it gives the manager the room, puts the game's screen over the introductions, and
// owns the one window of the questions.
class ZRTruthActGamePlugin : public ComClass<IZRPluginImpl<IZRTruthActGamePlugin>>
{
public:
    static constexpr GUID clsid = "{978BEE30-CE11-4DC8-A41F-98B1549C320B}"_guid;

    ZRTruthActGamePlugin();

    void ShowQuestions() override;

private:
    void OnInit() override;
    void OnUninit() override;
    void OnHostChange(IZRUser* host);
    ComPtr<ZRTruthActGameCtrl> CreateGameCtrl();

    ComPtr<IZRTruthActGameMgr> m_game;
    ZRWindowHolder<ZRTruthActGameCtrl> m_screen; // from the first game on
    ZRWindowHolder<IAskingQuesListWnd> m_questions;

    CKZTimerCallbackPtr m_firstQuery;
    EventSink<IZRTruthActGameMgrEvt> m_gameEvents;
    EventSink<IZRSeatEvt> m_hostSeatEvents;
};
