#pragma once

#include "Host/Server/RoomServer.h"

#include <memory>

namespace Server
{
// The web addresses beside the room server, for this machine alone: the pictures of people and badges, and
// the upload of new ones. A picture that nobody has uploaded is drawn.
class WebServer
{
public:
    // Port 0 takes a free one.
    WebServer(RoomServer& server, uint16_t port);
    ~WebServer();

    // 0 when the port is taken, as it is by an earlier client.
    uint16_t Port() const;

private:
    struct State;
    const std::unique_ptr<State> m_state;
};
} // namespace Server
