#pragma once

#include "ZRMain_old/App/Plugin/CharmWealthRanking/ZRRankingListPage.h"

// What drops down from a ranking's tab: a ground with the page on it.
class ZRRankingListCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{DE7EDD56-1BA9-4A9D-91F8-B585418642F7}"_guid;

    // To be called before Create.
    void SetRanking(IZRPlugin* plugin, ZRRankingType type) { m_page->SetRanking(plugin, type); }
    HRESULT Create(IQVElement* parent, IKZData* = nullptr) override
    {
        if (FAILED(LoadLayout(u"platformxtml_old:CharmWeathRanking.xml|RankingListCtrl", parent)))
            return E_FAIL;
        return m_page->Create(this);
    }

private:
    const ComPtr<ZRRankingListPage> m_page = Make<ZRRankingListPage>();
};
