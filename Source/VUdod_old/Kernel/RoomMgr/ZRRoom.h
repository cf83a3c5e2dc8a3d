#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/MessageLoop.h"
#include "VUdod/Base/Util/News.h"
#include "VUdod/Base/Util/Pushes.h"
#include "VUdod/Base/Util/Requests.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "VUdod_old/Kernel/RoomMgr/ZRRoomHeartBeat.h"

#include <array>

class ZRDatingList;
class ZRRoomNotice;
class ZRVisitorMgr;
class ZRWaitingList;

// Enters and leaves the room, and hands to its parts what the server tells about it: seats, waiting lists,
// members, notice.
class ZRRoom : public ComClass<IZRRoom, IEventSrcImpl<IZRRoomEvt>>
{
public:
    static constexpr GUID clsid = "{795CBABF-B778-4308-9C52-D4665315B3F1}"_guid;

    explicit ZRRoom(uint64_t roomId = 0, uint64_t showNo = 0);
    ~ZRRoom() override;

    uint64_t GetId() override { return m_id; }
    uint64_t GetShowNo() override { return m_showNo; }
    std::u16string GetName() override { return m_name; }
    uint32_t GetUserCount() override { return m_userCount; }

    HRESULT Enter(uint32_t channelId, uint32_t cycle, uint32_t dayCycle) override;
    HRESULT Exit() override;
    ZRRoomState GetRoomState() override { return m_state; }
    bool IsOnItsWayOut() override
    {
        return m_state == ZRRoomState::Exiting || m_cachedRequest == CachedRequest::Exit;
    }
    std::optional<uint32_t> GetRequestResult(ZRRoomRequest request) override
    {
        return m_requestResults[size_t(request)];
    }
    std::u16string GetLastErrorMsg() override { return m_lastErrorMsg; }
    uint32_t GetEnteredTick() override { return m_enteredTick; }

    HRESULT RequestRoomInfo() override;
    HRESULT KickOutRoom(uint64_t uid, std::string_view text) override;
    HRESULT ForbidSpeak(uint64_t uid) override;

    ComPtr<IZRDatingList> GetDatingList() override;
    ComPtr<IZRWaitingList> GetWaitingList() override;
    ComPtr<IZRVisitorMgr> GetVisitorMgr() override;
    ComPtr<IZRRoomNotice> GetRoomNotice() override;
    bool IsUserOnAudioSeat(uint64_t uid) override;

    ZRRoomRole GetSelfRole() override { return m_selfRole; }
    std::vector<uint64_t> GetRoleList(ZRRoomRole role) override;
    uint64_t GetRoomFlags() override { return m_roomFlags; }
    bool TestSelfRoomFlag() override;
    std::string TakeAuthKey() override { return std::exchange(m_authKey, {}); }

    uint64_t GetUserData() override { return m_userData; }
    void SetUserData(uint64_t value) override { m_userData = value; }

    // Called by the heartbeat.
    void OnHeartBeatInfo(const mavu::love::HeartbeatRsp& news);

private:
    // An entry or exit that was asked for while the other one was under way.
    enum class CachedRequest
    {
        None,
        Enter,
        Exit
    };
    struct EnterArguments
    {
        uint32_t channelId = 0;
        uint32_t cycle = 0;
        uint32_t dayCycle = 0;
    };

    void ListenToPushes();
    void OnEnterReply(const ZRReply& reply, const mavu::love::EnterRoomRsp& room);
    void OnExitReply(const ZRReply& reply);
    void TakeRoomInfo(const mavu::love::EssentialRoomInfo& info);
    void SetState(ZRRoomState state, uint32_t flag);

    // What is asked for once the user is in the room.
    void RefreshWaitingList();
    void RequestPropertyList();
    void RequestRoleVisitors();

    void OnAdminReply(const ZRReply& reply, ZRManageType type, uint64_t uid);
    void Log(std::u16string_view what, std::source_location place = std::source_location::current());

    template <class News>
    void ApplyDatingInfo(const News& news);
    template <class Part>
    Part* EnsurePart(ComPtr<Part>& part);

    uint64_t m_id;
    uint64_t m_showNo;
    std::u16string m_name;
    uint32_t m_userCount = 0;
    ZRNews m_countNews;
    ZRRoomRole m_selfRole = ZRRoomRole::Member;
    uint64_t m_roomFlags = 0;
    std::string m_authKey;
    uint64_t m_userData = 0;

    ZRRoomState m_state = ZRRoomState::Out;
    CachedRequest m_cachedRequest = CachedRequest::None;
    EnterArguments m_enterArguments;
    std::array<std::optional<uint32_t>, 3> m_requestResults; // by ZRRoomRequest
    std::u16string m_lastErrorMsg;
    uint32_t m_enterStartTick = 0;
    uint32_t m_enteredTick = 0;

    ComPtr<ZRDatingList> m_datingList;
    ComPtr<ZRWaitingList> m_waitingList;
    ComPtr<ZRVisitorMgr> m_visitorMgr;
    ComPtr<ZRRoomNotice> m_roomNotice;
    ZRRoomHeartBeat m_heartBeat;

    ZRRequests m_passage; // entry and exit
    ZRRequests m_requests;
    ZRPushes m_pushes; // while the user is in the room, or on the way
    ExtensionPtr<IZRLoginEvt> m_loginEvents;
    AsyncTask::ScopedRunnableMethodFactory<ZRRoom> m_tasks;
};
