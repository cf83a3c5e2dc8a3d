#pragma once

#include "VUdod/Base/Util/Protocol.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"

// The base of objects that belong to a room. A part does not keep its room alive, and may outlive it.
class ZRRoomPart
{
public:
    void SetRoom(IZRRoom* room) { m_room = room; }

protected:
    // The id in the form that requests carry.
    uint32_t GetRoomId() const { return m_room ? ZRUtil::Protocol::RoomIdToUInt32(m_room->GetId()) : 0; }

    IZRRoom* m_room = nullptr;
};
