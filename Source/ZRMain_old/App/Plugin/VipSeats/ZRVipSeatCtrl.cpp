#include "ZRMain_old/App/Plugin/VipSeats/ZRVipSeatCtrl.h"

#include "Platform/Core/Text.h"
#include "VUdod/Base/Util/Kernel.h"
#include "ZRMain_old/App/Include/IZRCharmWealthRankingMgr.h"
#include "ZRMain_old/App/ZRAppUtil.h"

namespace
{
void TellHat(uint64_t uid, uint32_t level, uint32_t gender)
{
    if (const auto rankings = Util::Core::GetService<IZRCharmWealthRankingMgr>())
        rankings->SetHatUser(uid, level, gender);
}
} // namespace

ZRVipSeatCtrl::ZRVipSeatCtrl()
{
    m_levelEvents->OnDatingLevelChange = [this](IZRSeat*, uint32_t level, const ZRHatContribInfos&)
    { ShowLevel(level); };
}

HRESULT ZRVipSeatCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(Build(u"platformxtml_old:VipSeats.xml|VipSeat", parent)))
        return E_FAIL;
    const bool isMan = m_seat->GetSeatType() == ZRSeatType::Male;
    if (const auto number = Find<IQVLabel>(u"seatNo"))
    {
        number->SetStyle(isMan ? u"SeatNoMan" : u"SeatNoWoman");
        number->SetText(Util::Text::FromNumber(m_seat->GetId()));
    }
    if (const auto head = Find(u"head"))
        On(head, QVEvent::LeftClick,
           [this]
           {
               if (ZRUtil::Kernel::IsSelfUser(m_seat->GetUser()) && !IsShowingEmotionFace())
                   ZRAppUtil::ShowProfileCard(GetPlugin(), m_uid);
           });
    m_lover.Init(this, GetPlugin(), m_seat);
    m_truthGame.Init(this, GetPlugin(), m_seat);
    m_picker.Init(this, ZRAppUtil::GetRoomId(GetPlugin()));
    m_faces.Init(this);

    m_level = Make<ZRDatingRankCtrl>();
    m_level->SetGender(uint32_t(m_seat->GetSeatType()));
    if (FAILED(m_level->Create(Find(u"Rank"))))
        m_level = nullptr;
    m_levelEvents.SetEvtSrc(m_seat);
    ShowLevel(m_seat->GetDatingLevel());
    return S_OK;
}

void ZRVipSeatCtrl::OnUserChange(IZRUser* user)
{
    ZRSeatCtrlImpl::OnUserChange(user);
    const uint64_t departed = std::exchange(m_uid, user ? user->GetUid() : 0);
    if (departed && !ZRUtil::Kernel::FindSeatByUid(ZRAppUtil::GetRoom(GetPlugin()), departed))
        TellHat(departed, 0, ZRGender::Unknown);
    if (!user && m_level)
        m_level->SetLevel(0);
    m_faces.SetUserId(m_uid);
    // The own head brings up the picker in the place of the brief panel.
    const bool isOwn = ZRUtil::Kernel::IsSelfUser(user);
    m_picker.SetOwnSeat(isOwn);
    m_brief.SetEnabled(!isOwn);
}

bool ZRVipSeatCtrl::HasMenu(IZRUser* user) const { return user && !ZRUtil::Kernel::IsSelfUser(user); }

void ZRVipSeatCtrl::ShowLevel(uint32_t level)
{
    if (m_uid)
        TellHat(m_uid, level, uint32_t(m_seat->GetSeatType()));
    if (m_level)
        m_level->SetLevel(m_uid ? level : 0);
}
