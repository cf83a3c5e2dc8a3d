#include "VUdod_old/Kernel/RoomMgr/VisitorList/ZRVisitor.h"

#include "Platform/Core/Text.h"
#include "VUdod_old/Kernel/RoomMgr/VisitorList/ZRBadgeSimpleInfo.h"

bool ZRVisitor::Update(const mavu::love::MemberInfo& record)
{
    m_uid = record.uid();
    m_nick = record.name();
    m_headUrl = record.avatar();
    m_gender = record.gender();
    m_roleFlags = record.role_flags();
    m_weekWealthRank = record.week_wealth_rank();
    if (record.has_value_10())
        m_memberFlag = record.value_10();
    if (record.user_property_list().has_badge_list())
    {
        m_badges.clear();
        for (const auto& badge : record.user_property_list().badge_list().infos())
            m_badges.push_back(Make<ZRBadgeSimpleInfo>(badge));
    }
    ZRPeeragesInfo peerage;
    if (!peerage.LoadFrom(record.user_privilege()))
        return false;
    m_peerage = std::move(peerage);
    return true;
}

std::u16string ZRVisitor::GetNick() { return Util::Convert::WSFromUtf8(m_nick); }

std::u16string ZRVisitor::GetHeadUrl() { return Util::Convert::WSFromUtf8(m_headUrl); }

std::vector<ComPtr<IZRBadgeSimpleInfo>> ZRVisitor::GetBadges()
{
    auto badges = m_badges;
    std::erase_if(badges, [](const auto& badge) { return !badge->IsValid(); });
    return badges;
}
