// What the generated classes do not offer: reading a message within limits, and removing unknown fields.
#pragma once

#include <cstddef>

namespace google::protobuf
{
class MessageLite;
}
namespace mavu::love
{
class UserInfo;
}

// Reads a whole message. False when it is larger than 64 MiB, is broken or lacks a required field; the fields
// that were read until then stay in the message.
bool ParseMessage(google::protobuf::MessageLite& message, const void* data, size_t size);

// Removes the fields that this client does not know, at all levels. A profile that goes back to the server
// must not carry them: it would restore their old values.
void DropUnknownFields(mavu::love::UserInfo& info);
