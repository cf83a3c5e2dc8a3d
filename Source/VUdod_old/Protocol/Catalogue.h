// Which message travels under which command and push number: for logs, tests and the simulated server.
//
// The build makes the classes of the messages from the schemas in this folder: room.proto becomes
// "VUdod_old/Protocol/room.pb.h", with mavu::love::EnterRoomReq and the others.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

namespace google::protobuf
{
class MessageLite;
}

// The messages are prototypes: New() makes an empty one of the same type.
struct CommandInfo
{
    uint32_t number;
    std::string_view name;
    const google::protobuf::MessageLite* request;
    const google::protobuf::MessageLite* reply; // null where only the error code counts
};

struct PushInfo
{
    uint32_t number;
    const google::protobuf::MessageLite* message;
};

namespace Catalogue
{
// In ascending order of the numbers.
std::span<const CommandInfo> Commands();
std::span<const PushInfo> Pushes();

// Null for a number that the room does not know.
const CommandInfo* FindCommand(uint32_t number);

// For logs: the name of the constant in Commands.h, "unknown" for other numbers.
std::string_view CommandName(uint32_t number);
} // namespace Catalogue
