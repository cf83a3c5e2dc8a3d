#pragma once

#include "Server/Feature.h"

namespace Server
{
// The faces that guests send from their seats, and that everybody in the room sees there.
class EmotionFaceFeature final : public Feature
{
public:
    explicit EmotionFaceFeature(RoomServer& server);

    // An error code, unless the face is known and the sender sits on a guest's seat.
    uint32_t Send(const User& sender, uint32_t faceId);

    void Play(Crowd& crowd) override;
};
} // namespace Server
