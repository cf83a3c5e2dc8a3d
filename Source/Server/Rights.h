#pragma once

#include "Server/Handler.h"

#include <span>

namespace Server
{
// What a role may do; clients get the numbers.
enum class Right : uint32_t
{
    Remove = 1,
    Silence = 2,
    TakeOffHostSeat = 3,
    BringUp = 5,
    TakeOffDate = 6 // from a guest seat or a waiting list
};

std::span<const Right> RightsOf(mavu::love::USER_TYPE role);
// Whether the role may take the host seat.
bool CanLead(mavu::love::USER_TYPE role);

// 0 when the visitor may act on that user, who has to be in the room and of a lower rank.
uint32_t CheckRight(const Visitor& visitor, Right right, uint64_t target);
// 0 for the user on the host seat.
uint32_t CheckIsHost(const Visitor& visitor);
// Whether the visitor's role has the right, whoever it is used on. Hosts have their rights only while they
// sit on the host seat.
bool HasRight(const Visitor& visitor, Right right);
} // namespace Server
