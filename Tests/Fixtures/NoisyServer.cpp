#include "Tests/Fixtures/NoisyServer.h"

#include "Platform/Core/MessageLoop.h"

#include <functional>

class NoisyServer::Line final : public ServerConnection, private IServerClient
{
public:
    Line(NoisyServer& server, uint64_t uid, IServerClient& client)
        : m_server(server),
          m_client(client),
          m_behind(server.m_behind.Connect(uid, *this))
    {
    }

    void Request(uint32_t request, uint32_t command, IKZBuffer* body) override
    {
        m_behind->Request(request, command, body);
    }

private:
    using Deliver = std::function<void(IKZBuffer* body)>;

    void OnAnswer(uint32_t request, uint32_t code, std::u16string_view text, IKZBuffer* body) override
    {
        Send(body, [this, request, code, text = std::u16string(text)](IKZBuffer* body)
             { m_client.OnAnswer(request, code, text, body); });
    }
    void OnPush(uint32_t push, IKZBuffer* body) override
    {
        Send(body, [this, push](IKZBuffer* body) { m_client.OnPush(push, body); });
    }
    void OnClose() override { m_client.OnClose(); }

    void Send(IKZBuffer* body, const Deliver& deliver)
    {
        if (m_server.noise == None)
            return deliver(body);
        for (size_t times = m_server.Below(10) ? 1 : m_server.Below(3); times > 0; --times)
            Util::Misc::GetMainThreadLoop()->PostDelayedTask(
                [live = std::weak_ptr(m_live), deliver, body = Spoil(body)]
                {
                    if (!live.expired())
                        deliver(body);
                },
                m_server.Below(4) ? 0 : int64_t(m_server.Below(12'000)));
    }

    ComPtr<IKZBuffer> Spoil(IKZBuffer* body)
    {
        std::string bytes(body->Bytes());
        if (m_server.noise == Damaged)
            for (size_t times = m_server.Below(4); times > 0 && !bytes.empty(); --times)
                bytes[m_server.Below(bytes.size())] ^= char(1 << m_server.Below(8));
        else if (!m_server.Below(10))
            bytes.resize(m_server.Below(bytes.size() + 1));
        return Make<IKZBuffer>(bytes);
    }

    NoisyServer& m_server;
    IServerClient& m_client;
    const std::shared_ptr<bool> m_live = std::make_shared<bool>();
    std::unique_ptr<ServerConnection> m_behind; // the last: it may call from its constructor on
};

std::unique_ptr<ServerConnection> NoisyServer::Connect(uint64_t uid, IServerClient& client)
{
    return std::make_unique<Line>(*this, uid, client);
}
