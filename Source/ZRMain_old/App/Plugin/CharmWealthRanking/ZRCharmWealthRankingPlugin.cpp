#include "ZRMain_old/App/Plugin/CharmWealthRanking/ZRCharmWealthRankingPlugin.h"

#include "Platform/Core/Clock.h"
#include "Platform/Windows/System.h"
#include "ZRMain_old/App/Plugin/CharmWealthRanking/ZRRankingListCtrl.h"
#include "ZRMain_old/App/ZRAppUtil.h"

namespace
{
// Milliseconds
constexpr uint64_t pollInterval = 100;
constexpr uint64_t timeBetweenRequests = 9000;

constexpr struct Tab
{
    ZRRankingType type;
    std::u16string_view label;
    std::u16string_view focus;
} tabs[] = {{ZRRankingType::Charm, u"BtnCharmRanking", u"ImgLeftFocus"},
            {ZRRankingType::Wealth, u"BtnWealthRanking", u"ImgRightFocus"}};
} // namespace

void ZRCharmWealthRankingPlugin::OnInit()
{
    if (const auto screen = GetPluginCenter()->GetRegion(ZRRegion::BigScreen))
        m_container = screen->FindByName(u"GiftScreenContainer");
    if (m_container)
        CreateHeadTitle();
    m_rankings = Util::Core::GetService<IZRCharmWealthRankingMgr>();
    if (m_rankings)
        m_rankings->SetRoomID(ZRAppUtil::GetRoomId(this));
}

void ZRCharmWealthRankingPlugin::OnUninit()
{
    m_listener.LeaveAll();
    m_poll.Erase();
    for (const auto& [type, list] : std::exchange(m_lists, {}))
        list->Destroy();
    if (m_headTitle)
        m_headTitle->Destroy();
    if (m_rankings)
        m_rankings->ClearRankingLists();
}

void ZRCharmWealthRankingPlugin::CreateHeadTitle()
{
    m_headTitle =
        Util::QV::CreateElementByXtml(u"platformxtml_old:CharmWeathRanking.xml|HeadTitle", m_container);
    if (!m_headTitle)
        return;
    for (const Tab& tab : tabs)
        for (const uint32_t event : {QVEvent::Enter, QVEvent::Leave})
            m_listener.On(m_headTitle->FindByName(tab.label), event,
                          [=, this](IQVElement* label, IKZData*)
                          { OnTabEvent(*label, tab.type, event == QVEvent::Enter); });
}

void ZRCharmWealthRankingPlugin::OnTabEvent(IQVElement& tab, ZRRankingType type, bool hasPointer)
{
    tab.SetAttribute("color", hasPointer ? u"rankingTabLit" : u"rankingTab");
    if (hasPointer)
        ShowRankingList(type);
    else
        m_poll.SetInterval(pollInterval);
    RequestIfStale();
}

// Both lists are built together, since one answer of the server fills both.
void ZRCharmWealthRankingPlugin::ShowRankingList(std::optional<ZRRankingType> shown)
{
    for (const Tab& tab : tabs)
    {
        auto& list = m_lists[tab.type];
        if (!list)
        {
            const auto control = Make<ZRRankingListCtrl>();
            control->SetRanking(this, tab.type);
            control->Create(m_container);
            list = control;
        }
        list->SetHidden(tab.type != shown);
        if (const auto focus = m_headTitle->FindByName(tab.focus))
            focus->SetHidden(tab.type != shown);
    }
}

void ZRCharmWealthRankingPlugin::RequestIfStale()
{
    if (!m_rankings || (m_lastRequest && Clock::Now64() - *m_lastRequest < timeBetweenRequests))
        return;
    m_lastRequest = Clock::Now64();
    m_rankings->RequestCharmWealthRankings();
}

void ZRCharmWealthRankingPlugin::OnPoll()
{
    if (m_container->GetScreenRect().Contains(GetCursorPos()))
        return;
    m_poll.Erase();
    ShowRankingList(std::nullopt);
}
