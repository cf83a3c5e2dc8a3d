#include "ZRMain_old/App/Plugin/VisitorList/ZRVisitorListCtrl.h"

#include "ZRMain_old/App/ZRAppUtil.h"

ZRVisitorListCtrl::ZRVisitorListCtrl()
{
    m_visitorEvents->OnVisitorList = [this](IZRVisitorMgr*, uint32_t pageNo, uint32_t code)
    { OnVisitorList(pageNo, code); };
}

HRESULT ZRVisitorListCtrl::Create(IQVElement* parent, IKZData*)
{
    const auto room = ZRAppUtil::GetRoom(m_plugin.Lock());
    m_visitors = room ? room->GetVisitorMgr() : nullptr;
    if (!m_visitors ||
        FAILED(LoadLayout(u"platformxtml_old:VisitorList\\VisitorList.xml|VisitorListPage", parent)))
        return E_FAIL;
    if (!m_rows.Init({.view = Find<IQVListView>(u"VisitorListView"),
                      .frame = u"platformxtml_old:VisitorList\\VisitorList.xml|ItemFrame",
                      .prepare = [this](auto& row) { row.SetPlugin(m_plugin.Lock()); },
                      .bind = [](auto& row, auto& visitor, size_t) { row.SetVisitor(*visitor); }}))
        return E_FAIL;
    if (!m_pager.Init({.page = this,
                       .previousButton = u"Forward",
                       .nextButton = u"Backward",
                       .previous = [this] { return FetchPreviousPage(); },
                       .next = [this] { return FetchNextPage(); },
                       .retry = [this] { return m_visitors->RefetchCurPage(), S_OK; }}))
        return E_FAIL;
    m_visitorEvents.SetEvtSrc(m_visitors);
    // Loads the page that the manager holds already, or else the first.
    m_pager.Retry();
    return S_OK;
}

void ZRVisitorListCtrl::OnDestroy()
{
    m_visitorEvents.ResetEvtSrc();
    ControlBase::OnDestroy();
}

HRESULT ZRVisitorListCtrl::FetchPreviousPage()
{
    m_rows.SetEntries({});
    m_pager.SetHasPrevious(false);
    return m_visitors->FetchPreviousPage();
}

HRESULT ZRVisitorListCtrl::FetchNextPage()
{
    m_rows.SetEntries({});
    m_pager.SetHasNext(false);
    return m_visitors->FetchNextPage();
}

void ZRVisitorListCtrl::OnVisitorList(uint32_t pageNo, uint32_t code)
{
    if (code != 0)
        return m_pager.OnFailed();
    m_rows.SetEntries(m_visitors->GetVisitorList());
    m_pager.OnShown(pageNo > 1, pageNo >= 1 && pageNo < m_visitors->GetPageCount());
}
