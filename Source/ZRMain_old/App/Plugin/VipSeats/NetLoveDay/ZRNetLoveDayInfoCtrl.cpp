#include "ZRMain_old/App/Plugin/VipSeats/NetLoveDay/ZRNetLoveDayInfoCtrl.h"

#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"

namespace
{
// The rank of all days is shown only if there is no rank of the day.
std::u16string RankText(const ZRNetLoveDayUserInfo& info, bool isHost, bool isMan)
{
    const std::u16string_view ofDay = isHost  ? u"NetLoveDayStarDayNo"
                                      : isMan ? u"MaleDayRankNum"
                                              : u"FemaleDayRankNum";
    const std::u16string_view ofAllDays = isHost  ? u"NetLoveDayStarToatalNo"
                                          : isMan ? u"MaleTotalRankNum"
                                                  : u"FemaleTotalRankNum";
    if (info.dayRank)
        return Format(KZLoadString(ofDay), info.dayRank);
    return info.totalRank ? Format(KZLoadString(ofAllDays), info.totalRank) : std::u16string();
}
} // namespace

HRESULT ZRNetLoveDayInfoCtrl::Create(IQVElement* parent, IKZData*)
{
    return LoadLayout(u"platformxtml_old:VipSeats.xml|NetLoveDayInfoCtrl", parent);
}

void ZRNetLoveDayInfoCtrl::SetNetLoveDayUserInfo(const ZRNetLoveDayUserInfo& info)
{
    const auto user = ZRUtil::Kernel::GetUser(info.uid);
    if (!user || !m_seat)
        return;
    if (const auto users = Util::Core::GetService<IZRUserMgr>())
        users->GetUserProperties(info.uid, ZRPropertyType::NetLoveDay);
    const bool isHost = m_seat->GetSeatType() == ZRSeatType::Host;
    const std::u16string rank = RankText(info, isHost, user->GetGender() == ZRGender::Male);
    const bool hasContributor = !rank.empty() && !isHost && !info.contributor.empty();
    Show(u"DayRank", rank);
    Show(u"Contributor", hasContributor ? Format(KZLoadString(u"Contributor"), info.contributor) : u"");
    if (const auto contributor = Find(u"Contributor"))
        contributor->SetTooltip(KZLoadString(u"ContributorTooltip"));
    if (const auto noRank = Find(u"NoRankText"))
        noRank->SetHidden(!rank.empty());
    ShowBadges(user);
    SetHidden(false);
}

void ZRNetLoveDayInfoCtrl::Show(std::u16string_view name, const std::u16string& text)
{
    const auto label = Find<IQVLabel>(name);
    if (!label)
        return;
    label->SetText(text);
    label->SetHidden(text.empty());
}

void ZRNetLoveDayInfoCtrl::ShowBadges(IZRUser* user)
{
    const auto panel = Find(u"BadgePanel");
    if (!panel)
        return;
    m_badges.clear();
    panel->RemoveAllChildren();
    for (const auto& badge : user->GetBadgeList(ZRPropertyType::NetLoveDay))
    {
        if (badge->GetBadgePic().empty())
            continue;
        const auto picture = Make<IQVImage>();
        picture->SetSize(16, 16);
        picture->SetMargins(0, 0, 6, 0);
        picture->SetTooltip(badge->GetTip(ZRUtil::Kernel::IsSelfUser(user)));
        picture->Create(panel);
        m_badges.push_back(std::make_unique<ZRBadgeIconCtrlHelper>());
        m_badges.back()->SetElement(picture);
        m_badges.back()->SetBadge(badge, 16);
    }
}
