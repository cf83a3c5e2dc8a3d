#pragma once

#include "Platform/Core/PlatformCore.h"
#include "VUdod/Include/ZR/Core/HostEvents.h"
#include "VUdod/Include/ZR/Core/IZRCSChannel.h"
#include "VUdod/Include/ZR/Core/IZRConversationMgr.h"

// The chat of the open room, over the channel.
class HostChat final : public ComClass<IZRConversationMgr>
{
public:
    explicit HostChat(IZRCSChannel* channel);

    // Rooms alone have a conversation.
    ComPtr<IZRConversation> GetConversation(uint64_t id, uint32_t type) override;
    void AddNewMessageSink(IZRNewMessageSink* sink) override { m_receivers.Add(sink); }

private:
    class Conversation;

    const ComPtr<IZRCSChannel> m_channel;
    SinkList<IZRNewMessageSink> m_receivers;
    ExtensionPtr<IZRSvrPush> m_pushes;
};
