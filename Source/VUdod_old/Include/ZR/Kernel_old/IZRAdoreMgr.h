#pragma once

#include "Platform/Com/Event.h"

struct IZRAdoreMgr;

enum class ZRAdoreType : uint32_t
{
    Free = 1,
    Paid = 2
};

enum class ZRAdoreNeedType : uint32_t
{
    None = 0,
    AdoredByMe = 1,
    AdoringMe = 2
};

// Somebody on one of the two lists.
struct ZRAdoreInfo
{
    uint64_t uid = 0;
    std::u16string nickName;
    uint32_t gender = 0;
    std::u16string headUrl;
    bool isSubscribed = false; // the signed-in user follows this one
    std::u16string roomName;   // empty: in no room
    uint32_t rankIndex = 0;    // in the whole list
};

// What the signed-in user may do about another one now, and how much they adore each other.
struct ZRMakeFriendsPermissionInfo
{
    uint64_t uid = 0;
    uint64_t myAdoreValue = 0;
    uint64_t peerAdoreValue = 0;
    bool canLike = false;
    bool canSuperLike = false;
    bool canMakeFriends = false;
};

struct IZRAdoreMgrEvt final : EventSet<IZRAdoreMgrEvt>
{
    static constexpr GUID iid = "{4FEF2365-FEF4-4AE8-8780-4480A2659F92}"_guid;

    // source, page, error code (0: success). Of several requests, only the last is answered.
    Event<IZRAdoreMgr*, uint32_t, uint32_t> OnAdoreList;
    // source, type, to whom, error code; once for each like
    Event<IZRAdoreMgr*, ZRAdoreType, uint64_t, uint32_t> OnSendAdoreResult;
    // Comes only when the server has answered.
    Event<IZRAdoreMgr*, const ZRMakeFriendsPermissionInfo&> OnCheckMakeFriendsPermissionResult;
};

// Likes between users: an event source of IZRAdoreMgrEvt. Each control that needs likes creates its own
// object.
struct IZRAdoreMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{0FB536A4-A481-4F55-A7AE-187E32367F39}"_guid;
    static constexpr GUID clsid = "{3982CC2B-B1E7-4BE6-8220-5D838CD490FA}"_guid;

    // --- One of the lists, in pages of five that count from 0

    virtual void SetNeedType(ZRAdoreNeedType type) = 0;
    virtual ZRAdoreNeedType GetNeedType() = 0;
    // FetchNextPage begins with the first page. E_FAIL if there is no such page.
    virtual HRESULT FetchNextPage() = 0;
    virtual HRESULT FetchPreviousPage() = 0;
    virtual void Refresh() = 0;
    // What the last successful request for a page has brought.
    virtual const std::vector<ZRAdoreInfo>& GetAdoreList() = 0;
    virtual uint32_t GetPageCount() = 0;
    virtual uint32_t GetCurPageNo() = 0;

    // --- One person

    virtual void AddAdore(ZRAdoreType type, uint64_t uid) = 0;
    virtual void CheckMakeFriendsPermission(uint64_t uid) = 0;
};
