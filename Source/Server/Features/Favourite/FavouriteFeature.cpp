/*
 * Keeps each user's list of favourite rooms and serves the page that an invitation links to. The
 * three commands work on m_favourites, which lives in memory, and each accepts only the caller's
 * own uid. The page is open to anyone with the link and does not use the favourites.
 */
#include "Server/Features/Favourite/FavouriteFeature.h"

#include <QByteArray>

#include <algorithm>

using namespace mavu::love;

namespace Server
{
// Clients leave out a required field of these two requests.
template <>
bool ReadRequest(FavorRoomReq& request, const IKZBuffer& body)
{
    // Bytes that cannot be parsed still fail. A required field that is absent does not, and reads
    // as its default.
    return request.ParsePartialFromArray(body.GetData(), int(body.GetSize()));
}
// Both specialisations have to stay above the constructor: they must be declared before anything
// makes the compiler instantiate the general ReadRequest for these types.
template <>
bool ReadRequest(FavoriteRoomListReq& request, const IKZBuffer& body)
{
    return request.ParsePartialFromArray(body.GetData(), int(body.GetSize()));
}

FavouriteFeature::FavouriteFeature(RoomServer& server) : Feature(server)
{
    Answer(Command::FavorRoom, &FavouriteFeature::Add);
    Answer(Command::UnfavorRoom, &FavouriteFeature::Remove);
    Answer(Command::GetFavoriteRooms, &FavouriteFeature::List);
    Serve(Web::Get, "/room", &FavouriteFeature::ShowInvitation);
}

uint32_t FavouriteFeature::Add(Caller& caller, const FavorRoomReq& request)
{
    if (request.uid() != caller.user.Uid())
        return Refusal::BadRequest;
    // The request has 64 bits for the id, but rooms have 32. Without the shift, 4294967301 would
    // be cut to 5 and find the wrong room.
    const Room* room = request.room_id() >> 32 ? nullptr : m_server.FindRoom(uint32_t(request.room_id()));
    if (!room)
        return Refusal::NoSuchRoom;
    // Adding a room twice leaves one entry, in its old place, and still succeeds with the same
    // push.
    if (auto& rooms = m_favourites[request.uid()]; !std::ranges::count(rooms, room->Id()))
        rooms.push_back(room->Id());

    FavaorPush push;
    push.set_value_1(1);
    push.set_uid(caller.user.Uid());
    push.set_text("你已收藏房间“" + room->Name() + "”");
    m_server.Push(caller.user, Push::FavorRoom, push);
    return ErrorCode::Success;
}

uint32_t FavouriteFeature::Remove(Caller& caller, const FavorRoomReq& request)
{
    if (request.uid() != caller.user.Uid())
        return Refusal::BadRequest;
    // The room is not looked up, so an entry can be removed even if its room no longer exists.
    // Removing what is not there succeeds too.
    std::erase(m_favourites[request.uid()], request.room_id());
    return ErrorCode::Success;
}

uint32_t FavouriteFeature::List(Caller& caller, const FavoriteRoomListReq& request,
                                FavoriteRoomListRsp& reply)
{
    if (request.uid() != caller.user.Uid())
        return Refusal::BadRequest;
    const auto& rooms = m_favourites[request.uid()];
    reply.set_value_1(0);
    reply.mutable_room_id_list()->Assign(rooms.begin(), rooms.end());
    return ErrorCode::Success;
}

// The page shows the name that the server knows, not the one in the link, which anybody can write.
Web::Reply FavouriteFeature::ShowInvitation(const Web::Request& request)
{
    // The value "roomid" is looked up as the number shown to people, not as the internal id. Text
    // that is not a number becomes 0.
    const Room* const room =
        m_server.FindRoomByShowNo(QByteArray::fromStdString(request.Value("roomid")).toUInt());
    if (!room)
        return Web::NotFound();
    return Web::Page("Favourite/Invitation.html", {{"name", room->Name()},
                                                   {"number", std::to_string(room->ShowNo())},
                                                   {"id", std::to_string(room->Id())},
                                                   {"count", std::to_string(room->Count())}});
}
} // namespace Server
