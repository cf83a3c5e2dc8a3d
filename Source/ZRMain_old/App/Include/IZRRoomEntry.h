#pragma once

#include "Platform/Com/Event.h"
#include "Platform/Core/Data.h"

struct IZRMainWnd;
struct IZRRoom;

struct IZRRoomEntryEvt final : EventSet<IZRRoomEntryEvt>
{
    static constexpr GUID iid = "{15AE2F9C-4D9F-4563-A262-AAAAF1213EAE}"_guid;

    // room id, error code (0: entered), the server's text
    Event<uint64_t, uint32_t, std::u16string_view> OnRoomEnter{"OnRoomEnter (roomId, nErrorCode, sErrorMsg)"};
    // room id, error code (0: left normally)
    Event<uint64_t, uint32_t> OnRoomExit{"OnRoomExit (roomId, nErrorCode)"};
    // by an administrator
    Event<uint64_t> OnSelfBeKickOutRoom{"OnSelfBeKickOutRoom (roomId)"};
};

// The way into one room and out of it: an event source of IZRRoomEntryEvt.
struct IZRRoomEntry : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{00DB5C45-C114-4466-AE83-B8A34C28D832}"_guid;

    virtual void Init(uint64_t showNo) = 0;
    // What the session was started with: where the user comes from, and a first profile.
    virtual void SetParams(IKZData* startValues) = 0;
    // The size of this window goes into the usage records.
    virtual void SetWindow(IZRMainWnd* window) = 0;

    // Ends with OnRoomEnter, or with one of the other events when the room is left meanwhile.
    virtual void Enter() = 0;
    // Ends with OnRoomExit.
    virtual void Exit() = 0;
    virtual ComPtr<IZRRoom> GetRoom() = 0;
};
