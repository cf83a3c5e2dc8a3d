#pragma once

#include "Platform/Com/Event.h"
#include "Platform/Core/Data.h"
#include "VUdod/Include/ZR/Core/IZRMessage.h"

// How the sending of a message ended.
struct IZRSendCallback final : EventSet<IZRSendCallback>
{
    static constexpr GUID iid = "{E8350F7C-62B1-4D9A-A70E-2C4F9B6D1E85}"_guid;

    // 0, ErrorCode::ChatMuted or ErrorCode::ChatNetworkError; the message
    Event<uint32_t, IZRMessage*> OnCallback;
};

struct IZRNewMessageSink final : EventSet<IZRNewMessageSink>
{
    static constexpr GUID iid = "{685F81D6-F253-48D8-99D6-B5F63CB55743}"_guid;

    Event<IZRMessage*> OnMessageRecv;
    // of IZRMessage
    Event<IKZArray*> OnMessageArrayRecv;
};

struct IZRConversation : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{4B9E2C07-D15F-4A83-8C6B-0E7D3F5A1B94}"_guid;

    // `chatGroup` is the id from the reply to the entry.
    virtual void Join(std::string_view chatGroup) = 0;
    virtual void Send(IZRMessage* message, IZRSendCallback* callback) = 0;
};

struct IZRConversationMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{A3C06D5E-7F24-4B19-95D8-6E1B0A8C4F72}"_guid;

    static constexpr uint32_t RoomChat = 2; // its id is the room's

    virtual ComPtr<IZRConversation> GetConversation(uint64_t id, uint32_t type) = 0;
    // The messages of the open room go to the sink from now on, for as long as its owner lives.
    virtual void AddNewMessageSink(IZRNewMessageSink* sink) = 0;
};
