#pragma once

#include "ZRMain_old/App/Ctrl/ZRRowList.h"
#include "ZRMain_old/App/Plugin/CharmWealthRanking/ZRRankingListItem.h"

#include <variant>

// The page of one ranking, with a crown while the ranking is empty. The page is blank until the manager's
// first event, and is kept up to date also while it is hidden.
class ZRRankingListPage : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{851E9C28-AFDB-49C6-B3AE-0F983A27970E}"_guid;

    // To be called before Create.
    void SetRanking(IZRPlugin* plugin, ZRRankingType type);
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

private:
    void OnDestroy() override { m_rankingEvents.ResetEvtSrc(); }
    ZRRankingList GetList() const;
    void ShowRow(ZRRankingListItem& row, size_t index);

    WeakPtr<IZRPlugin> m_plugin;
    ZRRankingType m_type = ZRRankingType::Charm;
    ComPtr<IZRCharmWealthRankingMgr> m_rankings;
    // The rows read the manager's list, so that no gift has to copy it. Only their number is kept here.
    ZRRowList<std::monostate, ZRRankingListItem> m_rows;
    EventSink<IZRCharmWealthRankingMgrEvt> m_rankingEvents;
};
