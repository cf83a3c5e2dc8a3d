#include "ZRMain_old/App/Plugin/Profile/Adore/ZRAdorePages.h"

#include "Platform/Core/PlatformCore.h"
#include "Platform/Gui/IQVWin.h"
#include "ZRMain_old/App/Ctrl/Adore/ZRProfileUtils.h"

ZRAdoreMePage::ZRAdoreMePage()
    : ZRAdorePage({.needType = ZRAdoreNeedType::AdoringMe,
                   .layout = u"platformxtml:Adore\\Adore.xml|AdoreMe",
                   .listView = u"AdoreMeListView",
                   .rowFrame = u"platformxtml:Adore\\Adore.xml|AdoreMeItemFrame",
                   .locksClickedButton = true})
{
}

ZRAdoreOtherPage::ZRAdoreOtherPage()
    : ZRAdorePage({.needType = ZRAdoreNeedType::AdoredByMe,
                   .layout = u"platformxtml:Adore\\Adore.xml|AdoreOther",
                   .listView = u"AdoreOtherListView",
                   .rowFrame = u"platformxtml:Adore\\Adore.xml|AdoreOtherItemFrame",
                   .locksClickedButton = false})
{
}

template <class Row>
HRESULT ZRAdorePage<Row>::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(m_plan.layout, parent)))
        return E_FAIL;
    m_adores = Util::Core::CreateObject<IZRAdoreMgr>(IZRAdoreMgr::clsid);
    const bool hasRows =
        m_rows.Init({.view = Find<IQVListView>(m_plan.listView),
                     .frame = m_plan.rowFrame,
                     .prepare =
                         [this](Row& row)
                     {
                         row.SetPlugin(m_plugin.Lock());
                         row.onOutdated = [this] { Refresh(); };
                     },
                     .bind = [](Row& row, const ZRAdoreInfo& entry, size_t) { row.SetInfo(entry); }});
    const bool hasPager = m_pager.Init({.page = this,
                                        .previousButton = u"prevPageBtn",
                                        .nextButton = u"nextPageBtn",
                                        .previous = [this] { return Turn(false); },
                                        .next = [this] { return Turn(true); },
                                        .retry = [this] { return m_adores->Refresh(), S_OK; }});
    if (!m_adores || !hasRows || !hasPager)
    {
        Destroy();
        return E_FAIL;
    }
    for (const auto name : {u"noneInfoBtn", u"tipInfoBtn"})
        On(Find(name), QVEvent::Click, [this] { ZRProfileUtils::ShowAdoreInfoWnd(GetOwnerWin()); });
    m_adores->SetNeedType(m_plan.needType);
    m_events->OnAdoreList = [this](IZRAdoreMgr*, uint32_t pageNo, uint32_t code)
    { OnAdoreList(pageNo, code); };
    m_events.SetEvtSrc(m_adores);
    return S_OK;
}

template <class Row>
HRESULT ZRAdorePage<Row>::Turn(bool forward)
{
    m_rows.SetEntries({});
    if (FAILED(forward ? m_adores->FetchNextPage() : m_adores->FetchPreviousPage()))
        return E_FAIL;
    forward == m_plan.locksClickedButton ? m_pager.SetHasNext(false) : m_pager.SetHasPrevious(false);
    return S_OK;
}

template <class Row>
void ZRAdorePage<Row>::OnAdoreList(uint32_t pageNo, uint32_t code)
{
    if (code)
        return m_pager.OnFailed();
    const uint32_t pages = m_adores->GetPageCount();
    const std::pair<std::u16string_view, bool> parts[] = {{u"NoneFrame", pages == 0},
                                                          {u"tipsFrame", pages > 0},
                                                          {m_plan.listView, pages > 0},
                                                          {u"BottomBar", pages > 1}};
    for (const auto& [name, isShown] : parts)
        if (const auto part = Find(name))
            part->SetHidden(!isShown);
    m_pager.OnShown(pageNo > 0, pageNo + 1 < pages);
    m_rows.SetEntries(m_adores->GetAdoreList());
}

template class ZRAdorePage<ZRAdoreMeListItem>;
template class ZRAdorePage<ZRAdoreOtherListItem>;
