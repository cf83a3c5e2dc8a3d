#pragma once

#include "Server/Feature.h"

namespace Server
{
// Entering and leaving, the heartbeat, and who is there.
class EntryFeature final : public Feature
{
public:
    explicit EntryFeature(RoomServer& server);
};
} // namespace Server
