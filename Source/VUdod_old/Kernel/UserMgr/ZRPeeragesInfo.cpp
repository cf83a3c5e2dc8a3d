#include "VUdod_old/Include/ZR/Kernel_old/ZRPeeragesInfo.h"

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
