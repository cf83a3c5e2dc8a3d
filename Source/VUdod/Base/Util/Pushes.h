#pragma once

#include "Platform/Core/PlatformCore.h"
#include "VUdod/Base/Util/Protocol.h"
#include "VUdod/Include/ZR/Core/HostEvents.h"
#include "VUdod_old/Protocol/Commands.h"

#include <functional>

// Calls handlers for pushes of the server. It is a member of the object that needs the pushes, and works for
// as long as it lives, or between Start and Stop:
//
//     m_pushes.On(Push::Heartbeat, [this](const HeartbeatPush& push) { … });
//
// A body that cannot be read is logged and dropped.
class ZRPushes
{
public:
    ZRPushes();

    template <class Message, std::invocable<const Message&> Handler>
    void On(const PushOf<Message>& push, Handler handler)
    {
        m_handlers->push_back({push, [handler = std::move(handler)](const IKZBuffer* body)
                               {
                                   Message message;
                                   if (!ZRUtil::Protocol::ParseBufferToMessage(message, body))
                                       return E_FAIL;
                                   handler(message);
                                   return S_OK;
                               }});
    }

    void Start() { m_sink.Register(); }
    void Stop() { m_sink.Unregister(); }

private:
    struct Handler
    {
        uint32_t push;
        std::function<HRESULT(const IKZBuffer* body)> handle;
    };

    // Shared with a push under way, whose handler may end the owner.
    std::shared_ptr<std::vector<Handler>> m_handlers = std::make_shared<std::vector<Handler>>();
    ExtensionPtr<IZRSvrPush> m_sink;
};
