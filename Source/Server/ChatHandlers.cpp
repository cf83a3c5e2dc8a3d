#include "Server/Handler.h"

#include "Server/RoomChat.h"

// The room's chat: whatever somebody says goes to everybody in the room.
namespace Server
{
namespace
{
uint32_t Say(Caller& caller, const IKZBuffer& body, ComPtr<IKZBuffer>&)
{
    auto message = RoomChat::Read(body);
    if (!message)
        return Refusal::BadRequest;
    const Room* room = caller.user.room;
    if (!room || room->Id() != message->roomId)
        return Refusal::NotInRoom;
    if (room->IsSilenced(caller.user.Uid()))
        return ErrorCode::ChatMuted;
    message->sender = caller.user.Uid();
    caller.server.Push(*room, RoomChat::Said, RoomChat::Write(*message));
    return ErrorCode::Success;
}

constexpr Handler handlers[] = {{RoomChat::Say, Say}};
} // namespace

std::span<const Handler> ChatHandlers() { return handlers; }
} // namespace Server
