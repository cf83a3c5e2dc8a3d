#pragma once

#include "ZRMain_old/App/Ctrl/ZRRowList.h"
#include "ZRMain_old/App/Plugin/TruthActGame/ZRQuestionListItem.h"

// The questions of the game: a row for each guest who is sold, in the server's order.
struct IZRQuestionListPage : ComExtension<IZRQuestionListPage, IQVControl>
{
    static constexpr GUID iid = "{ED190C73-83D9-4957-8903-AA28641568E4}"_guid;
};

class ZRQuestionListPage : public ControlBase<IZRQuestionListPage>
{
public:
    static constexpr GUID clsid = "{023BF9B8-5BAA-4113-AE5C-EDA5EF18F51B}"_guid;

    // "type" is not 0 for the host.
    HRESULT Create(IQVElement* parent, IKZData* params = nullptr) override;

private:
    void OnDestroy() override { m_gameEvents.ResetEvtSrc(); }
    void ShowQuestions(IZRTruthActGameMgr* game);

    ZRRowList<ZRAskingQuesInfo, ZRQuestionListItem> m_rows;
    EventSink<IZRTruthActGameMgrEvt> m_gameEvents;
};
