#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Util/Question.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomMgr.h"

#include <set>
#include <unordered_map>

class ZRRoomMgr_old : public ComClass<IZRRoomMgr, IKZComponent, IEventSrcImpl<IZRRoomMgrEvt>>
{
public:
    static constexpr GUID clsid = "{1DBEBF8D-23A5-4BA7-8282-A0752012A916}"_guid;

    ComPtr<IZRRoom> GetRoom(uint64_t roomId) override;
    ComPtr<IZRRoom> FindRoom(uint64_t roomId) override;
    ComPtr<IZRRoom> GetRoomByShowNo(uint64_t showNo) override;
    ComPtr<IZRRoom> FindRoomByShowNo(uint64_t showNo) override;
    void UpdateRoomKey(IZRRoom* room) override;

    void RequestFavorList() override;
    void FavorRoom(uint64_t roomId, std::shared_ptr<void> wait) override;
    void UnFavorRoom(uint64_t roomId, std::shared_ptr<void> wait) override;
    bool IsFavorRoom(uint64_t roomId) override { return m_favorRooms.contains(roomId); }

private:
    using Rooms = std::unordered_map<uint64_t, ComPtr<IZRRoom>>;
    using FavorEvent = decltype(&IZRRoomMgrEvt::OnFavorRoomCallback);

    void SendFavor(decltype(Command::FavorRoom) command, uint64_t roomId, FavorEvent event,
                   std::shared_ptr<void> wait);

    Rooms m_byId;
    Rooms m_byShowNo;
    std::set<uint64_t> m_favorRooms;
    ZRQuestion m_favorList;
    ZRRequests m_requests;
};
