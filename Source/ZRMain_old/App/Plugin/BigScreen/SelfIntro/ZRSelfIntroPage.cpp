#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/ZRSelfIntroPage.h"

#include "ZRMain_old/App/Plugin/BigScreen/Stagecraft.h"

ZRSelfIntroPage::ZRSelfIntroPage()
{
    m_stageEvents->OnSelfIntroVipChange = [this](ZRSelfIntroState state, IZRSeat* first, IZRSeat* second)
    { OnSelfIntroVipChange(state, first, second); };
}

HRESULT ZRSelfIntroPage::Create(IQVElement* parent, IKZData*)
{
    return LoadLayout(u"platformxtml_old:BigScreen.xml|SelfIntroPage", parent);
}

void ZRSelfIntroPage::OnStageChange(IZRDatingList* seats, IZRDatingStage* stage)
{
    m_seats = seats;
    const auto intro = Query<IZRStageSelfIntro>(stage);
    m_stageEvents.SetEvtSrc(intro, true);
    if (!intro)
        return OnSelfIntroVipChange(ZRSelfIntroState::Nobody, nullptr, nullptr);
    auto speaking = intro->GetSpeakingSeats();
    speaking.resize(2);
    OnSelfIntroVipChange(intro->GetSelfIntroState(), speaking[0], speaking[1]);
}

void ZRSelfIntroPage::OnStageLeave()
{
    m_stageEvents.ResetEvtSrc();
    HideSubPage();
}

void ZRSelfIntroPage::OnSelfIntroVipChange(ZRSelfIntroState state, IZRSeat* first, IZRSeat* second)
{
    HideSubPage();
    // The event may have been under way when the window closed.
    if (IsDestroyed())
        return;
    switch (state)
    {
    case ZRSelfIntroState::One: return Show(m_vipInfo, first);
    case ZRSelfIntroState::Pair: return Show(m_dialog, first, second);
    case ZRSelfIntroState::SameRowPair: return Show(m_pk, first, second);
    default: return Show(m_vipInfo, m_seats ? m_seats->GetHostSeat() : nullptr);
    }
}

template <class SubPage, class... Seats>
void ZRSelfIntroPage::Show(ComPtr<SubPage>& subPage, Seats... seats)
{
    if (!subPage)
        subPage = BuildIn<SubPage>(this);
    if (!subPage)
        return;
    if constexpr (sizeof...(seats) == 1)
        subPage->SetSeat(seats...);
    else
        subPage->SetSeats(seats...);
    m_current = subPage;
    m_current->SetHidden(false);
    m_current->Start();
}

void ZRSelfIntroPage::HideSubPage()
{
    if (const auto shown = std::exchange(m_current, nullptr))
    {
        shown->SetHidden(true);
        shown->Stop();
    }
}
