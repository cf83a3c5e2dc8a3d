#include "ZRMain_old/App/Plugin/TruthActGame/ZRQuestionListPage.h"

#include "ZRMain_old/App/Plugin/TruthActGame/TruthGameHelpers.h"

using namespace TruthActGame;

HRESULT ZRQuestionListPage::Create(IQVElement* parent, IKZData* params)
{
    if (FAILED(LoadLayout(u"platformxtml:TruthGame.xml|QuestionListPage", parent)))
        return E_FAIL;
    const bool isHost = params && params->GetNumber<int32_t>("type") != 0;
    Note(u"是否是主持人操作%d", isHost);
    const auto view = Find<IQVListView>(u"QuestionListView");
    if (view)
        view->GetScrollBar()->SetStyle(u"PaperScrollBar");
    m_rows.Init(
        {.view = view,
         .frame = u"platformxtml:TruthGame.xml|ItemFrame",
         .prepare = [=](ZRQuestionListItem& row) { row.SetHostMode(isHost); },
         .bind = [](ZRQuestionListItem& row, const ZRAskingQuesInfo& info, size_t) { row.SetData(info); },
         .whileEmpty = {Find(u"EmptyTip")}});

    const auto game = Util::Core::GetService<IZRTruthActGameMgr>();
    m_gameEvents->OnTruthActGameCallBack = [this](IZRTruthActGameMgr* source, int32_t)
    { ShowQuestions(source); };
    m_gameEvents.SetEvtSrc(game);
    ShowQuestions(game);
    return S_OK;
}

void ZRQuestionListPage::ShowQuestions(IZRTruthActGameMgr* game)
{
    if (!game)
        return;
    m_rows.SetEntries(game->GetAskingQuesList());
    Note(u"刷新列表,个数%ld", int32_t(m_rows.GetEntries().size()));
}
