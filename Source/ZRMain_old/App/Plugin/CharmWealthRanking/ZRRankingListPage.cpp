#include "ZRMain_old/App/Plugin/CharmWealthRanking/ZRRankingListPage.h"

#include "Platform/Core/StringTable.h"

void ZRRankingListPage::SetRanking(IZRPlugin* plugin, ZRRankingType type)
{
    m_plugin = plugin;
    m_type = type;
}

HRESULT ZRRankingListPage::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:CharmWeathRanking.xml|RankingListPage", parent)))
        return E_FAIL;
    const auto emptyTip = Find<IQVLabel>(u"FailTip");
    if (emptyTip)
        emptyTip->SetText(
            KZLoadString(m_type == ZRRankingType::Charm ? u"CharmEmptyTips" : u"WealthEmptyTips"));
    if (!m_rows.Init({.view = Find<IQVListView>(u"RankingListView"),
                      .frame = u"platformxtml_old:CharmWeathRanking.xml|ItemFrame",
                      .prepare = [this](auto& row) { row.SetPlugin(m_plugin.Lock()); },
                      .bind = [this](auto& row, auto&, size_t index) { ShowRow(row, index); },
                      .whileEmpty = {emptyTip, Find(u"ImgCrown")}}))
        return E_FAIL;

    m_rankings = Util::Core::GetService<IZRCharmWealthRankingMgr>();
    m_rankingEvents->OnCharmWealthRankingDownLoadCallBack = [this](IZRCharmWealthRankingMgr*, uint32_t)
    { m_rows.SetEntries(std::vector<std::monostate>(GetList().size())); };
    m_rankingEvents.SetEvtSrc(m_rankings);
    return S_OK;
}

ZRRankingList ZRRankingListPage::GetList() const
{
    return m_type == ZRRankingType::Charm ? m_rankings->GetCharmRankingList()
                                          : m_rankings->GetWealthRankingList();
}

// The manager clears its list without an event, so that a row may have lost its entry.
void ZRRankingListPage::ShowRow(ZRRankingListItem& row, size_t index)
{
    if (const ZRRankingList list = GetList(); index < list.size())
        row.SetData(list[index]);
}
