#include "Server/Handler.h"

#include "VUdod_old/Protocol/push.pb.h"

#include <algorithm>

using namespace mavu::love;

// Favourite rooms.
namespace Server
{
namespace
{
uint32_t AddFavourite(Caller& caller, const FavorRoomReq& request)
{
    auto& rooms = caller.user.favouriteRooms;
    if (request.uid() != caller.user.Uid())
        return Refusal::BadRequest;
    const Room* room =
        request.room_id() >> 32 ? nullptr : caller.server.FindRoom(uint32_t(request.room_id()));
    if (!room)
        return Refusal::NoSuchRoom;
    if (!std::ranges::count(rooms, request.room_id()))
        rooms.push_back(request.room_id());

    FavaorPush push;
    push.set_value_1(1);
    push.set_uid(caller.user.Uid());
    push.set_text("你已收藏房间“" + room->Name() + "”");
    caller.server.Push(caller.user, Push::FavorRoom, ToBuffer(push));
    return ErrorCode::Success;
}

uint32_t RemoveFavourite(Caller& caller, const FavorRoomReq& request)
{
    if (request.uid() != caller.user.Uid())
        return Refusal::BadRequest;
    std::erase(caller.user.favouriteRooms, request.room_id());
    return ErrorCode::Success;
}

uint32_t GetFavourites(Caller& caller, const FavoriteRoomListReq& request, FavoriteRoomListRsp& reply)
{
    if (request.uid() != caller.user.Uid())
        return Refusal::BadRequest;
    reply.set_value_1(0);
    reply.mutable_room_id_list()->Assign(caller.user.favouriteRooms.begin(),
                                         caller.user.favouriteRooms.end());
    return ErrorCode::Success;
}

constexpr Handler handlers[] = {Answer<AddFavourite>(Command::FavorRoom),
                                Answer<RemoveFavourite>(Command::UnfavorRoom),
                                Answer<GetFavourites>(Command::GetFavoriteRooms)};
} // namespace

std::span<const Handler> FavouriteHandlers() { return handlers; }
} // namespace Server
