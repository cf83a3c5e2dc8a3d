#pragma once

#include "Server/RoomServer.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/Messages.h"
#include "VUdod_old/Protocol/favor.pb.h"

#include <span>

// The answers to commands: one function for each, grouped by feature, and a table that says which command it
// answers. A function reads its request, changes the state, fills the reply if there is one, and returns an
// error code. Its first argument says who may ask:
//
//     uint32_t GetRoomInfo(Caller& caller, const GetRoomInfoReq& request, GetRoomInfoRsp& reply);
//     uint32_t LeaveSeat(Visitor& visitor, const EditVipReq& request, EditVipRsp& reply);
//
//     constexpr Handler handlers[] = {Answer<GetRoomInfo>(Command::GetRoomInfo), …};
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

struct Handler
{
    uint32_t command;
    uint32_t (*answer)(Caller& caller, const IKZBuffer& request, ComPtr<IKZBuffer>& reply);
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

// Clients leave a required field of these out.
template <class Request>
inline constexpr bool lacksField = std::is_same_v<Request, mavu::love::FavorRoomReq> ||
                                   std::is_same_v<Request, mavu::love::FavoriteRoomListReq>;

template <auto Function>
constexpr Handler Answer(uint32_t command)
{
    return {command, [](Caller& caller, const IKZBuffer& body, ComPtr<IKZBuffer>& answer)
            {
                const auto run = [&]<class Asker, class Request, class... Reply>(
                                     uint32_t (*function)(Asker&, const Request&, Reply&...))
                {
                    Request request;
                    const bool isWhole = ParseMessage(request, body.GetData(), body.GetSize());
                    if (!isWhole && !(lacksField<Request> &&
                                      request.ParsePartialFromArray(body.GetData(), int(body.GetSize()))))
                        return Refusal::BadRequest;
                    std::tuple<Reply...> reply;
                    const auto ask = [&](auto& asker) {
                        return std::apply([&](auto&... part) { return function(asker, request, part...); },
                                          reply);
                    };
                    uint32_t code;
                    if constexpr (std::is_same_v<Asker, Visitor>)
                    {
                        if (!caller.user.room || caller.user.room->Id() != request.room_id())
                            return Refusal::NotInRoom;
                        Visitor visitor{caller, *caller.user.room};
                        code = ask(visitor);
                    }
                    else
                        code = ask(caller);
                    if (code == ErrorCode::Success)
                        ((answer = ToBuffer(std::get<Reply>(reply))), ...);
                    return code;
                };
                return run(Function);
            }};
}

std::span<const Handler> RoomHandlers();
std::span<const Handler> AdministrationHandlers();
std::span<const Handler> SeatHandlers();
std::span<const Handler> UserHandlers();
std::span<const Handler> NoticeHandlers();
std::span<const Handler> FavouriteHandlers();
std::span<const Handler> ChatHandlers();
} // namespace Server
