#include "ZRMain_old/App/Plugin/WaitingList/ZRWaitingListCtrl.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod/Base/Util/Report.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"

namespace
{
// In the order of the tabs.
constexpr struct Side
{
    ZRWaitingType type;
    std::u16string_view tab;
    std::u16string_view titleKey;
    std::u16string_view reportModule;
} sides[] = {{ZRWaitingType::Male, u"TB_Male", u"MaleWaiting", u"waiting_boys"},
             {ZRWaitingType::Female, u"TB_Female", u"FemaleWaiting", u"waiting_girls"}};
} // namespace

ZRWaitingListCtrl::ZRWaitingListCtrl()
{
    m_pageFactory->OnCreatePage = [this](IQVLabel* tab, IQVElement* parent, ComPtr<IQVElement>* page)
    { *page = CreatePage(tab, parent); };
    m_selfEvents->OnUserInfoChanged = [this](IZRUser* self)
    {
        if (self->GetGender() != ZRGender::Unknown)
            SelectOwnTab();
    };
    m_waitingEvents->OnWaitingList = [this](bool isNew)
    {
        if (isNew)
            OnWaitingList();
    };
    m_processEvents->OnHostChanged = [this](IZRDatingProcess*, IZRUser*) { UpdatePages(); };
}

HRESULT ZRWaitingListCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:WaitingList.xml|WaitingListCtrl", parent)))
        return E_FAIL;
    m_tabs = Find<IQVTabCtrl>(u"WaitingTabCtrl");
    if (!m_tabs)
        return E_FAIL;
    m_tabs->AddPageFactory(m_pageFactory);
    m_tabs->SetPageContainer(Find<IQVFrame>(u"PageContainer"));
    SelectOwnTab();
    ShowCounts();
    On(m_tabs, QVEvent::TabChange, [this] { ReportTab(); });

    const auto room = GetRoom();
    m_waitingEvents.SetEvtSrc(room ? room->GetWaitingList() : nullptr);
    m_processEvents.SetEvtSrc(ZRAppUtil::GetDatingProcess(m_plugin.Lock()));
    return S_OK;
}

ComPtr<IQVElement> ZRWaitingListCtrl::CreatePage(IQVLabel* tab, IQVElement* parent)
{
    for (const Side& side : sides)
        if (tab->GetName() == side.tab)
        {
            const auto page = Make<ZRWaitingListView>();
            page->Init(m_plugin.Lock(), side.type);
            if (FAILED(page->Create(parent)))
                return nullptr;
            m_pages.push_back(page);
            return page;
        }
    return nullptr;
}

void ZRWaitingListCtrl::SelectOwnTab()
{
    const auto self = ZRUtil::Kernel::GetSelfUser();
    const uint32_t gender = self ? self->GetGender() : ZRGender::Unknown;
    m_tabs->SelectTab(gender == ZRGender::Male ? 0 : 1);
    m_selfEvents.SetEvtSrc(gender == ZRGender::Unknown ? self : nullptr, true);
}

void ZRWaitingListCtrl::ShowCounts()
{
    const auto room = GetRoom();
    const auto waiting = room ? room->GetWaitingList() : nullptr;
    for (const Side& side : sides)
        if (const auto tab = Find<IQVLabel>(side.tab))
        {
            const uint32_t count = waiting ? waiting->GetCount(side.type) : 0;
            tab->SetText(KZLoadString(side.titleKey) + (count ? Format(u"（%u）", count) : u""));
        }
}

void ZRWaitingListCtrl::OnWaitingList()
{
    Util::Log::Write(Util::Log::Information, u"WaitingList", u"new waitinglist");
    UpdatePages();
    const bool wasWaiting = std::exchange(
        m_isSelfWaiting, ZRUtil::Kernel::IsUserInWaitingList(ZRUtil::Core::GetSelfUid(), GetRoom()));
    if (m_isSelfWaiting && !wasWaiting)
        SelectOwnTab();
    ShowCounts();
}

void ZRWaitingListCtrl::UpdatePages()
{
    for (const auto& page : m_pages)
        page->Update();
}

void ZRWaitingListCtrl::ReportTab()
{
    for (const Side& side : sides)
        if (m_tabs->GetSelectedTab()->GetName() == side.tab)
            ZRUtil::Report::ReportInRoom(u"click", side.reportModule, GetRoom());
}
