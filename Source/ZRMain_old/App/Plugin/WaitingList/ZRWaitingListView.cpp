#include "ZRMain_old/App/Plugin/WaitingList/ZRWaitingListView.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Util/Kernel.h"
#include "ZRMain_old/App/ZRAppUtil.h"

ZRWaitingListView::ZRWaitingListView()
{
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
    if (!m_users.Init({.view = Find<IQVListView>(u"WaitingUsers"),
                       .frame = u"platformxtml:WaitingList.xml|ListItemFrm",
                       .prepare = [this](auto& row) { row.SetPlugin(m_plugin.Lock()); },
                       .bind = [this](auto& row, auto& user, size_t) { row.SetUser(user, m_canBringUp); },
                       .whileEmpty = {Find(u"BlankPanel")}}))
        return E_FAIL;
    m_selfEvents.SetEvtSrc(ZRUtil::Kernel::GetSelfUser());
    Update();
    return S_OK;
}

void ZRWaitingListView::Update()
{
    const auto room = ZRAppUtil::GetRoom(m_plugin.Lock());
    const auto waiting = room ? room->GetWaitingList() : nullptr;
    if (!waiting)
        return;
    m_canBringUp = ZRUtil::Kernel::HasPermissionForAction(ZRUserAction::ManageWaiting, 0, room);
    ShowBlankTip();
    m_users.SetEntries(waiting->GetUsers(m_side));
    for (const auto& user : m_users.GetEntries())
        Util::Log::Write(Util::Log::Information, u"WaitingList", u"waiting user id:%llu", user->GetUid());
    Util::Log::Write(Util::Log::Information, u"WaitingList", u"waitinglist count=%u",
                     m_users.GetEntries().size());
}

void ZRWaitingListView::ShowBlankTip()
{
    const auto tip = Find<IQVLabel>(u"BlankTip");
    const auto self = ZRUtil::Kernel::GetSelfUser();
    const auto room = ZRAppUtil::GetRoom(m_plugin.Lock());
    if (!tip || !self || !room)
        return;
    if (!room->GetWaitingList()->IsKnown())
        return tip->SetText(KZLoadString(u"PageLoading"));
    const uint32_t gender = self->GetGender();
    const bool isOwnSide = gender == ZRGender::Unknown || gender == uint32_t(m_side);
    tip->SetText(KZLoadString(isOwnSide                  ? u"WaitList_SameGender_Tip"
                              : gender == ZRGender::Male ? u"WaitList_DiffGender_Female_Tip"
                                                         : u"WaitList_DiffGender_Male_Tip"));
}
