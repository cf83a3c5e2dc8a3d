#include "ZRMain_old/App/Plugin/BigScreen/Result/ZRDatingResultPage.h"

#include "Platform/Core/Log.h"
#include "ZRMain_old/App/Plugin/BigScreen/Result/ZRLoverPairAniItem.h"
#include "ZRMain_old/App/Plugin/BigScreen/Result/ZRLoverPairItem.h"
#include "ZRMain_old/App/Plugin/BigScreen/Stagecraft.h"

#include <algorithm>

namespace
{
// The couple's item knows only users, so the animation that a seat asks for is stored in its user.
ComPtr<IZRUser> GetPairUser(IZRSeat* seat)
{
    const auto user = seat ? seat->GetUser() : nullptr;
    if (user)
        user->SetSwfId(seat->GetSwfId());
    return user;
}
} // namespace

ZRDatingResultPage::ZRDatingResultPage()
{
    m_stageEvents->OnLoverChoiceChange = [this](IZRSeat* chooser, IZRSeat* chosen, bool isPair)
    { OnLoverChoiceChange(chooser, chosen, isPair); };
    // Users who enter now may have missed couples that have left, so they are not told that there were none.
    m_stageEvents->OnResultInited = [this] { m_failTip->SetHidden(!m_pairs.empty() || !m_hasStageBefore); };
}

ZRDatingResultPage::~ZRDatingResultPage() = default;

HRESULT ZRDatingResultPage::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:BigScreen.xml|ShowResultPage", parent)))
        return E_FAIL;
    m_defaultImage = Find(u"DefaultImage");
    m_failTip = Find(u"FailTip");
    return m_defaultImage && m_failTip ? S_OK : E_FAIL;
}

void ZRDatingResultPage::OnStageChange(IZRDatingList* seats, IZRDatingStage* stage)
{
    m_defaultImage->SetHidden(false);
    const auto result = Query<IZRStageShowResult>(stage);
    if (!result)
        return;
    m_stageEvents.SetEvtSrc(result, true);
    m_hasStageBefore = result->GetStageNo() != -1;
    // A stage that has not started yet knows no choices. It announces them later.
    for (uint32_t i = 0; seats && i < seats->GetSeatCount(ZRSeatType::Male); ++i)
    {
        const auto seat = seats->GetSeat(ZRSeatType::Male, i);
        const auto [chosen, isPair] = result->GetLoverSeat(seat);
        if (isPair)
            Util::Log::Write(Util::Log::Information, u"GiftPage", u"hasPair");
        OnLoverChoiceChange(seat, chosen, isPair);
    }
}

void ZRDatingResultPage::OnStageLeave()
{
    m_stageEvents.ResetEvtSrc();
    for (const auto& item : std::exchange(m_queue, {}))
        item->Destroy();
    m_pairs.clear();
    m_shownChoosers.clear();
    if (const auto list = std::exchange(m_resultList, nullptr))
        list->Destroy();
    for (const auto& element : {m_defaultImage, m_failTip, m_aniContainer})
        if (element)
            element->SetHidden(true);
}

void ZRDatingResultPage::OnLoverChoiceChange(IZRSeat* chooser, IZRSeat* chosen, bool isPair)
{
    if (!isPair || !chooser || chooser->GetSeatType() != ZRSeatType::Male || IsDestroyed())
        return;
    const Pair pair{GetPairUser(chooser), GetPairUser(chosen)};
    if (pair.man && pair.woman && m_shownChoosers.insert(pair.man).second)
        ShowResult(pair);
}

void ZRDatingResultPage::ShowResult(const Pair& pair)
{
    Util::Log::Write(Util::Log::Information, u"GiftPage", u"ShowResult begin");
    m_defaultImage->SetHidden(true);
    m_failTip->SetHidden(true);
    if (std::ranges::find(m_pairs, pair) == m_pairs.end())
        m_pairs.push_back(pair);

    // Built now, so that the heads are loaded when the couple's turn comes.
    const bool isPlaying = !m_queue.empty();
    if (const auto item = BuildIn<ZRLoverPairAniItem>(m_aniContainer))
    {
        item->SetLovers(pair.man, pair.woman);
        m_queue.push_back(item);
    }
    if (!isPlaying)
        PlayNext();
}

void ZRDatingResultPage::PlayNext()
{
    if (m_aniContainer)
        m_aniContainer->SetHidden(m_queue.empty());
    if (!m_queue.empty())
        return ComPtr(m_queue.front())->StartAnimation([this] { OnAniDone(); });
    m_shownChoosers.clear();
    ShowResultList();
}

void ZRDatingResultPage::OnAniDone()
{
    m_queue.front()->Destroy();
    m_queue.pop_front();
    PlayNext();
}

void ZRDatingResultPage::ShowResultList()
{
    if (m_resultList)
        m_resultList->Destroy();
    m_resultList = Util::QV::CreateElementByXtml(u"platformxtml_old:BigScreen.xml|ResultList", this);
    for (const auto& [man, woman] : m_pairs)
        if (const auto line = BuildIn<ZRLoverPairItem>(m_resultList))
            line->SetLovers(man, woman);
}
