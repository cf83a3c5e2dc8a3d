#pragma once

#include "Server/Feature.h"

namespace Server
{
// The room's chat: whatever somebody says goes to everybody in the room.
class ChatFeature final : public Feature
{
public:
    explicit ChatFeature(RoomServer& server);

    // A line of a simulated person, who says nothing while silenced or out of the room.
    void Say(User& user, std::string_view line);

    void OnCouple(Room& room, User& man, User& woman) override;
    void Play(Crowd& crowd) override;
};
} // namespace Server
