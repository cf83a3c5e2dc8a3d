#pragma once

#include "Platform/Gui/IQVWin.h"
#include "ZRMain_old/App/Plugin/TruthActGame/ZRQuestionListCtrl.h"

// The window around the questions of the game.
struct IAskingQuesListWnd : ComExtension<IAskingQuesListWnd, IQVStandardWin>
{
    static constexpr GUID iid = "{3AAB5EDD-0462-4A9C-9F8B-FC0AE24F3F66}"_guid;

    // Turns the open window to the guest whose icon was clicked last, if the user may ask that guest.
    virtual void TurnToClicked() = 0;
};

class AskingQuesListWnd : public ControlBase<IAskingQuesListWnd>
{
public:
    static constexpr GUID clsid = "{B2270F43-55D7-4AD4-8577-62418307BC6F}"_guid;

    // Shows the window over the parent; "type" is not 0 for the host. After a failure, the window is
    // destroyed.
    HRESULT Create(IQVElement* parent, IKZData* params = nullptr) override;
    void TurnToClicked() override;

private:
    const ComPtr<IZRQuestionListCtrl> m_content = Make<ZRQuestionListCtrl>();
};
