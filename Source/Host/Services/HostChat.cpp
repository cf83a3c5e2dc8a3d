#include "Host/Services/HostChat.h"

#include "Host/Services/HostMessage.h"
#include "Platform/Core/MessageLoop.h"
#include "VUdod_old/Protocol/Commands.h"

class HostChat::Conversation final : public ComClass<IZRConversation>
{
public:
    Conversation(IZRCSChannel* channel, uint64_t roomId) : m_channel(channel), m_roomId(roomId) {}

    // The server knows by itself who is in the room.
    void Join(std::string_view) override {}

    void Send(IZRMessage* message, IZRSendCallback* callback) override
    {
        const auto said = RoomChat::Write({m_roomId, 0, ToElements(*message)});
        const auto answer = [message = ComPtr(message), callback = ComPtr(callback)](uint32_t code)
        {
            const bool isKnown = code == ErrorCode::Success || code == ErrorCode::ChatMuted;
            Call(callback.Get(), &IZRSendCallback::OnCallback, isKnown ? code : ErrorCode::ChatNetworkError,
                 message);
        };

        // The answer may come after the conversation has ended.
        const auto sink = Make<IZRNetSendSink>();
        sink->OnRecvReply = [answer](IKZBuffer*, IKZBuffer*, uint32_t, uint32_t code, std::u16string_view)
        { answer(code); };
        sink->OnTimeOut = [answer](IKZBuffer*, uint32_t) { answer(ErrorCode::ChatNetworkError); };
        if (FAILED(m_channel->Send(said, RoomChat::Say, 0, sink)))
            Util::Misc::GetMainThreadLoop()->PostTask([answer] { answer(ErrorCode::ChatNetworkError); });
    }

private:
    const ComPtr<IZRCSChannel> m_channel;
    const uint64_t m_roomId;
};

HostChat::HostChat(IZRCSChannel* channel) : m_channel(channel)
{
    m_pushes->OnSvrPush = [this](IKZBuffer* body, uint32_t push) { OnPush(*body, push); };
}

ComPtr<IZRConversation> HostChat::GetConversation(uint64_t id, uint32_t type)
{
    if (type != RoomChat)
        return nullptr;
    return Make<Conversation>(m_channel, id);
}

void HostChat::AddNewMessageSink(IZRNewMessageSink* sink)
{
    // The room asks for its role holders after a second, and the earlier lines wait until it knows them.
    constexpr uint64_t openingTime = 1200;
    m_receivers.Add(sink);
    m_isOpening = m_opened.SetTimeout(openingTime);
}

void HostChat::OnPush(const IKZBuffer& body, uint32_t push)
{
    if (push == RoomChat::Earlier)
        m_earlier = RoomChat::ReadAll(body);
    const auto said = push == RoomChat::Said ? RoomChat::Read(body) : std::nullopt;
    if (said && m_isOpening && !m_earlier.empty())
        m_earlier.push_back(*said);
    else if (said)
        m_receivers.Fire(&IZRNewMessageSink::OnMessageRecv, ToMessage(*said));
}

void HostChat::TellEarlier()
{
    m_isOpening = false;
    const auto batch = Make<IKZArray>();
    for (const auto& said : std::exchange(m_earlier, {}))
        batch->Append(ToMessage(said));
    // An empty batch is passed on, too: the list lets go of the sinks of earlier rooms when it calls them.
    m_receivers.Fire(&IZRNewMessageSink::OnMessageArrayRecv, batch);
}
