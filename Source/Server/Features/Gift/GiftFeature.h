#pragma once

#include "Server/Feature.h"

namespace Server
{
// Simulated people give to the guests. The other features hear of it; clients are not told yet, and cannot
// give.
class GiftFeature final : public Feature
{
public:
    explicit GiftFeature(RoomServer& server);

    void Play(Crowd& crowd) override;
};
} // namespace Server
