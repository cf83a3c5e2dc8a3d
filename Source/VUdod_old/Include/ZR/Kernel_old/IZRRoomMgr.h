#pragma once

#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"

struct IZRRoomMgr;

// How the requests about favourites ended; 0 is a success.
struct IZRRoomMgrEvt final : EventSet<IZRRoomMgrEvt>
{
    static constexpr GUID iid = "{993435E5-E34E-463D-AC63-B5A4D4C35FCB}"_guid;

    Event<IZRRoomMgr*, uint32_t> OnRequestFavorListCallback{"OnRequestFavorListCallback (src, nErrorCode)"};
    Event<IZRRoomMgr*, uint32_t> OnFavorRoomCallback{"OnFavorRoomCallback (src, nErrorCode)"};
    Event<IZRRoomMgr*, uint32_t> OnUnFavorRoomCallback{"OnUnFavorRoomCallback (src, nErrorCode)"};
};

// The rooms of the client and the user's favourites, a service: an event source of IZRRoomMgrEvt.
struct IZRRoomMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{D90DCC36-1100-4DB4-9ACF-48E27C2272DA}"_guid;

    // There is one object for each room. "Get" makes it when it is missing, "Find" gives null.
    virtual ComPtr<IZRRoom> GetRoom(uint64_t roomId) = 0;
    virtual ComPtr<IZRRoom> FindRoom(uint64_t roomId) = 0;
    virtual ComPtr<IZRRoom> GetRoomByShowNo(uint64_t showNo) = 0;
    virtual ComPtr<IZRRoom> FindRoomByShowNo(uint64_t showNo) = 0;
    // Call this when a room has learnt its id or its number, so that it is found by both.
    virtual void UpdateRoomKey(IZRRoom* room) = 0;

    // Favourites are kept by the server; the list is empty until it has been asked for.
    virtual void RequestFavorList() = 0;
    // These keep `wait` until the answer.
    virtual void FavorRoom(uint64_t roomId, std::shared_ptr<void> wait = nullptr) = 0;
    virtual void UnFavorRoom(uint64_t roomId, std::shared_ptr<void> wait = nullptr) = 0;
    virtual bool IsFavorRoom(uint64_t roomId) = 0;
};
