#include "Server/Rights.h"

#include <algorithm>

using namespace mavu::love;

namespace
{
int Rank(USER_TYPE role)
{
    constexpr USER_TYPE lowestFirst[] = {USER_TYPE_USER,  USER_TYPE_ROOM_CONTROLLER,
                                         USER_TYPE_ADMIN, USER_TYPE_ROOM_MANAGER,
                                         USER_TYPE_OWNER, USER_TYPE_SUPER_ADMIN};
    return int(std::ranges::find(lowestFirst, role) - lowestFirst);
}
} // namespace

std::span<const Server::Right> Server::RightsOf(USER_TYPE role)
{
    static constexpr Right few[] = {Right::Remove, Right::Silence, Right::BringUp, Right::TakeOffDate};
    static constexpr Right all[] = {Right(1), Right(2), Right(3), Right(4), Right(5), Right(6), Right(7)};
    switch (role)
    {
    case USER_TYPE_ADMIN:
    case USER_TYPE_ROOM_CONTROLLER: return few;
    case USER_TYPE_OWNER:
    case USER_TYPE_SUPER_ADMIN:
    case USER_TYPE_ROOM_MANAGER: return all;
    default: return {};
    }
}

bool Server::CanLead(USER_TYPE role) { return role != USER_TYPE_USER && role != USER_TYPE_ROOM_CONTROLLER; }

bool Server::HasRight(const Visitor& visitor, Right right)
{
    const uint64_t uid = visitor.user.Uid();
    const USER_TYPE role = visitor.room.Role(uid);
    const bool isHostOff = role == USER_TYPE_ADMIN && visitor.room.Host() != uid;
    return !isHostOff && std::ranges::count(RightsOf(role), right);
}

uint32_t Server::CheckRight(const Visitor& visitor, Right right, uint64_t target)
{
    const Room& room = visitor.room;
    if (!room.Has(target))
        return Refusal::NotInRoom;
    if (room.IsGuest(visitor.user.Uid()))
        return ErrorCode::VipNoAdmAuth;
    if (!HasRight(visitor, right))
        return ErrorCode::NoAuth;
    return Rank(room.Role(visitor.user.Uid())) > Rank(room.Role(target)) ? ErrorCode::Success
                                                                         : ErrorCode::AuthTooLow;
}

uint32_t Server::CheckIsHost(const Visitor& visitor)
{
    return visitor.room.Host() == visitor.user.Uid() ? ErrorCode::Success : ErrorCode::NoAuth;
}
