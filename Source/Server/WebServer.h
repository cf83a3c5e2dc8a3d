#pragma once

#include "Server/RoomServer.h"

#include <memory>

namespace Server
{
// The web addresses beside the room server, for this machine alone: the pictures of people and badges, and
// the upload of new ones. A picture that nobody has uploaded is drawn.
class WebServer
{
public:
    // The port that the addresses in Texts.ini name; 0 takes a free one.
    explicit WebServer(RoomServer& server, uint16_t port = 8710);
    ~WebServer();

    // 0 when the port is taken, as it is by an earlier client.
    uint16_t Port() const;

private:
    struct State;
    const std::unique_ptr<State> m_state;
};
} // namespace Server
