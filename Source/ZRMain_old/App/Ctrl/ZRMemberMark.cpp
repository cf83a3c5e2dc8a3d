#include "ZRMain_old/App/Ctrl/ZRMemberMark.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/StringTable.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"

namespace
{
constexpr struct
{
    uint32_t flags;
    std::u16string_view picture;
    std::u16string_view tipKey;
} roles[] = {{ZRRoleFlag::SuperAdmin, u"super_admin", u"SuperAdmin"},
             {ZRRoleFlag::Owner, u"room_owner", u"RoomOwner"},
             {ZRRoleFlag::Host | ZRRoleFlag::HostSeat, u"admin", u"HostTag"},
             {ZRRoleFlag::Manager, u"room_manager", u"RoomManager"},
             {ZRRoleFlag::Controller, u"room_controller", u"RoomController"}};
} // namespace

std::optional<ZRMemberMark> ZRMemberMark::OfRole(uint32_t roleFlags)
{
    for (const auto& [flags, picture, tipKey] : roles)
        if (flags & roleFlags)
            return ZRMemberMark{Format(u"platformres:VisitorList\\RoleIcon\\%s_16px.png", picture),
                                KZLoadString(tipKey)};
    return std::nullopt;
}

ZRMemberMark ZRMemberMark::OfWealthRank(uint32_t rank)
{
    return {Format(u"platformres:VisitorList\\RoleIcon\\wealth_rank_%u.png", rank),
            Format(KZLoadString(u"WeekWealthRank"), rank)};
}
