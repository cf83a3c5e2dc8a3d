#pragma once

#include "Platform/Com/Event.h"

#include <string>
#include <vector>

struct IZRSpeakerMgr;

// Somebody who is heard in a room.
struct ZRSpeakerInfo
{
    std::u16string nick = {}; // may be empty
    uint64_t uid = 0;
    // Goes to the server when the speaker is removed from the room.
    std::string kickOutParam = {};

    bool operator==(const ZRSpeakerInfo&) const = default;
};

struct IZRSpeakerMgrEvt final : EventSet<IZRSpeakerMgrEvt>
{
    static constexpr GUID iid = "{05C1F46A-53C3-4F48-8332-139B2AF10D00}"_guid;

    Event<IZRSpeakerMgr*> OnSpeakerListChange{"OnSpeakerListChange (src)"};
};

// The users who are heard in a room, with a seat or without: an event source of IZRSpeakerMgrEvt. The host
// program implements it, and IZRRoomAV gives it out.
struct IZRSpeakerMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{8A3D5E72-0C49-4B1F-A6E8-52F7B9C41D03}"_guid;

    virtual std::vector<ZRSpeakerInfo> GetSpeakerList() = 0;
};
