#include "VUdod_old/Include/ZR/Kernel_old/ZRPeeragesInfo.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/Text.h"
#include "VUdod_old/Protocol/types.pb.h"

bool ZRPeeragesInfo::LoadFrom(const mavu::love::User_Privilege_Data& privileges)
{
    constexpr uint32_t peerage = 2;
    const auto& privilege = privileges.user_privilege();
    if (privilege.privilege_type() != peerage)
        return false;
    effective = privilege.privilege_effective();
    level = privilege.privilege_level();
    timeEffective = privilege.privilege_time_effective();
    failTime = privilege.fail_time();
    if (privilege.has_extended_info())
    {
        contribution = privilege.extended_info().contribution();
        monthCon = privilege.extended_info().month_con();
    }
    name = Util::Convert::WSFromUtf8(privilege.privilege_name());
    return true;
}

std::u16string ZRPeeragesInfo::GetIconPath() const
{
    if (!effective || !GetNeedCount())
        return {};
    return Format(timeEffective ? u"platformres:Peerages\\%d.png" : u"platformres:Peerages\\%d_b.png", level);
}

uint32_t ZRPeeragesInfo::GetNeedCount() const
{
    constexpr uint32_t amounts[] = {0, 100'000, 200'000, 300'000, 500'000, 800'000, 1'200'000, 2'000'000};
    return level < std::size(amounts) ? amounts[level] : 0;
}
