#include "ZRMain_old/App/Plugin/WealthList/ZRWealthListCtrl.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "ZRMain_old/App/ZRAppUtil.h"

HRESULT ZRWealthListCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:WealthList.xml|WealthListCtrl", parent)))
        return E_FAIL;
    if (!m_rows.Init({.view = Find<IQVListView>(u"ListScroll"),
                      .frame = u"platformxtml_old:WealthList.xml|ItemFrame",
                      .bind = [](auto& row, auto& entry, size_t index)
                      { row.SetEntry(uint32_t(index + 1), entry.uid, entry.wealth); },
                      .whileEmpty = {Find(u"EmptyTip")}}))
        return E_FAIL;
    m_requester.RequestWealthList(ZRAppUtil::GetRoomId(m_plugin.Lock()));
    return S_OK;
}

void ZRWealthListCtrl::OnWealthListReady()
{
    if (m_requester.GetWealthList().empty())
    {
        Util::Log::Write(Util::Log::Failure, u"WealthList", u"WealthList Empty!");
        if (const auto tip = Find<IQVLabel>(u"EmptyTip"))
            tip->SetText(KZLoadString(u"WealthListEmpty"));
    }
    m_rows.SetEntries(m_requester.GetWealthList());
}
