#pragma once

#include "Platform/Gui/IQVRichEdit.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"
#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"
#include "ZRMain_old/App/Ctrl/ZRWindowHolder.h"
#include "ZRMain_old/App/Include/IZRBaseCtrl.h"
#include "ZRMain_old/App/Plugin/TruthActGame/TruthGameHelpers.h"

// What the window of the questions holds: the guest for whom it was opened, all questions of the game, and
// for whoever has won that guest's auction the box to ask in.
struct IZRQuestionListCtrl : ComExtension<IZRQuestionListCtrl, IZRBaseCtrl>
{
    static constexpr GUID iid = "{2115D298-9949-4F2F-B9F7-12DB1286E980}"_guid;

    // Shows the guest whose icon was clicked last. False, and nothing changes, if the user may not ask that
    // guest.
    virtual bool TurnToClicked() = 0;
    // Gives the focus to the box for the question, if the user may ask one.
    virtual void FocusInput() = 0;
};

class ZRQuestionListCtrl : public ControlBase<IZRQuestionListCtrl>
{
public:
    static constexpr GUID clsid = "{28623638-5538-4B1A-9214-68A25181EC77}"_guid;

    ZRQuestionListCtrl();

    HRESULT Create(IQVElement* parent, IKZData* params = nullptr) override;
    bool TurnToClicked() override;
    void FocusInput() override;

private:
    void OnDestroy() override { m_gameEvents.ResetEvtSrc(); }
    void OnGameEvent(int32_t type);
    void ShowGuest();
    void ShowInput();
    void OnInputChanged();
    void OnSendButtonClick();
    void OnSelectQuesLibClick();
    void OnSelectQuestion(const std::u16string& question);

    ComPtr<IZRTruthActGameMgr> m_game;
    uint64_t m_answerUid = 0; // who is shown
    uint64_t m_askedUid = 0;  // for whom the question in the box is written
    ComPtr<IQVRichEdit> m_input;
    ZRHeadCtrlHelperBase m_head;
    ZRWindowHolder<> m_library;
    EventSink<IZRTruthActGameMgrEvt> m_gameEvents;
};
