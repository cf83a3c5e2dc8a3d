#pragma once

#include "Platform/Core/Data.h"
#include "VUdod/Include/ZR/Core/IZRCSChannel.h"

namespace google::protobuf
{
class MessageLite;
}

namespace ZRUtil::Protocol
{
// Writes whatever fields are set; a message without fields gives an empty buffer, which is sent like any
// other.
ComPtr<IKZBuffer> SerializeMessageToBuffer(const google::protobuf::MessageLite& message);

// False when the bytes are no complete message; `message` may then hold a part of the data.
// ParseBufferToMessage also logs the failure.
bool ParseBufferToMessage(google::protobuf::MessageLite& message, const IKZBuffer* buffer);
bool TryParseBufferToMessage(google::protobuf::MessageLite& message, const IKZBuffer* buffer);

// False when there is no channel, or it refuses: no answer follows.
bool SendBuffer(IKZBuffer* buffer, uint32_t command, uint32_t flags, IZRNetSendSink* sink);
bool SendRequest(IKZBuffer* buffer, uint32_t command, IZRNetSendSink* sink);

// Most requests carry the low half of a room id.
constexpr uint32_t RoomIdToUInt32(uint64_t roomId) { return uint32_t(roomId); }
} // namespace ZRUtil::Protocol
