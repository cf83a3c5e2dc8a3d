#pragma once

#include "Platform/Core/Data.h"

#include <memory>

// The two ends of a connection between a client's channel and a room server, which may run in another
// process.

// The client's end. The server may call at any time, also from inside Request: the client hands everything on
// from its loop, in the order in which it came.
struct IServerClient
{
    // Once for each request; `request` is the number that it came with. Without content the body is empty,
    // never null.
    virtual void OnAnswer(uint32_t request, uint32_t code, std::u16string_view text, IKZBuffer* body) = 0;
    virtual void OnPush(uint32_t push, IKZBuffer* body) = 0;
    // The server has ended the connection.
    virtual void OnClose() = 0;

protected:
    ~IServerClient() = default;
};

// The server's end: the connection of one signed-in user. Destroying it closes it, and the client hears
// nothing more.
class ServerConnection
{
public:
    virtual ~ServerConnection() = default;

    virtual void Request(uint32_t request, uint32_t command, IKZBuffer* body) = 0;
};

class IRoomServer
{
public:
    virtual ~IRoomServer() = default;

    // Null when the server refuses the user.
    virtual std::unique_ptr<ServerConnection> Connect(uint64_t uid, IServerClient& client) = 0;
};
