#pragma once

#include "Platform/Core/Timer.h"
#include "Server/Connection.h"
#include "Server/Handler.h"
#include "Server/Settings.h"
#include "Server/WebServer.h"

#include <map>
#include <stdexcept>

namespace Server
{
class Feature;
}

// A room server in the process: it knows users and rooms, hands the commands of its clients to its features
// (Feature.h), tells both what happens, and offers its state to tests and to the simulated people.
//
//     RoomServer server;
//     Server::Room& room = server.AddRoom({.id = 10888, .showNo = 888, .name = "Room"});
//     Server::User& host = server.AddUser(2001, "Ann", mavu::love::GENDER_FEMALE);
//     room.SetRole(host, mavu::love::USER_TYPE_ADMIN);
//     server.Enter(host, room);
//     room.Sit(host.Uid(), 0);
//
// Whatever changes the state, the clients in the room hear of it from the loop.
class RoomServer final : public IRoomServer, private Server::Room::Listener
{
public:
    static constexpr uint32_t heartbeatSeconds = 5;

    explicit RoomServer(const Server::Settings& settings = {});
    ~RoomServer() override;

    Server::Settings settings;
    // The web server answers nothing until it is told to listen.
    Server::WebServer web{*this};

    // A user who is new to the server is signed up. Each user has one connection: a new one closes the old
    // one.
    std::unique_ptr<ServerConnection> Connect(uint64_t uid, IServerClient& client) override;

    // A room or user that exists already is returned as it is.
    Server::Room& AddRoom(const Server::Room::Plan& plan);
    Server::User& AddUser(uint64_t uid, const std::string& name, mavu::love::GENDER gender);
    Server::Room* FindRoom(uint32_t id);
    Server::Room* FindRoomByShowNo(uint32_t showNo);
    Server::User* FindUser(uint64_t uid);
    const std::map<uint64_t, Server::User>& Users() const { return m_users; }
    std::map<uint32_t, Server::Room>& Rooms() { return m_rooms; }

    // Web pages, uploads and payments are for those whose credentials the server has been given.
    void Register(uint64_t uid, const Server::Credentials& credentials) { m_credentials[uid] = credentials; }
    const Server::Credentials* CredentialsOf(uint64_t uid) const;
    Server::User* FindSignedIn(uint64_t account, std::string_view sessionKey);

    // The users in the room whose clients are connected.
    std::vector<Server::User*> ClientsIn(const Server::Room& room);

    // A user is in one room at a time.
    void Enter(Server::User& user, Server::Room& room);
    void Leave(Server::User& user);

    // Watch begins to expect heartbeats from a client that has entered a room. A user who is silent for three
    // heartbeats is taken out of the room, and comes back when Hear reports the client again. Hear gives null
    // when the user does not belong to that room.
    void Watch(Server::User& user);
    Server::Room* Hear(Server::User& user, uint32_t roomId);

    // The features
    template <class Feature>
    Feature& Add()
    {
        m_features.push_back(std::make_unique<Feature>(*this));
        return Get<Feature>();
    }
    template <class Feature>
    Feature& Get()
    {
        for (const auto& feature : m_features)
            if (auto* const wanted = dynamic_cast<Feature*>(feature.get()))
                return *wanted;
        throw std::logic_error("a feature is not in the table, or is asked for before it is made");
    }
    const auto& Features() const { return m_features; }
    template <class Event, class... Arguments>
    void Tell(Event event, Arguments&&... arguments)
    {
        for (const auto& feature : m_features)
            std::invoke(event, feature.get(), arguments...);
    }
    void AddHandler(uint32_t command, Server::Handler handler);

    // From now on the command is answered with this error code; 0 ends that.
    void Refuse(uint32_t command, uint32_t code);
    // Sends a push to everybody in the room, or to one user: from the loop, and after the answer to a request
    // under way.
    template <class Audience, class Message>
    void Push(const Audience& audience, const PushOf<Message>& push,
              const std::type_identity_t<Message>& message)
    {
        Push(audience, push.number, Server::ToBuffer(message));
    }
    // For pushes that carry no message of the protocol.
    void Push(const Server::Room& room, uint32_t push, ComPtr<IKZBuffer> body);
    void Push(const Server::User& user, uint32_t push, ComPtr<IKZBuffer> body);

private:
    class Client;
    struct Presence
    {
        Server::Room* room;
        uint64_t heard; // tick of the last sign of life
    };

    struct Letter
    {
        const Server::Room* room; // null for a letter to one user
        uint64_t uid;
        uint32_t push;
        ComPtr<IKZBuffer> body;
    };

    void OnChange(Server::Room& room) override;
    void OnStandUp(Server::Room& room, Server::User& user) override;
    void OnStage(Server::Room& room) override;

    uint32_t Answer(Server::User& user, uint32_t command, const IKZBuffer& request, ComPtr<IKZBuffer>& reply);
    void Welcome(Server::User& user, Server::Room& room);
    void TakeOut(Server::User& user);
    void Deliver();
    void DropSilentUsers();

    std::map<uint64_t, Server::User> m_users;
    std::map<uint32_t, Server::Room> m_rooms;
    std::map<uint64_t, Client*> m_clients;
    std::map<uint64_t, Presence> m_presences;
    std::map<uint32_t, uint32_t> m_refusals;
    std::map<uint64_t, Server::Credentials> m_credentials;
    std::map<uint32_t, Server::Handler> m_handlers;
    std::vector<Server::Room*> m_changedRooms;
    std::vector<Letter> m_letters;
    CKZTimerCallbackPtr m_timers;
    std::vector<std::unique_ptr<Server::Feature>> m_features;
};
