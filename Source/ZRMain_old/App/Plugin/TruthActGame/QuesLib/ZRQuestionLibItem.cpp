#include "ZRMain_old/App/Plugin/TruthActGame/QuesLib/ZRQuestionLibItem.h"

HRESULT ZRQuestionLibItem::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:TruthGame.xml|QuestionLibItem", parent)))
    {
        Util::Log::Write(Util::Log::Failure, u"ZRQuestionLibItem", u"ZRQuestionLibItem Create Fail");
        return E_FAIL;
    }
    m_question = Find<IQVText>(u"question");
    if (m_question)
        OnMessageOf(m_question, QVMsg::LeftClick, [this](QVMessage&) { Select(); });
    return S_OK;
}

HRESULT ZRQuestionLibItem::SetData(std::u16string_view question)
{
    if (question.empty() || !m_question)
        return E_FAIL;
    m_question->SetText(question);
    m_question->SetTooltip(question);
    return S_OK;
}

// Copies the question and the handler, because the handler closes the library and destroys this row.
void ZRQuestionLibItem::Select()
{
    const std::u16string question = m_question->GetText();
    TruthActGame::Note(u"选择的问题为： %s", question);
    if (const auto select = m_onSelect)
        select(question);
}
