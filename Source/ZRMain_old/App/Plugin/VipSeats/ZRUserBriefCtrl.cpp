#include "ZRMain_old/App/Plugin/VipSeats/ZRUserBriefCtrl.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Gui/StandFor.h"
#include "VUdod/Base/Util/Kernel.h"
#include "ZRMain_old/App/Include/ZRPayment.h"
#include "ZRMain_old/App/ZRAppUtil.h"

ZRUserBriefCtrl::ZRUserBriefCtrl()
{
    m_seatEvents->OnUserChange = [this](IZRSeat*, IZRUser*) { ShowUser(); };
    m_seatEvents->OnDatingLevelChange = [this](IZRSeat*, uint32_t level, const ZRHatContribInfos& givers)
    { ShowGivers(level, givers); };
    m_seatsEvents->OnDatingStageNoChange = [this](IZRDatingList*, ZRDatingStage)
    {
        if (!MayShow())
            SetHidden(true);
    };
}

HRESULT ZRUserBriefCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:VipSeats.xml|UserBriefCtrl", parent)))
        return E_FAIL;
    const auto plugin = m_plugin.Lock();
    const auto room = ZRAppUtil::GetRoom(plugin);
    m_seatsEvents.SetEvtSrc(room ? room->GetDatingList() : nullptr);
    m_sendMessage.SetPlugin(plugin);
    m_menu.SetPlugin(plugin);
    m_adoreButtons.Init(this);
    m_liveApp.Init(this, plugin);

    if (const auto head = Find(u"head"))
    {
        On(head, QVEvent::LeftClick, [this] { m_liveApp.OpenProfileCard(); });
        OnMessageOf(head, QVMsg::RightClick, [this](QVMessage& message) { OpenMenu(message.point); });
    }
    for (size_t i = 0; i < m_givers.size(); ++i)
    {
        Giver& giver = m_givers[i];
        giver.picture = Find<IQVImage>(Format(u"hat_head%d", i));
        if (!giver.picture)
            continue;
        giver.head.SetElement(giver.picture);
        On(giver.picture, QVEvent::Click,
           [this, &giver] { ZRAppUtil::ShowProfileCard(m_plugin.Lock(), giver.uid); });
    }
    return S_OK;
}

bool ZRUserBriefCtrl::SetSeat(IZRSeat* seat)
{
    m_seat = seat;
    m_seatEvents.SetEvtSrc(seat, true);
    m_audioState.Init(this, m_plugin.Lock(), seat);
    m_truthGame.Init(this, m_plugin.Lock(), seat);
    ShowUser();
    ShowGivers(seat->GetDatingLevel(), seat->GetHatContribInfos());
    return m_user && MayShow();
}

bool ZRUserBriefCtrl::MayShow() const
{
    const auto room = ZRAppUtil::GetRoom(m_plugin.Lock());
    const auto seats = room ? room->GetDatingList() : nullptr;
    const bool isChoosing = seats && seats->GetDatingStageNo() == ZRDatingStage::ChooseLover;
    return !isChoosing || !ZRUtil::Kernel::GetSelfSeat(room);
}

void ZRUserBriefCtrl::ShowUser()
{
    m_user = m_seat->GetUser();
    if (!m_user)
        SetHidden(true);
    m_userInfo.SetUser(this, m_user);
    m_sendMessage.SetUser(this, ZRUtil::Kernel::IsSelfUser(m_user) ? nullptr : m_user.Get());
    m_adoreButtons.SetUser(m_user ? m_user->GetUid() : 0);
    m_liveApp.SetUser(m_user ? m_user->GetUid() : 0);
}

void ZRUserBriefCtrl::ShowGivers(uint32_t level, const ZRHatContribInfos& givers)
{
    if (const auto panel = Find(u"hatPanel"))
        panel->SetHidden(level == 0 || givers.empty());
    for (size_t i = 0; i < m_givers.size(); ++i)
    {
        Giver& shown = m_givers[i];
        if (!shown.picture)
            continue;
        shown.picture->SetHidden(i >= givers.size());
        if (i >= givers.size())
            continue;
        shown.uid = givers[i]->GetUid();
        StandFor(shown.picture, shown.uid);
        shown.head.SetHead(givers[i]->GetGender(), givers[i]->GetName(), shown.picture->GetSize().cx, true);
        shown.picture->SetTooltip(Format(KZLoadString(u"Contribution"), givers[i]->GetContribution(),
                                         ZRPaySwitch::GetCurrencyName()));
    }
}

void ZRUserBriefCtrl::OpenMenu(POINT screen)
{
    if (!m_user)
        return;
    const uint64_t uid = m_user->GetUid();
    SetHidden(true);
    m_menu.PopupMenu(screen, GetOwnerWin(), {.uid = uid, .seat = m_seat});
}
