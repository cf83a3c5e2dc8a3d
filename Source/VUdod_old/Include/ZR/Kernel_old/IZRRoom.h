#pragma once

#include "Platform/Com/Event.h"

#include <optional>
#include <string>
#include <vector>

struct IZRDatingList;
struct IZRRoom;
struct IZRRoomNotice;
struct IZRVisitorMgr;
struct IZRWaitingList;
namespace mavu::love
{
class EnterRoomRsp;
class HeartbeatRsp;
} // namespace mavu::love

enum class ZRRoomState : uint32_t
{
    Out = 0,
    Entering = 1,
    In = 2,
    Exiting = 3
};

// What comes with a change of state.
namespace ZRRoomFlag
{
inline constexpr uint32_t None = 0;
// To In: the profile of the signed-in user is still to be filled.
inline constexpr uint32_t InitUserInfo = 1;
// To Out, if the room was not simply left
inline constexpr uint32_t KickedOut = 100; // by an administrator
inline constexpr uint32_t EnterFailed = 101;
inline constexpr uint32_t ExitFailed = 102;
inline constexpr uint32_t KickedOff = 103; // the client is signed in no longer
} // namespace ZRRoomFlag

// The roles in a room. By rank, from the lowest: Member, Controller, Host, Manager, Owner, SuperAdmin.
enum class ZRRoomRole : uint32_t
{
    Member = 1,
    Host = 2,
    Owner = 3,
    SuperAdmin = 4,
    Manager = 5,
    Controller = 6
};

// The requests whose last result the room keeps.
enum class ZRRoomRequest : uint32_t
{
    Enter = 0,
    RoomInfo = 1,
    Exit = 2
};

enum class ZRManageType : uint32_t
{
    KickOutRoom = 0,
    ForbidSpeak = 1
};

// Fired to the room's sinks and to the extensions of this id.
struct IZRRoomEvt final : EventSet<IZRRoomEvt>
{
    static constexpr GUID iid = "{292FE98E-49F2-408B-A8E3-D7BD05AB3414}"_guid;

    // flag: of ZRRoomFlag
    Event<IZRRoom*, ZRRoomState, uint32_t> OnStateChange{"OnStateChange (src, newState, flag)"};
    // The reply to the entry; the room is about to reach state In.
    Event<uint64_t, const mavu::love::EnterRoomRsp&> OnEssentialInfo{"OnEssentialInfo (roomId, pInfo)"};
    Event<IZRRoom*, const mavu::love::HeartbeatRsp&> OnHeartBeatInfo{"OnHeartBeatInfo (src, heartBeatRsp)"};
    // How an administrator's request about a user ended; 0 is a success.
    Event<IZRRoom*, ZRManageType, uint64_t, uint32_t> OnRoomManageAction{
        "OnRoomManageAction (src, manageType, userId, nErrorCode)"};
    // The user count is new.
    Event<IZRRoom*> OnRoomInfoChange{"OnRoomInfoChange (src)"};
};

// A dating room, which comes from IZRRoomMgr: an event source of IZRRoomEvt.
struct IZRRoom : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{1FC83FE9-4492-43B2-938A-5B7CAFEB9F7D}"_guid;

    // The id between client and server; 0 for a room that was asked for by its number and not entered yet.
    virtual uint64_t GetId() = 0;
    // The number that people see.
    virtual uint64_t GetShowNo() = 0;
    virtual std::u16string GetName() = 0;
    virtual uint32_t GetUserCount() = 0;

    // Enter and Exit are answered by OnStateChange. A call that comes while the other is under way is carried
    // out later; E_FAIL when the user is there already, or the request could not be sent.
    virtual HRESULT Enter(uint32_t channelId, uint32_t cycle, uint32_t dayCycle) = 0;
    virtual HRESULT Exit() = 0;
    virtual ZRRoomState GetRoomState() = 0;
    // An exit is under way, or will follow the entry that is under way.
    virtual bool IsOnItsWayOut() = 0;
    // Nothing for a request that has had no result since the last Enter.
    virtual std::optional<uint32_t> GetRequestResult(ZRRoomRequest request) = 0;
    // What the server said about the last entry, often nothing.
    virtual std::u16string GetLastErrorMsg() = 0;
    // In milliseconds of the system's clock.
    virtual uint32_t GetEnteredTick() = 0;

    // Asks for name and user count.
    virtual HRESULT RequestRoomInfo() = 0;
    // For administrators; answered by OnRoomManageAction. The text is passed on to the server.
    virtual HRESULT KickOutRoom(uint64_t uid, std::string_view text) = 0;
    virtual HRESULT ForbidSpeak(uint64_t uid) = 0;

    // Null before the first entry.
    virtual ComPtr<IZRDatingList> GetDatingList() = 0;
    virtual ComPtr<IZRWaitingList> GetWaitingList() = 0;
    virtual ComPtr<IZRVisitorMgr> GetVisitorMgr() = 0;
    virtual ComPtr<IZRRoomNotice> GetRoomNotice() = 0;
    // Also false while there is no dating list.
    virtual bool IsUserOnAudioSeat(uint64_t uid) = 0;

    // The signed-in user's.
    virtual ZRRoomRole GetSelfRole() = 0;
    // The users who are known to have the role of host, owner or super administrator here; nobody for other
    // roles.
    virtual std::vector<uint64_t> GetRoleList(ZRRoomRole role) = 0;
    virtual uint64_t GetRoomFlags() = 0;
    // Whether the first of the room's flags, "hear only the users on the stage", applies to the signed-in
    // user. It does not apply to the host on the seat, nor to a super administrator.
    virtual bool TestSelfRoomFlag() = 0;

    // The key to the room's sound and pictures, which is given out once and never logged.
    virtual std::string TakeAuthKey() = 0;

    // A value that a caller may leave with the room.
    virtual uint64_t GetUserData() = 0;
    virtual void SetUserData(uint64_t value) = 0;
};
