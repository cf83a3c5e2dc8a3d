#pragma once

#include "Platform/Com/Event.h"
#include "Platform/Core/Data.h"

// Hears the one answer to a request: a reply or a time-out. The request comes back as the very buffer that
// was sent.
struct IZRNetSendSink final : EventSet<IZRNetSendSink>
{
    static constexpr GUID iid = "{6D3C1F0A-7B6E-4C0D-9C0F-2E5D7C1B8A90}"_guid;

    // reply, request, command, error code (0: success), the server's text
    Event<IKZBuffer*, IKZBuffer*, uint32_t, uint32_t, std::u16string_view> OnRecvReply;
    // request, command
    Event<IKZBuffer*, uint32_t> OnTimeOut;
};

// The way to the servers. Answers come from the loop, never inside the call.
struct IZRCSChannel : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{2B7A9E34-90C1-4D0E-8E5C-6F1D3A4B5C77}"_guid;

    // After a refusal no answer comes.
    virtual HRESULT Send(IKZBuffer* request, uint32_t command, uint32_t flags, IZRNetSendSink* sink) = 0;
};
