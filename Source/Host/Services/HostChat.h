#pragma once

#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/Timer.h"
#include "Server/RoomChat.h"
#include "VUdod/Include/ZR/Core/HostEvents.h"
#include "VUdod/Include/ZR/Core/IZRCSChannel.h"
#include "VUdod/Include/ZR/Core/IZRConversationMgr.h"

// The chat of the open room, over the channel. What was said before the user came goes to a new sink as one
// batch, a moment later: by then the room is painted, and knows who its people are.
class HostChat final : public ComClass<IZRConversationMgr>
{
public:
    explicit HostChat(IZRCSChannel* channel);

    // Rooms alone have a conversation.
    ComPtr<IZRConversation> GetConversation(uint64_t id, uint32_t type) override;
    void AddNewMessageSink(IZRNewMessageSink* sink) override;

private:
    class Conversation;

    void OnPush(const IKZBuffer& body, uint32_t push);
    void TellEarlier();

    const ComPtr<IZRCSChannel> m_channel;
    SinkList<IZRNewMessageSink> m_receivers;
    ExtensionPtr<IZRSvrPush> m_pushes;
    std::vector<RoomChat::Message> m_earlier;
    bool m_isOpening = false; // the batch is about to go out, and what comes meanwhile joins it
    CKZTimerCallbackPtr m_opened{[this](uint32_t) { TellEarlier(); }};
};
