#include "ZRMain_old/App/Plugin/TruthActGame/ZRQuestionListItem.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/StandFor.h"
#include "ZRMain_old/App/Plugin/TruthActGame/TruthGameHelpers.h"

using namespace TruthActGame;

namespace
{
constexpr uint32_t askedColour = 0xFF556270;
constexpr uint32_t notAskedColour = 0xFF9EA8B2;
constexpr uint8_t notYetAlpha = 90; // of the mark, while there is no question
} // namespace

HRESULT ZRQuestionListItem::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:TruthGame.xml|QuestionListItem", parent)))
    {
        Util::Log::Write(Util::Log::Failure, u"ZRQuestionListItem", u"ZRQuestionListItem Create Fail");
        return E_FAIL;
    }
    m_head.SetElement(Find<IQVImage>(u"head"));
    SetShown(this, u"MarkQuesBtn", m_isHost);
    On(Find(u"MarkQuesBtn"), QVEvent::Click, [this] { OnStateBtnClick(); });
    return S_OK;
}

void ZRQuestionListItem::SetData(const ZRAskingQuesInfo& info)
{
    m_answerUid = info.answerUid;
    StandFor(this, info.answerUid);
    ShowAnswerUser(this, m_head, info.answerUid, info.seatId);
    SetTextOf(this, u"AskingName", info.askerName);
    if (const auto price = Find<IQVText>(u"price"))
    {
        price->SetText(Util::Text::FromNumber(info.price));
        price->SetTooltip(price->GetText());
    }
    if (const auto question = Find<IQVText>(u"question"))
    {
        const bool isAsked = info.state != ZRTruthState::Asking;
        question->SetText(isAsked ? info.question : KZLoadString(u"NotAskedYet"));
        // Long words may need a third line.
        question->SetTooltip(isAsked ? info.question : u"");
        question->SetTextColor(isAsked ? askedColour : notAskedColour);
    }
    if (const auto mark = Find<IQVButton>(u"MarkQuesBtn"))
    {
        mark->SetPicture(info.state == ZRTruthState::Finished ? u"platformres:truthActGame\\img_asked.png"
                                                              : u"platformres:truthActGame\\img_not_ask.png");
        mark->SetEnabled(info.state == ZRTruthState::Asked);
        mark->SetAlpha(info.state == ZRTruthState::Asking ? notYetAlpha : 255);
    }
}

void ZRQuestionListItem::OnStateBtnClick()
{
    const auto game = Util::Core::GetService<IZRTruthActGameMgr>();
    const ZRTruthState state = game ? game->GetUserState(m_answerUid) : ZRTruthState::None;
    if (state != ZRTruthState::Asking && state != ZRTruthState::Asked)
        return Note(u"用户状态%llu状态不对，点击", m_answerUid);
    game->AdminTruthAct(m_answerUid, ZRTruthOperation::EndQuestion);
    Note(u"主持人标记用户的问题已结束%llu", m_answerUid);
}
