#include "VUdod_old/Kernel/RoomMgr/ZRRoomMgr.h"

#include "VUdod/Base/Util/Core.h"
#include "VUdod_old/Kernel/RoomMgr/ZRRoom.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/favor.pb.h"

using namespace mavu::love;

namespace
{
template <class Rooms>
ComPtr<IZRRoom> Find(const Rooms& rooms, uint64_t number)
{
    const auto found = rooms.find(number);
    return found == rooms.end() ? nullptr : found->second;
}
} // namespace

ComPtr<IZRRoom> ZRRoomMgr_old::FindRoom(uint64_t roomId) { return Find(m_byId, roomId); }

ComPtr<IZRRoom> ZRRoomMgr_old::FindRoomByShowNo(uint64_t showNo) { return Find(m_byShowNo, showNo); }

ComPtr<IZRRoom> ZRRoomMgr_old::GetRoom(uint64_t roomId)
{
    auto& room = m_byId[roomId];
    if (!room)
        room = Make<ZRRoom>(roomId, 0);
    return room;
}

ComPtr<IZRRoom> ZRRoomMgr_old::GetRoomByShowNo(uint64_t showNo)
{
    auto& room = m_byShowNo[showNo];
    if (!room)
        room = Make<ZRRoom>(0, showNo);
    return room;
}

void ZRRoomMgr_old::UpdateRoomKey(IZRRoom* room)
{
    if (const uint64_t roomId = room->GetId())
        m_byId[roomId] = room;
    if (const uint64_t showNo = room->GetShowNo())
        m_byShowNo[showNo] = room;
}

// The requests about favourites leave out fields that the schema requires; the server accepts them without.
void ZRRoomMgr_old::RequestFavorList()
{
    FavoriteRoomListReq request;
    request.set_uid(ZRUtil::Core::GetSelfUid());
    m_favorList.Ask(Command::GetFavoriteRooms, request,
                    [this](const ZRReply& reply, const FavoriteRoomListRsp& favorites)
                    {
                        if (reply.Succeeded())
                            m_favorRooms = {favorites.room_id_list().begin(), favorites.room_id_list().end()};
                        if (reply.code != ErrorCode::TimeOut)
                            Fire(&IZRRoomMgrEvt::OnRequestFavorListCallback, this, reply.code);
                    });
}

void ZRRoomMgr_old::FavorRoom(uint64_t roomId, std::shared_ptr<void> wait)
{
    SendFavor(Command::FavorRoom, roomId, &IZRRoomMgrEvt::OnFavorRoomCallback, wait);
}

void ZRRoomMgr_old::UnFavorRoom(uint64_t roomId, std::shared_ptr<void> wait)
{
    SendFavor(Command::UnfavorRoom, roomId, &IZRRoomMgrEvt::OnUnFavorRoomCallback, wait);
}

void ZRRoomMgr_old::SendFavor(decltype(Command::FavorRoom) command, uint64_t roomId, FavorEvent event,
                              std::shared_ptr<void> wait)
{
    FavorRoomReq request;
    request.set_uid(ZRUtil::Core::GetSelfUid());
    request.set_room_id(roomId);
    const auto onReply = [=, this, wait = std::move(wait)](const ZRReply& reply)
    {
        const bool isNews = m_favorList.Accept(reply);
        if (isNews && command == Command::FavorRoom)
            m_favorRooms.insert(roomId);
        else if (isNews)
            m_favorRooms.erase(roomId);
        if (reply.code != ErrorCode::TimeOut)
            Fire(event, this, reply.code);
    };
    if (!m_requests.Send(command, request, onReply))
        m_favorList.AskLater();
}
