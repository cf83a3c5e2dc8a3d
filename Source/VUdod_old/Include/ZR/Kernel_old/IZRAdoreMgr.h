#pragma once

#include "Platform/Com/Event.h"

struct IZRAdoreMgr;

enum class ZRAdoreType : uint32_t
{
    Free = 1,
    Paid = 2
};

// What the signed-in user may do about another one now.
struct ZRMakeFriendsPermissionInfo
{
    uint64_t uid = 0;
    bool canLike = false;
    bool canSuperLike = false;
    bool canMakeFriends = false;
};

struct IZRAdoreMgrEvt final : EventSet<IZRAdoreMgrEvt>
{
    static constexpr GUID iid = "{4FEF2365-FEF4-4AE8-8780-4480A2659F92}"_guid;

    // source, type, to whom, error code (0: success)
    Event<IZRAdoreMgr*, ZRAdoreType, uint64_t, uint32_t> OnSendAdoreResult;
    // Comes only with an answer.
    Event<IZRAdoreMgr*, const ZRMakeFriendsPermissionInfo&> OnCheckMakeFriendsPermissionResult;
};

// Likes between users: an event source of IZRAdoreMgrEvt. Whoever needs it makes one.
struct IZRAdoreMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{0FB536A4-A481-4F55-A7AE-187E32367F39}"_guid;
    static constexpr GUID clsid = "{3982CC2B-B1E7-4BE6-8220-5D838CD490FA}"_guid;

    virtual void AddAdore(ZRAdoreType type, uint64_t uid) = 0;
    virtual void CheckMakeFriendsPermission(uint64_t uid) = 0;
};
