#include "ZRMain_old/App/Plugin/WaitingList/ZRWaitingListView.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Util/Kernel.h"
#include "ZRMain_old/App/Plugin/WaitingList/ZRWaitingListItem.h"
#include "ZRMain_old/App/ZRAppUtil.h"

ZRWaitingListView::ZRWaitingListView()
{
    m_rows->OnCreateFrame = [this](IQVFrame* frame) { AddRow(frame); };
    m_rows->OnShowRow = [this](IQVFrame* frame, int32_t row) { ShowRow(frame, size_t(row)); };
    m_selfEvents->OnUserInfoChanged = [this](IZRUser*) { ShowBlankTip(); };
}

void ZRWaitingListView::Init(IZRPlugin* plugin, ZRWaitingType side)
{
    m_plugin = plugin;
    m_side = side;
}

HRESULT ZRWaitingListView::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:WaitingList.xml|WaitingList", parent)))
        return E_FAIL;
    m_list = Find<IQVListView>(u"WaitingUsers");
    if (!m_list)
        return E_FAIL;
    m_list->SetItemTemplate(u"platformxtml:WaitingList.xml|ListItemFrm");
    m_list->SetEventSink(m_rows);
    m_selfEvents.SetEvtSrc(ZRUtil::Kernel::GetSelfUser());
    ShowBlankTip();
    Update();
    return S_OK;
}

void ZRWaitingListView::Update()
{
    const auto room = ZRAppUtil::GetRoom(m_plugin.Lock());
    const auto waiting = room ? room->GetWaitingList() : nullptr;
    if (!waiting)
        return;
    m_users = waiting->GetUsers(m_side);
    m_canBringUp = ZRUtil::Kernel::HasPermissionForAction(ZRUserAction::ManageWaiting, 0, room);
    Util::Log::Write(Util::Log::Information, u"WaitingList", u"waitinglist count=%u", m_users.size());
    m_list->SetItemCount(int32_t(m_users.size()));
    if (const auto blank = Find(u"BlankPanel"))
        blank->SetHidden(!m_users.empty());
}

void ZRWaitingListView::AddRow(IQVFrame* frame)
{
    const auto item = Make<ZRWaitingListItem>();
    item->SetPlugin(m_plugin.Lock());
    item->Create(frame);
}

void ZRWaitingListView::ShowRow(IQVFrame* frame, size_t row)
{
    const auto item = frame->FindByName<ZRWaitingListItem>(u"WaitingListItem");
    if (item && row < m_users.size())
        item->SetUser(m_users[row], m_canBringUp);
}

void ZRWaitingListView::ShowBlankTip()
{
    const auto tip = Find<IQVLabel>(u"BlankTip");
    const auto self = ZRUtil::Kernel::GetSelfUser();
    if (!tip || !self)
        return;
    const uint32_t gender = self->GetGender();
    const bool isOwnSide = gender == ZRGender::Unknown || gender == uint32_t(m_side);
    tip->SetText(KZLoadString(isOwnSide                  ? u"WaitList_SameGender_Tip"
                              : gender == ZRGender::Male ? u"WaitList_DiffGender_Female_Tip"
                                                         : u"WaitList_DiffGender_Male_Tip",
                              u"platform"));
}
