#pragma once

#include "Server/User.h"
#include "Server/Web.h"

#include <functional>
#include <memory>

class QHttpServer;
class QTcpServer;
class RoomServer;

namespace Server
{
// Serves the web pages of the room server, to this machine alone. The features add the addresses.
class WebServer
{
public:
    explicit WebServer(RoomServer& server);
    ~WebServer();

    // Call this once. It listens on the wanted port, or on another if that is taken. False when no port is
    // free.
    bool Listen(uint16_t wantedPort = 0);
    uint16_t Port() const;
    // The whole address of a path.
    std::string Url(std::string_view path = {}) const;

    // Hears of each request that has a route: its path with the query, and its cookies.
    std::function<void(const std::string& address, const Web::Values& cookies)> onRequest;

    using Answer = std::function<Web::Reply(const Web::Request&)>;
    using AnswerForUser = std::function<Web::Reply(const Web::Request&, User&)>;
    // Call this before the first request. A "*" at the end of the path stands for any rest.
    void AddRoute(Web::Method method, std::string path, Answer answer);
    void AddRoute(Web::Method method, std::string path, AnswerForUser answer);

private:
    struct Route
    {
        Web::Method method;
        std::string path;
        std::function<Web::Reply(const Web::Request&, const Web::Values& cookies)> answer;
    };

    void StartHttp();
    User* SignIn(const Web::Values& cookies);

    RoomServer& m_server;
    std::vector<Route> m_routes;
    std::unique_ptr<QHttpServer> m_http;
    std::unique_ptr<QTcpServer> m_listener; // declared after the HTTP server, which would delete it
};
} // namespace Server
