#include "ZRMain_old/App/Plugin/Chat/ZRAtPeerListCtrl.h"

#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "ZRMain_old/App/ZRAppUtil.h"

HRESULT ZRAtPeerListCtrl::Create(IQVElement* parent, IKZData*)
{
    if (!parent || FAILED(LoadLayout(u"platformxtml:Chat\\AtPeerList.xml|AtPeerListCtrl", parent)))
        return E_FAIL;
    m_view = Find<IQVListView>(u"AtPeerListView");
    if (!m_rows.Init({.view = m_view,
                      .frame = u"platformxtml:Chat\\AtPeerList.xml|ItemFrame",
                      .prepare = [this](ZRAtPeerListItem& row) { row.SetPlugin(m_plugin.Lock()); },
                      .bind = [this](ZRAtPeerListItem& row, const auto& visitor, size_t index)
                      { ShowRow(row, *visitor, index); }}))
        return E_FAIL;
    if (const auto page = parent->GetParent())
        OnMessageOf(page, QVMsg::Sized, [this](QVMessage&) { FitHeight(); });
    return S_OK;
}

ComPtr<IZRVisitorMgr> ZRAtPeerListCtrl::GetVisitorMgr() const
{
    const auto room = ZRAppUtil::GetRoom(m_plugin.Lock());
    return room ? room->GetVisitorMgr() : nullptr;
}

HRESULT ZRAtPeerListCtrl::SearchByNick(std::u16string_view key)
{
    const auto visitors = GetVisitorMgr();
    return Show(visitors ? visitors->SearchVisitorsByNick(key) : ZRVisitors());
}

HRESULT ZRAtPeerListCtrl::ShowUsers(std::span<const uint64_t> uids)
{
    const auto visitors = GetVisitorMgr();
    return Show(visitors ? visitors->FindVisitorsByUids(uids) : ZRVisitors());
}

HRESULT ZRAtPeerListCtrl::Show(ZRVisitors candidates)
{
    const auto frame = GetParent();
    if (!frame)
        return E_FAIL;
    const bool isEmpty = candidates.empty();
    // Another search starts at the top.
    m_marked = 0;
    m_rows.SetEntries({});
    m_rows.SetEntries(std::move(candidates));
    SetHidden(isEmpty);
    frame->SetHidden(isEmpty);
    FitHeight();
    return isEmpty ? E_FAIL : S_OK;
}

ComPtr<IZRVisitor> ZRAtPeerListCtrl::GetMarked() const
{
    const auto& candidates = m_rows.GetEntries();
    return candidates.empty() ? nullptr : candidates[size_t(m_marked)];
}

void ZRAtPeerListCtrl::MoveMark(int32_t step)
{
    m_marked = std::clamp(m_marked + step, 0, m_view->GetItemCount() - 1);
    const int32_t top = m_marked * m_view->GetRowHeight();
    const int32_t hidden = m_view->GetSize().cy - m_view->GetRowHeight();
    m_view->SetScrollPos(std::clamp(m_view->GetScrollPos(), top - hidden, top));
    m_rows.Refresh();
}

void ZRAtPeerListCtrl::ShowRow(ZRAtPeerListItem& row, IZRVisitor& visitor, size_t index)
{
    row.SetVisitor(visitor);
    row.SetStyle(int32_t(index) == m_marked ? u"AtPeerRowMarked" : u"AtPeerRow");
    if (const auto line = row.GetParent()->FindByName(u"splitLine"))
        line->SetHidden(index + 1 == m_rows.GetEntries().size());
}

void ZRAtPeerListCtrl::FitHeight()
{
    const int32_t rowHeight = m_view->GetRowHeight();
    const int32_t fitting = std::max(1, GetParent()->GetRect().bottom / rowHeight);
    SetSize(GetSize().cx, rowHeight * std::min(fitting, m_view->GetItemCount()));
}
