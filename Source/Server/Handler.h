#pragma once

#include "Platform/Core/Data.h"
#include "Server/Room.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/Messages.h"

class RoomServer;

// Each command is answered by one function. The function reads the request, changes the state, fills the
// reply if there is one, and returns an error code. Its first argument says who may send the command:
//
//     uint32_t GetRoomInfo(Caller& caller, const GetRoomInfoReq& request, GetRoomInfoRsp& reply);
//     uint32_t ReadNotice(Visitor& visitor, const SetRoomNoticeReadReq& request);
namespace Server
{
// Any signed-in user.
struct Caller
{
    RoomServer& server;
    User& user;
};

// Somebody in the room that the request names.
struct Visitor : Caller
{
    Room& room;
};

// Codes that clients show with the server's text.
namespace Refusal
{
inline constexpr uint32_t BadRequest = 39001;
inline constexpr uint32_t NotInRoom = 39002;
inline constexpr uint32_t NoSuchRoom = 39003;
inline constexpr uint32_t NoSuchUser = 39004;
inline constexpr uint32_t NotNow = 39005; // the state of the room does not allow it
inline constexpr uint32_t NotOffered = 39006;
} // namespace Refusal

// The form in which the server calls such a function: with the bytes of request and reply.
using Handler = std::function<uint32_t(Caller& caller, const IKZBuffer& request, ComPtr<IKZBuffer>& reply)>;

template <class Request>
bool ReadRequest(Request& request, const IKZBuffer& body)
{
    return ParseMessage(request, body.GetData(), body.GetSize());
}

template <class Command, class Asker, class Request, class... Reply>
Handler ToHandler(const Command&, std::function<uint32_t(Asker&, const Request&, Reply&...)> function)
{
    static_assert(std::is_same_v<Command, CommandOf<Request, Reply...>>, "the command has other messages");
    return [function](Caller& caller, const IKZBuffer& body, ComPtr<IKZBuffer>& answer)
    {
        Request request;
        if (!ReadRequest(request, body))
            return Refusal::BadRequest;
        const auto ask = [&](Asker asker, Reply... reply)
        {
            const uint32_t code = function(asker, request, reply...);
            if (code == ErrorCode::Success)
                ((answer = ToBuffer(reply)), ...);
            return code;
        };
        if constexpr (std::is_same_v<Asker, Visitor>)
        {
            Room* const room = caller.user.room;
            return room && room->Id() == request.room_id() ? ask({caller, *room}, Reply()...)
                                                           : Refusal::NotInRoom;
        }
        else
            return ask(caller, Reply()...);
    };
}
} // namespace Server
