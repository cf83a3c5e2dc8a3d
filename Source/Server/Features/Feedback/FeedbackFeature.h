#pragma once

#include "Server/Feature.h"

namespace Server
{
// The page behind the feedback button. What people write there goes into the log.
class FeedbackFeature final : public Feature
{
public:
    explicit FeedbackFeature(RoomServer& server);
};
} // namespace Server
