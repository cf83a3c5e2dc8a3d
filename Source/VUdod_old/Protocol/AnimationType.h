#pragma once

#include <cstdint>

// What an AnimationPush is about. Each type has its own listener, who passes over the others.
namespace AnimationType
{
enum : uint32_t
{
    PeerageEntrance = 1,
    PeerageUpgrade = 2,
    ChatLine = 3,
    ActivityDocument = 4,
    Movie = 5
};
} // namespace AnimationType
