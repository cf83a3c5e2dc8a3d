#pragma once

#include "Platform/Core/Timer.h"
#include "Platform/Gui/IQVWin.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Plugin/TruthActGame/TruthGameHelpers.h"

// The pop-up with the library of questions. The pop-up follows the window that it lies on, and closes soon
// after a press beside it.
struct IAskingQuestionLibWnd : ComExtension<IAskingQuestionLibWnd, IQVPopupWin>
{
    static constexpr GUID iid = "{DFEA2E15-5885-4955-82E4-F5FE3F1A5A26}"_guid;

    // To be called before Create.
    virtual void SetQuestionHandler(TruthActGame::QuestionHandler handler) = 0;
};

class AskingQuestionLibWnd : public ControlBase<IAskingQuestionLibWnd>
{
public:
    static constexpr GUID clsid = "{628BF21F-FB25-4549-897D-33F961B53EFA}"_guid;

    AskingQuestionLibWnd();

    // Shows the pop-up over the parent. If that fails, the pop-up is destroyed.
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void SetQuestionHandler(TruthActGame::QuestionHandler handler) override
    {
        m_onSelect = std::move(handler);
    }

private:
    void OnDestroy() override;
    void UpdatePosition();

    TruthActGame::QuestionHandler m_onSelect;
    ComPtr<IQVElement> m_parent;
    CKZTimerCallbackPtr m_closeTimer;
};
