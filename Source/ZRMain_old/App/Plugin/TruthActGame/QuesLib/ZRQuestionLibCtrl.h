#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Include/IZRBaseCtrl.h"
#include "ZRMain_old/App/Plugin/TruthActGame/TruthGameHelpers.h"

// What the library's pop-up holds: its title, and the page.
struct IZRQuestionLibCtrl : ComExtension<IZRQuestionLibCtrl, IZRBaseCtrl>
{
    static constexpr GUID iid = "{EF268F86-53E1-492D-BB59-C9A6721ABCDF}"_guid;

    // To be called before Create.
    virtual void SetQuestionHandler(TruthActGame::QuestionHandler handler) = 0;
};

class ZRQuestionLibCtrl : public ControlBase<IZRQuestionLibCtrl>
{
public:
    static constexpr GUID clsid = "{1D05058E-8C1C-4799-AA92-F19DDC597512}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void SetQuestionHandler(TruthActGame::QuestionHandler handler) override
    {
        m_onSelect = std::move(handler);
    }

private:
    TruthActGame::QuestionHandler m_onSelect;
};
