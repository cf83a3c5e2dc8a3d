#pragma once

#include "VUdod/Base/Util/WeakComRef.h"

#include <string>

namespace mavu::love
{
class UserInfo;
}

// As the picture service numbers them.
enum class ZRPictureKind : int32_t
{
    Head = 1,
    Photo = 2
};

// The profile cards, one for each person, and what the own card has begun: that goes on when the card is
// closed. A failure is told once, on the own card if it is open, else in a box over the room.
struct IZRProfileDetailWndMgr : IWeakableComObj
{
    using Base = IWeakableComObj;
    static constexpr GUID iid = "{B263439D-AA93-4384-9938-1EC871BC5F9C}"_guid;

    // Opens the card, or brings it forward. Only the own one can be edited.
    virtual void Show(uint64_t uid, bool edit) = 0;
    virtual void Save(const mavu::love::UserInfo& form, const mavu::love::UserInfo& given) = 0;
    // The file is deleted afterwards.
    virtual void Upload(ZRPictureKind kind, const std::u16string& file) = 0;
};
