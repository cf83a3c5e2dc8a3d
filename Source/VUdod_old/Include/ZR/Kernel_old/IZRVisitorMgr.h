#pragma once

#include "Platform/Com/Event.h"
#include "VUdod_old/Include/ZR/Kernel_old/ZRPeeragesInfo.h"

#include <span>
#include <vector>

struct IZRVisitor;
struct IZRVisitorMgr;

// What a member of the room is, as bits of GetRoleFlags.
namespace ZRRoleFlag
{
inline constexpr uint32_t SuperAdmin = 0x2;
inline constexpr uint32_t Owner = 0x4;
inline constexpr uint32_t Host = 0x8;
inline constexpr uint32_t WealthRank = 0x10; // stands in the week's wealth ranking
inline constexpr uint32_t HostSeat = 0x20;
inline constexpr uint32_t VipSeat = 0x40;
inline constexpr uint32_t Manager = 0x400;
inline constexpr uint32_t Controller = 0x800;
} // namespace ZRRoleFlag

// What one user may want to do to another.
enum class ZRUserAction : uint32_t
{
    KickOutRoom = 0,
    ForbidSpeak = 1,
    PrivateChat = 2,
    ViewProfile = 3,
    RemoveHost = 4,
    RemoveWaiting = 5,
    RemoveVip = 6,
    ManageWaiting = 7, // the buttons of the waiting list
    ManageVip = 8,
    StartTruthGame = 9,
    SwitchVoice = 10,
    EndTruthGame = 11
};

struct IZRVisitorMgrEvt final : EventSet<IZRVisitorMgrEvt>
{
    static constexpr GUID iid = "{D3B541F0-D097-4481-A512-6E463FAB3E2B}"_guid;

    // More of the current page is known, or it has changed. A request that failed gives page 0 and its error
    // code.
    Event<IZRVisitorMgr*, uint32_t, uint32_t> OnVisitorList{"OnVisitorList (src, pageNo, nErrorCode)"};
    // uid; 0 for nobody in the ranking
    Event<uint64_t, uint32_t> OnVisitorWealthRankChange{"OnVisitorWealthRankChange (uid, rank)"};
    // True for somebody who has just come in.
    Event<IZRVisitor*, bool> OnVisitorPeeragesChange{"OnVisitorPeeragesChange (visitor, add)"};
    Event<IZRVisitor*, uint32_t> OnVisitorIllegalChange{"OnVisitorIllegalChange (visitor, illegal)"};
};

// A badge as lists show it.
struct IZRBadgeSimpleInfo : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{3CFB0ECA-B883-47D4-8182-8C911F200AF6}"_guid;

    virtual uint32_t GetBadgeId() = 0;
    virtual uint32_t GetLevel() = 0;
    virtual uint32_t GetScore() = 0;
    // False once the time is over that the badge was given for.
    virtual bool IsValid() = 0;
};

// Somebody in the room, as the list of its members shows him.
struct IZRVisitor : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{B3D7213B-9D0D-4D52-98E4-7EE2509180E9}"_guid;

    virtual uint64_t GetUid() = 0;
    virtual std::u16string GetNick() = 0;
    virtual uint32_t GetGender() = 0;
    virtual std::u16string GetHeadUrl() = 0;
    // Of ZRRoleFlag.
    virtual uint32_t GetRoleFlags() = 0;
    // Counts only with ZRRoleFlag::WealthRank.
    virtual uint32_t GetWeekWealthRank() = 0;
    // Without badges whose time is over.
    virtual std::vector<ComPtr<IZRBadgeSimpleInfo>> GetBadges() = 0;
    virtual ZRPeeragesInfo GetPeeragesInfo() = 0;
    // A value that the server sends with some members.
    virtual uint32_t GetMemberFlag() = 0;
    // Not 0 for a suspicious user.
    virtual uint32_t GetIllegal() = 0;
};

using ZRVisitors = std::vector<ComPtr<IZRVisitor>>;

// The people in the room, page by page: an event source of IZRVisitorMgrEvt. The current page follows the
// server; it holds the role holders first.
struct IZRVisitorMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{73A38633-AD4F-4F27-8D2E-09AFB400A2F4}"_guid;

    // The page that is asked for comes with OnVisitorList. E_FAIL when there is no such page.
    virtual HRESULT FetchNextPage() = 0; // the first call fetches the first page
    virtual HRESULT FetchPreviousPage() = 0;
    virtual void RefetchCurPage() = 0;

    // 0 while no page is held.
    virtual uint32_t GetCurPageNo() = 0;
    virtual uint32_t GetPageCount() = 0;
    // Everybody in the room.
    virtual uint32_t GetVisitorCount() = 0;
    // The people on the current page whose records have come.
    virtual ZRVisitors GetVisitorList() = 0;

    // The searches cover all people whose records are known, on the page or not. Null or an empty list when
    // nobody is found.
    virtual ComPtr<IZRVisitor> FindVisitor(uint64_t uid) = 0;
    // Looks for a part of the nick; upper and lower case differ. The result is in order of the uids, without
    // the signed-in user.
    virtual ZRVisitors SearchVisitorsByNick(std::u16string_view key) = 0;
    virtual ZRVisitors FindVisitorsByUids(std::span<const uint64_t> uids) = 0;
    // E_FAIL for somebody unknown.
    virtual HRESULT SetVisitorIllegal(uint64_t uid, uint32_t illegal) = 0;

    // Asks who holds a role in the room.
    virtual void FetchRoleVisitors() = 0;
    // Whether the roles of the two allow it; the server has the last word.
    virtual bool CheckPermission(ZRUserAction action, uint64_t operatorUid, uint64_t targetUid) = 0;
};
