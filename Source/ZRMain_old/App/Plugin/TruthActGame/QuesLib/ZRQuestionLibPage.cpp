#include "ZRMain_old/App/Plugin/TruthActGame/QuesLib/ZRQuestionLibPage.h"

#include "VUdod_old/Protocol/Commands.h"

HRESULT ZRQuestionLibPage::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:TruthGame.xml|QuestionLibPage", parent)))
        return E_FAIL;
    m_game = Util::Core::GetService<IZRTruthActGameMgr>();
    if (!m_game)
        return S_OK;
    m_rows.Init({.view = Find<IQVListView>(u"QuestionLibView"),
                 .frame = u"platformxtml:TruthGame.xml|LibItemFrame",
                 .prepare = [this](ZRQuestionLibItem& row) { row.SetQuestionHandler(m_onSelect); },
                 .bind = [](ZRQuestionLibItem& row, const std::u16string& question, size_t)
                 { row.SetData(question); },
                 .whileEmpty = {Find(u"EmptyTip")}});
    m_rows.SetEntries(m_game->GetQuestionsLib());

    On(Find(u"BtnNextPage"), QVEvent::Click, [this] { m_game->QueryQuestionsLib(ZRQuesLibPage::Next); });
    m_gameEvents->OnTruthActGameCallBack = [this](IZRTruthActGameMgr*, int32_t type)
    {
        if (type == int32_t(Command::GetQuestionsList))
            m_rows.SetEntries(m_game->GetQuestionsLib());
    };
    m_gameEvents.SetEvtSrc(m_game);
    return S_OK;
}
