#pragma once

#include "Server/Connection.h"
#include "VUdod_old/Protocol/Messages.h"

#include <google/protobuf/message_lite.h>
#include <map>
#include <set>
#include <string>
#include <vector>

// A room server that does as the test says. With another server behind it, it holds back, delays and adds;
// alone, it answers nothing by itself.
//
//     server.Reply(Command::GetUserInfo, response);
//     server.Push(Push::Heartbeat, push);
class TestServer final : public IRoomServer
{
public:
    // The server that answers what the test does not.
    IRoomServer* behind = nullptr;

    // Whether a request of the command waits for its answer here.
    bool IsAsked(uint32_t command) const;
    // The last request of the command, answered or not.
    template <class Message>
    Message Asked(uint32_t command) const
    {
        Message message;
        const auto found = m_last.find(command);
        if (found != m_last.end())
            ParseMessage(message, found->second->GetData(), found->second->GetSize());
        return message;
    }
    // How many requests of the command have come.
    size_t Count(uint32_t command) const;

    // Answers the oldest waiting request of the command. False when none waits.
    bool Reply(uint32_t command, const google::protobuf::MessageLite& reply);
    bool Reply(uint32_t command, std::string_view bytes = {}, uint32_t code = 0,
               std::u16string_view text = {});

    // From now on requests of the command wait here, for Reply or LetGo.
    void Hold(uint32_t command) { m_held.insert(command); }
    void LetGo(uint32_t command);
    // From now on the answers of the server behind come later.
    void Delay(uint32_t command, uint32_t milliseconds) { m_delays[command] = milliseconds; }

    void Push(uint32_t push, const google::protobuf::MessageLite& message);
    void Push(uint32_t push, std::string_view bytes);

    // Ends the connection: open requests time out. The client connects anew with its next request.
    void Close();
    // Closes the connection, and refuses every new one until Refuse(false).
    void Refuse(bool refuse = true);

    std::unique_ptr<ServerConnection> Connect(uint64_t uid, IServerClient& client) override;

private:
    class Connection;
    struct Request
    {
        uint32_t number;
        uint32_t command;
        ComPtr<IKZBuffer> body;
    };

    Connection* m_connection = nullptr;
    bool m_refuses = false;
    std::vector<Request> m_waiting;
    std::map<uint32_t, ComPtr<IKZBuffer>> m_last;
    std::map<uint32_t, size_t> m_counts;
    std::set<uint32_t> m_held;
    std::map<uint32_t, uint32_t> m_delays;
};
