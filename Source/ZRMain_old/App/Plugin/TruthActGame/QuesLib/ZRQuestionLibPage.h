#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"
#include "ZRMain_old/App/Ctrl/ZRRowList.h"
#include "ZRMain_old/App/Plugin/TruthActGame/QuesLib/ZRQuestionLibItem.h"

// The page of the library that the manager holds, and the button for the next one.
struct IZRQuestionLibPage : ComExtension<IZRQuestionLibPage, IQVControl>
{
    static constexpr GUID iid = "{D7F9936A-F0CE-4620-9AB3-A95DB926163D}"_guid;

    // To be called before Create.
    virtual void SetQuestionHandler(TruthActGame::QuestionHandler handler) = 0;
};

class ZRQuestionLibPage : public ControlBase<IZRQuestionLibPage>
{
public:
    static constexpr GUID clsid = "{8CE9F823-06E1-4E1D-9A53-F1E0D368D3FE}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void SetQuestionHandler(TruthActGame::QuestionHandler handler) override
    {
        m_onSelect = std::move(handler);
    }

private:
    void OnDestroy() override { m_gameEvents.ResetEvtSrc(); }

    TruthActGame::QuestionHandler m_onSelect;
    ComPtr<IZRTruthActGameMgr> m_game;
    ZRRowList<std::u16string, ZRQuestionLibItem> m_rows;
    EventSink<IZRTruthActGameMgrEvt> m_gameEvents;
};
