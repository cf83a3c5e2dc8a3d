#pragma once

#include "VUdod/Base/Util/Protocol.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"

// What belongs to a room. It knows the room without keeping it alive, and may outlive it.
class ZRRoomPart
{
public:
    void SetRoom(IZRRoom* room) { m_room = room; }

protected:
    // As requests carry it.
    uint32_t GetRoomId() const { return m_room ? ZRUtil::Protocol::RoomIdToUInt32(m_room->GetId()) : 0; }

    IZRRoom* m_room = nullptr;
};
