#include "ZRMain_old/App/Plugin/TruthActGame/ZRQuestionListCtrl.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/StandFor.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Plugin/TruthActGame/QuesLib/AskingQuestionLibWnd.h"
#include "ZRMain_old/App/Plugin/TruthActGame/ZRQuestionListPage.h"

using namespace TruthActGame;

namespace
{
constexpr int32_t longestQuestion = 50;
}

ZRQuestionListCtrl::ZRQuestionListCtrl()
{
    m_gameEvents->OnTruthActGameCallBack = [this](IZRTruthActGameMgr*, int32_t type) { OnGameEvent(type); };
}

HRESULT ZRQuestionListCtrl::Create(IQVElement* parent, IKZData* params)
{
    if (FAILED(LoadLayout(u"platformxtml:TruthGame.xml|QuestionListCtrl", parent)))
        return E_FAIL;
    if (const auto place = Find(u"ListFrm"))
        Make<ZRQuestionListPage>()->Create(place, params);
    m_head.SetElement(Find<IQVImage>(u"head"));
    m_input = Find<IQVRichEdit>(u"InputEdit");
    m_game = Util::Core::GetService<IZRTruthActGameMgr>();
    if (!m_game)
        return S_OK;

    if (m_input)
    {
        m_input->SetLimit(longestQuestion);
        On(m_input, QVEvent::RichEditNotify, [this] { OnInputChanged(); });
        On(Find(u"BtnCommitQues"), QVEvent::Click, [this] { OnSendButtonClick(); });
        On(Find(u"selectQuesLib"), QVEvent::Click, [this] { OnSelectQuesLibClick(); });
        OnInputChanged();
    }
    m_gameEvents.SetEvtSrc(m_game);
    m_game->QueryQuestionsLib(ZRQuesLibPage::First);
    ShowGuest();
    return S_OK;
}

void ZRQuestionListCtrl::FocusInput()
{
    if (m_input)
        m_input->SetFocus();
}

bool ZRQuestionListCtrl::TurnToClicked()
{
    if (!m_game || !m_game->HasQuesAuthOfUser(m_game->GetCurAnswerUid()))
        return false;
    ShowGuest();
    return true;
}

void ZRQuestionListCtrl::OnGameEvent(int32_t type)
{
    // The user may be writing to the guest who is shown, so the window stays as it is.
    if (m_game->HasQuesAuthOfUser(m_answerUid))
        return ShowInput();
    // The window may cover the button that turns it, while the guest on the screen waits for a question.
    const uint64_t waiting = m_game->GetNowUid();
    const bool canAsk = m_game->HasQuesAuthOfUser(waiting).has_value();
    if (canAsk)
        m_game->SetCurAnswerUid(waiting);
    if (canAsk || type == int32_t(Command::SubmitQuestion))
        ShowGuest();
    else
        ShowInput();
}

void ZRQuestionListCtrl::ShowGuest()
{
    uint64_t uid = m_game->GetCurAnswerUid();
    if (const auto rights = m_game->GetQuesAuths(); !uid && !rights.empty())
        uid = rights.front().uid;
    // Fills the header, and not the whole control: the rows of the list have elements of the same names.
    if (const auto header = Find(u"AnswerFrm"); header && uid)
    {
        m_answerUid = uid;
        StandFor(this, uid);
        ShowAnswerUser(header, m_head, uid, m_game->GetUserSeatId(uid));
    }
    ShowInput();
}

// Shows the box for a question if the user has the right to ask the guest who is shown, and else hides it.
void ZRQuestionListCtrl::ShowInput()
{
    const auto right = m_game->HasQuesAuthOfUser(m_answerUid);
    SetShown(this, u"InputQuesFrm", right.has_value());
    if (!right)
        m_askedUid = 0; // the next right begins with an empty box
    if (!right || !m_input)
        return;
    SetTextOf(Find(u"InputQuesFrm"), u"price", Util::Text::FromNumber(right->price));
    if (std::exchange(m_askedUid, m_answerUid) != m_answerUid)
        m_input->Clear();
}

void ZRQuestionListCtrl::OnInputChanged()
{
    SetTextOf(this, u"TxtCount", Format(u"%d/%d", m_input->GetLength(), m_input->GetLimit()));
    SetShown(this, u"InputTipTxt", m_input->GetLength() == 0 && !m_input->IsComposing());
}

void ZRQuestionListCtrl::OnSendButtonClick()
{
    const std::u16string question = m_input->GetText();
    m_game->SubmitQuestion(m_answerUid, question);
    Note(u"对%llu 提交问题%s", m_answerUid, question);
}

void ZRQuestionListCtrl::OnSelectQuesLibClick()
{
    if (m_library.Get())
        return m_library.Close();
    const auto build = [this]() -> ComPtr<IQVWin>
    {
        const auto library = Make<AskingQuestionLibWnd>();
        library->SetQuestionHandler([this](const std::u16string& question) { OnSelectQuestion(question); });
        return SUCCEEDED(library->Create(GetParent())) ? library : nullptr;
    };
    m_library.Open(nullptr, build);
}

void ZRQuestionListCtrl::OnSelectQuestion(const std::u16string& question)
{
    m_input->SetText(question);
    m_input->SetSel(-1, -1);
    m_library.Close();
    FocusInput();
}
