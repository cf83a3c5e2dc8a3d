#include "VUdod/Base/Util/Protocol.h"

#include "Platform/Core/PlatformCore.h"
#include "VUdod/Include/ZR/Core/IZRCore.h"
#include "VUdod_old/Protocol/Messages.h"

#include <google/protobuf/message_lite.h>

namespace ZRUtil::Protocol
{
ComPtr<IKZBuffer> SerializeMessageToBuffer(const google::protobuf::MessageLite& message)
{
    return Make<IKZBuffer>(message.SerializePartialAsString());
}

bool ParseBufferToMessage(google::protobuf::MessageLite& message, const IKZBuffer* buffer)
{
    if (TryParseBufferToMessage(message, buffer))
        return true;
    Util::Log::Write(Util::Log::Failure, u"ZRProtoBase", u"ParseBufferToMessage failed clsName=%s size=%u",
                     message.GetTypeName(), buffer ? buffer->GetSize() : 0);
    return false;
}

bool TryParseBufferToMessage(google::protobuf::MessageLite& message, const IKZBuffer* buffer)
{
    return buffer && ParseMessage(message, buffer->GetData(), buffer->GetSize());
}

bool SendBuffer(IKZBuffer* buffer, uint32_t command, uint32_t flags, IZRNetSendSink* sink)
{
    const auto core = Util::Core::GetService<IZRCore>();
    const auto channel = core ? core->GetCSChannel() : nullptr;
    return channel && SUCCEEDED(channel->Send(buffer, command, flags, sink));
}

bool SendRequest(IKZBuffer* buffer, uint32_t command, IZRNetSendSink* sink)
{
    return SendBuffer(buffer, command, 0, sink);
}
} // namespace ZRUtil::Protocol
