#pragma once

#include "Platform/Gui/IQVText.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Plugin/TruthActGame/TruthGameHelpers.h"

// A question of the library, to be picked by a click.
struct IZRQuestionLibItem : ComExtension<IZRQuestionLibItem, IQVControl>
{
    static constexpr GUID iid = "{F6730AA0-8E2C-4823-A196-FFD00B049DEC}"_guid;

    virtual void SetQuestionHandler(TruthActGame::QuestionHandler handler) = 0;
    // An empty question is refused.
    virtual HRESULT SetData(std::u16string_view question) = 0;
};

class ZRQuestionLibItem : public ControlBase<IZRQuestionLibItem>
{
public:
    static constexpr GUID clsid = "{74911367-4C42-4609-8368-2BF929EEE9E5}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void SetQuestionHandler(TruthActGame::QuestionHandler handler) override
    {
        m_onSelect = std::move(handler);
    }
    HRESULT SetData(std::u16string_view question) override;

private:
    void Select();

    TruthActGame::QuestionHandler m_onSelect;
    ComPtr<IQVText> m_question;
};
