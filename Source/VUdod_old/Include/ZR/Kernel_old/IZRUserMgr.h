#pragma once

#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"

namespace mavu::love
{
class UserPropertyList;
}

// A user's account in the live-streaming app.
struct FlickAppUserInfo
{
    uint64_t uin = 0;
    bool exist = false; // the user has moved there
    uint64_t zr_uid = 0;
    uint64_t flick_uid = 0;
    uint64_t flick_id = 0;
    std::u16string nick_name;
    uint32_t gender = 0;
    std::u16string logo_url;
    std::u16string full_logo;
    bool in_white_list = false;
};

// The least number of seconds between two showings of the app's pages; 0 until the server has said.
struct FlickFrequencies
{
    uint64_t guide = 0;
    uint64_t privilege = 0;
};

struct IZRUserMgrEvt final : EventSet<IZRUserMgrEvt>
{
    static constexpr GUID iid = "{641A7A0A-0954-44F4-846F-A5E0D7104F02}"_guid;

    // Every account that the server tells of, also when it is the same as before.
    Event<const FlickAppUserInfo&> OnFlickAppUserInfo{"OnFlickAppUserInfo (info)"};
};

// The users of the client, a service: an event source of IZRUserMgrEvt.
struct IZRUserMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{9F1BE977-73DE-4054-838F-378C1F501CB6}"_guid;

    // The user's one object; the signed-in user's also answers IZRUserModify. Null for uid 0, and for a user
    // who has none yet unless it is to be created.
    virtual ComPtr<IZRUser> GetUser(uint64_t uid, bool create) = 0;
    // Lets go of everybody but the signed-in user.
    virtual void ClearUsers() = 0;
    // Puts the user on the list of those whose profile is fetched next.
    virtual void RequestUpdate(uint64_t uid, ZRUserLevel level) = 0;

    // Asks for the badges that there are, and the wings.
    virtual void GetPropertyList() = 0;
    // Null for a badge that the server has not told of.
    virtual ComPtr<IZRBadgeInfo> GetBadgeInfoById(uint32_t id, uint32_t level) = 0;
    // Asks for a user's badges and wings. False when that was done less than 30 seconds ago.
    virtual bool GetUserProperties(uint64_t uid, ZRPropertyType type) = 0;
    // Puts the wings on a user who has an object.
    virtual void ApplyUserProperties(const mavu::love::UserPropertyList& properties) = 0;

    virtual bool IsMigratedToFlick(uint64_t uid) = 0;
    // An empty record for a user whom the server has not told of.
    virtual FlickAppUserInfo GetFlickAppUserInfo(uint64_t uid) = 0;
    virtual FlickFrequencies GetFlickFrequencies() = 0;
};
