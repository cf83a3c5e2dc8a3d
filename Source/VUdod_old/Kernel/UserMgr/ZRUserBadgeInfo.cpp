#include "VUdod_old/Kernel/UserMgr/ZRUserBadgeInfo.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Kernel/UserMgr/IZRUserInner.h"

void ZRUserBadgeInfo::Load(uint64_t uid, const mavu::love::UserBadgeInfo& badge)
{
    m_uid = uid;
    m_badge = badge;
    if (GetExpireSeconds() == Unlimited)
        m_lifetime.Erase();
    else
        m_lifetime.SetTimeout(uint64_t(GetExpireSeconds()) * 1000);
}

std::u16string ZRUserBadgeInfo::GetText() { return Util::Convert::WSFromUtf8(m_badge.badge_txt()); }

uint32_t ZRUserBadgeInfo::GetExpireSeconds()
{
    return m_badge.has_survival_time() ? m_badge.survival_time() : Unlimited;
}

std::u16string ZRUserBadgeInfo::GetBadgePic()
{
    const auto definition = Definition();
    return definition ? definition->GetPic() : u"";
}

std::u16string ZRUserBadgeInfo::GetTip(bool withNextLevel)
{
    const auto definition = Definition();
    const std::u16string name = definition ? definition->GetName() : u"";
    if (!withNextLevel || !GetNextLevelNeed())
        return m_badge.badge_txt().empty() ? name : GetText();

    std::u16string unit = definition ? definition->GetUnit() : u"";
    if (unit.empty())
        unit = KZLoadString(u"Currency_StarBean");
    const std::u16string missing = Format(KZLoadString(u"Badge_NextLevel"), GetNextLevelNeed(), unit);
    return name.empty() ? missing : name + u"：" + missing;
}

ComPtr<IZRBadgeInfo> ZRUserBadgeInfo::Definition()
{
    const auto users = Util::Core::GetService<IZRUserMgr>();
    return users ? users->GetBadgeInfoById(GetBadgeId(), GetLevel()) : nullptr;
}

void ZRUserBadgeInfo::TakeOff()
{
    const auto users = Util::Core::GetService<IZRUserMgr>();
    if (const auto wearer = Query<IZRUserInner>(users ? users->GetUser(m_uid, false) : nullptr))
        wearer->RemoveBadge(this);
}
