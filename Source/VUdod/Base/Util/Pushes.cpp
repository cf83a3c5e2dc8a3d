#include "VUdod/Base/Util/Pushes.h"

ZRPushes::ZRPushes()
{
    m_sink->OnSvrPush = [this](IKZBuffer* body, uint32_t push)
    {
        const auto handlers = m_handlers;
        for (const Handler& handler : *handlers)
            if (handler.push == push)
                return handler.handle(body);
        return S_FALSE;
    };
}
