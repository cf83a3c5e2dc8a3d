#include "Tests/Fixtures/TestServer.h"

#include "Platform/Core/MessageLoop.h"

// A connection of the client, with its own connection to the server behind, if there is one.
class TestServer::Connection final : public ServerConnection, private IServerClient
{
public:
    Connection(TestServer& server, uint64_t uid, IServerClient& client) : m_server(server), m_client(client)
    {
        m_server.m_connection = this;
        if (m_server.behind)
            m_behind = m_server.behind->Connect(uid, *this);
    }
    ~Connection() override
    {
        if (m_server.m_connection != this)
            return;
        m_server.m_connection = nullptr;
        m_server.m_waiting.clear();
    }

    IServerClient& Client() { return m_client; }

    void Request(uint32_t number, uint32_t command, IKZBuffer* body) override
    {
        m_server.m_last[command] = body;
        ++m_server.m_counts[command];
        if (!m_behind || m_server.m_held.contains(command))
            m_server.m_waiting.push_back({number, command, body});
        else
            Forward({number, command, body});
    }
    void Forward(const TestServer::Request& request)
    {
        if (m_server.m_delays.contains(request.command))
            m_late[request.number] = m_server.m_delays[request.command];
        if (m_behind)
            m_behind->Request(request.number, request.command, request.body);
    }

private:
    void OnAnswer(uint32_t number, uint32_t code, std::u16string_view text, IKZBuffer* body) override
    {
        const auto late = m_late.extract(number);
        if (!late)
            return m_client.OnAnswer(number, code, text, body);
        Util::Misc::GetMainThreadLoop()->PostDelayedTask(
            [this, open = std::weak_ptr(m_open), number, code, text = std::u16string(text),
             body = ComPtr(body)]
            {
                if (!open.expired())
                    m_client.OnAnswer(number, code, text, body);
            },
            late.mapped());
    }
    void OnPush(uint32_t push, IKZBuffer* body) override { m_client.OnPush(push, body); }
    void OnClose() override { m_client.OnClose(); }

    TestServer& m_server;
    IServerClient& m_client;
    std::map<uint32_t, uint32_t> m_late;
    const std::shared_ptr<bool> m_open = std::make_shared<bool>();
    std::unique_ptr<ServerConnection> m_behind;
};

std::unique_ptr<ServerConnection> TestServer::Connect(uint64_t uid, IServerClient& client)
{
    return m_refuses ? nullptr : std::make_unique<Connection>(*this, uid, client);
}

bool TestServer::IsAsked(uint32_t command) const
{
    return std::any_of(m_waiting.begin(), m_waiting.end(),
                       [=](const Request& request) { return request.command == command; });
}

size_t TestServer::Count(uint32_t command) const
{
    const auto found = m_counts.find(command);
    return found == m_counts.end() ? 0 : found->second;
}

bool TestServer::Reply(uint32_t command, const google::protobuf::MessageLite& reply)
{
    return Reply(command, reply.SerializePartialAsString());
}

bool TestServer::Reply(uint32_t command, std::string_view bytes, uint32_t code, std::u16string_view text)
{
    const auto found = std::find_if(m_waiting.begin(), m_waiting.end(),
                                    [=](const Request& request) { return request.command == command; });
    if (found == m_waiting.end())
        return false;
    const uint32_t number = found->number;
    m_waiting.erase(found);
    m_connection->Client().OnAnswer(number, code, text, Make<IKZBuffer>(bytes));
    return true;
}

void TestServer::LetGo(uint32_t command)
{
    m_held.erase(command);
    for (const Request& request : std::exchange(m_waiting, {}))
        if (request.command == command)
            m_connection->Forward(request);
        else
            m_waiting.push_back(request);
}

void TestServer::Push(uint32_t push, const google::protobuf::MessageLite& message)
{
    Push(push, message.SerializePartialAsString());
}

void TestServer::Push(uint32_t push, std::string_view bytes)
{
    if (m_connection)
        m_connection->Client().OnPush(push, Make<IKZBuffer>(bytes));
}

void TestServer::Close()
{
    if (m_connection)
        m_connection->Client().OnClose();
}

void TestServer::Refuse(bool refuse)
{
    m_refuses = refuse;
    if (refuse)
        Close();
}
