#pragma once

#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"

namespace mavu::love
{
class UserInfo;
}
struct ZRReply;

// How the user manager feeds a user. Every change is announced by the user's OnUserInfoChanged.
struct IZRUserInner : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{1509AAF4-0F9F-4A8F-90A5-FA51C4230358}"_guid;

    // Once, right after the user was made.
    virtual void SetUid(uint64_t uid) = 0;
    // A record that came unasked: only the fields that are present count.
    virtual void PutData(const mavu::love::UserInfo& record) = 0;
    // A request for the profile goes out now.
    virtual void OnUpdateSent(ZRUserLevel level) = 0;
    virtual void OnUpdateReply(const mavu::love::UserInfo& answer, ZRUserLevel level,
                               const ZRReply& reply) = 0;
    // An update has brought nothing about the user.
    virtual void OnUpdateFailed(ZRUserLevel level) = 0;
    // Pushes about the user may have been lost: the numbers that they bring are old.
    virtual void OnPushesMissed() = 0;
    // A room was entered. Anything may have changed since the last one.
    virtual void OnNewVisit() = 0;
    virtual void SetBadgeList(ZRPropertyType type, std::vector<ComPtr<IZRUserBadgeInfo>> badges) = 0;
    virtual void RemoveBadge(IZRUserBadgeInfo* badge) = 0;
    // Call this when the server has told of new badges: the user may wear one of them.
    virtual void OnBadgesKnown() = 0;
};
