#include "Tests/Fixtures/NoisyServer.h"

#include "Platform/Core/MessageLoop.h"
#include "Platform/Core/Timer.h"

#include <functional>
#include <map>

class NoisyServer::Line final : public ServerConnection, private IServerClient
{
public:
    Line(NoisyServer& server, uint64_t uid, IServerClient& client)
        : m_server(server),
          m_client(client),
          m_behind(server.m_behind.Connect(uid, *this))
    {
    }

    bool IsConnected() const { return m_behind != nullptr; }

    void Request(uint32_t request, uint32_t command, IKZBuffer* body) override
    {
        if (!m_server.Spares(command) && m_server.Strikes(Unheard, m_server.oneLostIn))
            return;
        m_commands[request] = command;
        m_behind->Request(request, command, body);
    }

private:
    using Deliver = std::function<void(IKZBuffer* body)>;

    void OnAnswer(uint32_t request, uint32_t code, std::u16string_view text, IKZBuffer* body) override
    {
        const auto command = m_commands.extract(request);
        Send(command ? command.mapped() : 0, body,
             [this, request, code, text = std::u16string(text)](IKZBuffer* body)
             { m_client.OnAnswer(request, code, text, body); });
    }
    void OnPush(uint32_t push, IKZBuffer* body) override
    {
        Send(push, body, [this, push](IKZBuffer* body) { m_client.OnPush(push, body); });
    }
    void OnClose() override { m_client.OnClose(); }

    void Send(uint32_t number, IKZBuffer* body, const Deliver& deliver)
    {
        if (m_server.Spares(number))
            return deliver(body);
        if (m_server.Strikes(Lost, m_server.oneLostIn))
            return;
        if (m_server.Strikes(Doubled, 20))
            Carry([deliver, body = Spoil(body)] { deliver(body); });
        Carry([deliver, body = Spoil(body)] { deliver(body); });
    }

    void Carry(std::function<void()> arrive)
    {
        if (m_server.Strikes(Late, 4))
            return Util::Misc::GetMainThreadLoop()->PostDelayedTask(
                [live = std::weak_ptr(m_live), arrive]
                {
                    if (!live.expired())
                        arrive();
                },
                int64_t(m_server.Below(longestDelay)));
        if (!m_overtaken && m_server.Strikes(Swapped, 8))
        {
            m_overtaken = std::move(arrive);
            m_patience.SetTimeout(longestDelay);
            return;
        }
        arrive();
        LetOvertakenArrive();
    }
    void LetOvertakenArrive()
    {
        if (const auto arrive = std::exchange(m_overtaken, nullptr))
            arrive();
    }

    ComPtr<IKZBuffer> Spoil(IKZBuffer* body)
    {
        std::string bytes(body->Bytes());
        if (m_server.noise & Damaged)
            for (size_t times = m_server.Below(4); times > 0 && !bytes.empty(); --times)
                bytes[m_server.Below(bytes.size())] ^= char(1 << m_server.Below(8));
        if (m_server.Strikes(Cut, 10))
            bytes.resize(m_server.Below(bytes.size() + 1));
        // No message begins with this byte, neither of the room's protocol nor of the chat.
        if (m_server.Strikes(Unreadable, 20))
            bytes.insert(bytes.begin(), '\x1f');
        return Make<IKZBuffer>(bytes);
    }

    NoisyServer& m_server;
    IServerClient& m_client;
    std::map<uint32_t, uint32_t> m_commands; // of the open requests
    std::function<void()> m_overtaken;
    CKZTimerCallbackPtr m_patience{[this](uint32_t) { LetOvertakenArrive(); }};
    const std::shared_ptr<bool> m_live = std::make_shared<bool>();
    std::unique_ptr<ServerConnection> m_behind; // the last member, as it may call this object at once
};

std::unique_ptr<ServerConnection> NoisyServer::Connect(uint64_t uid, IServerClient& client)
{
    auto line = std::make_unique<Line>(*this, uid, client);
    return line->IsConnected() ? std::move(line) : nullptr;
}
