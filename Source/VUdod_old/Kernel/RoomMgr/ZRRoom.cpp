#include "VUdod_old/Kernel/RoomMgr/ZRRoom.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Text.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod/Include/ZR/Core/IZRDataReport.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Kernel/RoomMgr/Notice/ZRRoomNotice.h"
#include "VUdod_old/Kernel/RoomMgr/VisitorList/ZRVisitorMgr.h"
#include "VUdod_old/Kernel/RoomMgr/ZRDatingList.h"
#include "VUdod_old/Kernel/RoomMgr/ZRWaitingList.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/heartbeat.pb.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "VUdod_old/Protocol/room.pb.h"

using namespace mavu::love;

namespace
{
constexpr int64_t roleVisitorsDelay = 1000;

void ReportNumber(std::u16string_view name, uint64_t showNo, uint32_t number)
{
    if (const auto report = Util::Core::GetService<IZRDataReport>())
        report->ReportNumbers(name, {uint32_t(showNo), number, 0, 0});
}

AdminOperationReq AdminRequest(uint64_t roomId, uint64_t uid)
{
    AdminOperationReq request;
    request.set_room_id(ZRUtil::Protocol::RoomIdToUInt32(roomId));
    request.set_uid(uid);
    return request;
}
} // namespace

ZRRoom::ZRRoom(uint64_t roomId, uint64_t showNo)
    : m_id(roomId),
      m_showNo(showNo),
      m_heartBeat(*this),
      m_tasks(this)
{
    SetFireMode(true, true);
    ListenToPushes();
    m_loginEvents->OnKickOff = [this]
    {
        Log(u"logout because of being kicked off");
        SetState(ZRRoomState::Out, ZRRoomFlag::KickedOff);
    };
}

ZRRoom::~ZRRoom()
{
    if (m_datingList)
        m_datingList->SetRoom(nullptr);
    if (m_waitingList)
        m_waitingList->SetRoom(nullptr);
    if (m_visitorMgr)
        m_visitorMgr->SetRoom(nullptr);
    if (m_roomNotice)
        m_roomNotice->SetRoom(nullptr);
}

void ZRRoom::ListenToPushes()
{
    const auto onDatingInfo = [this](const DatingInfoPush& push)
    {
        if (push.room_id() == m_id)
            ApplyDatingInfo(push);
    };
    const auto onHeartbeat = [this](const HeartbeatPush& push) { m_heartBeat.OnPush(push.heartbeat_rsp()); };
    const auto onMembers = [this](const MemberInfoListPush& push)
    {
        if (m_visitorMgr)
            m_visitorMgr->OnMemberInfoListPush(push);
    };
    const auto onNotice = [this](const RoomNoticePush& push)
    {
        if (m_roomNotice && push.room_id() == m_id)
            m_roomNotice->OnNoticePush(push);
    };
    const auto onOperation = [this](const AdminOperationPush& push)
    {
        const bool isAboutSelf = ZRUtil::Core::IsSelf(push.uid()) && push.room_id() == m_id;
        if (push.op_type() != OP_TYPE_KICK_OUT_ROOM || !isAboutSelf)
            return;
        Log(u"be kicked Out of room");
        SetState(ZRRoomState::Out, ZRRoomFlag::KickedOut);
    };
    m_pushes.On(Push::DatingInfo, onDatingInfo);
    m_pushes.On(Push::DatingInfo2, onDatingInfo);
    m_pushes.On(Push::Heartbeat, onHeartbeat);
    m_pushes.On(Push::MemberInfoList, onMembers);
    m_pushes.On(Push::RoomNotice, onNotice);
    m_pushes.On(Push::AdminOperation, onOperation);
    m_pushes.Stop();
}

HRESULT ZRRoom::Enter(uint32_t channelId, uint32_t cycle, uint32_t dayCycle)
{
    m_enterArguments = {channelId, cycle, dayCycle};
    if (m_state == ZRRoomState::In)
    {
        Log(u"Already in room");
        return E_FAIL;
    }
    if (m_state != ZRRoomState::Out)
    {
        Log(Format(u"Enter cannot run, state=%lu", m_state));
        if (m_state == ZRRoomState::Exiting)
            m_cachedRequest = CachedRequest::Enter;
        return S_OK;
    }
    Log(u"Enter SendRequest");
    m_requestResults = {};
    m_lastErrorMsg.clear();
    SetState(ZRRoomState::Entering, ZRRoomFlag::None);
    ReportNumber(u"beforeenter", m_showNo, 0);
    m_enterStartTick = Clock::GetTickCount();

    EnterRoomReq request;
    request.set_room_id(ZRUtil::Protocol::RoomIdToUInt32(m_id));
    request.set_uid(ZRUtil::Core::GetSelfUid());
    request.set_value_3(0);
    request.set_value_4(0);
    request.set_channel_id(channelId);
    request.set_cycle(cycle);
    request.set_day_cycle(dayCycle);
    request.set_show_no(uint32_t(m_showNo));
    if (m_passage.Send(Command::EnterRoom, request,
                       [this](const ZRReply& reply, const EnterRoomRsp& room) { OnEnterReply(reply, room); }))
        return S_OK;
    SetState(ZRRoomState::Out, ZRRoomFlag::EnterFailed);
    return E_FAIL;
}

void ZRRoom::OnEnterReply(const ZRReply& reply, const EnterRoomRsp& room)
{
    if (m_state != ZRRoomState::Entering)
        return;
    const ComPtr<IZRRoom> held = this;
    m_requestResults[size_t(ZRRoomRequest::Enter)] = reply.code;
    m_lastErrorMsg = reply.text;
    if (!reply.Succeeded())
    {
        Log(Format(u"Enter nErrorCode=%lu sErrorMsg=%s", reply.code, reply.text));
        return SetState(ZRRoomState::Out, ZRRoomFlag::EnterFailed);
    }
    ReportNumber(u"enterroom_time", m_showNo, Clock::GetTickCount() - m_enterStartTick);
    if (const auto truthGame = Util::Core::GetService<IZRTruthActGameMgr>())
        truthGame->CalcServerAndLocalTimeOffset(room.server_time());

    TakeRoomInfo(room.room_info());
    m_selfRole = ZRRoomRole(room.user_info().user_type());
    m_enteredTick = Clock::GetTickCount();
    Log(u"Enter success");
    // The user may be thrown out during any of these events.
    ApplyDatingInfo(room);
    if (m_state == ZRRoomState::Entering)
        Fire(&IZRRoomEvt::OnEssentialInfo, m_id, room);
    if (m_state != ZRRoomState::Entering)
        return;
    SetState(ZRRoomState::In, room.need_init_user_info() ? ZRRoomFlag::InitUserInfo : ZRRoomFlag::None);

    if (m_state != ZRRoomState::In)
        return;
    if (m_cachedRequest == CachedRequest::Exit)
        return m_tasks.Post(0, &ZRRoom::Exit);
    m_tasks.Post(0, &ZRRoom::RefreshWaitingList);
    m_tasks.Post(0, &ZRRoom::RequestPropertyList);
    m_tasks.Post(roleVisitorsDelay, &ZRRoom::RequestRoleVisitors);
}

void ZRRoom::TakeRoomInfo(const EssentialRoomInfo& info)
{
    m_id = info.room_id();
    m_showNo = info.show_no();
    m_name = Util::Convert::WSFromUtf8(info.name());
    m_userCount = info.value_2();
    if (info.has_av_auth_key())
        m_authKey = info.av_auth_key();
    if (info.has_config_flags())
        m_roomFlags = info.config_flags();
    if (const auto rooms = Util::Core::GetService<IZRRoomMgr>())
        rooms->UpdateRoomKey(this);
    if (const auto chat = ZRUtil::Core::GetConversation(m_id, IZRConversationMgr::RoomChat))
        chat->Join(info.chat_room_id());
    EnsurePart(m_datingList);
    if (m_visitorMgr)
        m_visitorMgr->SetDatingList(m_datingList);
}

HRESULT ZRRoom::Exit()
{
    if (m_state == ZRRoomState::Out)
    {
        Log(u"Already out room");
        return E_FAIL;
    }
    if (m_state != ZRRoomState::In)
    {
        Log(Format(u"Exit cannot run, state=%lu", m_state));
        if (m_state == ZRRoomState::Entering)
            m_cachedRequest = CachedRequest::Exit;
        return S_OK;
    }
    Log(u"Exit SendRequest");
    m_cachedRequest = CachedRequest::None;
    SetState(ZRRoomState::Exiting, ZRRoomFlag::None);

    ExitRoomReq request;
    request.set_room_id(ZRUtil::Protocol::RoomIdToUInt32(m_id));
    request.set_uid(ZRUtil::Core::GetSelfUid());
    if (m_passage.Send(Command::ExitRoom, request, [this](const ZRReply& reply) { OnExitReply(reply); }))
        return S_OK;
    SetState(ZRRoomState::Out, ZRRoomFlag::ExitFailed);
    return E_FAIL;
}

void ZRRoom::OnExitReply(const ZRReply& reply)
{
    if (m_state != ZRRoomState::Exiting)
        return;
    const ComPtr<IZRRoom> held = this;
    m_requestResults[size_t(ZRRoomRequest::Exit)] = reply.code;
    if (!reply.Succeeded())
    {
        Log(Format(u"Exit room failed, error code = %d, error msg = %s", reply.code, reply.text));
        return SetState(ZRRoomState::Out, ZRRoomFlag::ExitFailed);
    }
    const CachedRequest next = m_cachedRequest;
    SetState(ZRRoomState::Out, ZRRoomFlag::None);
    const auto& [channelId, cycle, dayCycle] = m_enterArguments;
    if (next == CachedRequest::Enter)
        m_tasks.Post(0, &ZRRoom::Enter, channelId, cycle, dayCycle);
}

void ZRRoom::SetState(ZRRoomState state, uint32_t flag)
{
    if (state == m_state)
        return;
    Util::Log::Write(Util::Log::Information, u"ZRBase|IState", u"%s %p %lu -> %lu flag=%lu",
                     Util::Misc::GetTypeName(this), this, m_state, state, flag);
    m_state = state;
    if (state == ZRRoomState::In)
        m_heartBeat.Start();
    else
    {
        m_heartBeat.Stop();
        m_tasks.RevokeAll();
        if (m_visitorMgr)
            m_visitorMgr->Clear();
        if (m_roomNotice)
            m_roomNotice->OnRoomLeft();
    }
    if (m_datingList)
        state == ZRRoomState::In ? m_datingList->OnRoomEntered() : m_datingList->OnRoomLeft();
    if (state == ZRRoomState::Entering)
        m_pushes.Start();
    if (state == ZRRoomState::Out)
    {
        m_pushes.Stop();
        m_passage.Forget();
        m_cachedRequest = CachedRequest::None;
    }
    Fire(&IZRRoomEvt::OnStateChange, this, state, flag);
}

void ZRRoom::RefreshWaitingList() { GetWaitingList()->RequestWaitingList(); }

void ZRRoom::RequestPropertyList()
{
    if (const auto users = Util::Core::GetService<IZRUserMgr>())
        users->GetPropertyList();
}

void ZRRoom::RequestRoleVisitors() { GetVisitorMgr()->FetchRoleVisitors(); }

void ZRRoom::OnHeartBeatInfo(const HeartbeatRsp& news)
{
    const ComPtr<IZRRoom> held = this;
    m_countNews.Renew();
    m_userCount = news.user_count();
    Fire(&IZRRoomEvt::OnRoomInfoChange, this);
    if (m_datingList)
        m_datingList->OnHeartBeatInfo(news);
    if (m_waitingList)
        m_waitingList->OnHeartBeatInfo(news);
    if (m_visitorMgr)
        m_visitorMgr->OnHeartBeatInfo(news);
    Fire(&IZRRoomEvt::OnHeartBeatInfo, this, news);
}

HRESULT ZRRoom::RequestRoomInfo()
{
    GetRoomInfoReq request;
    request.add_room_ids(ZRUtil::Protocol::RoomIdToUInt32(m_id));
    const auto onReply = [this](const ZRReply& reply, const GetRoomInfoRsp& rooms)
    {
        m_requestResults[size_t(ZRRoomRequest::RoomInfo)] = reply.code;
        if (rooms.room_infos().empty() || !rooms.room_infos(0).has_room_info())
            return;
        const EssentialRoomInfo& info = rooms.room_infos(0).room_info();
        m_name = Util::Convert::WSFromUtf8(info.name());
        if (m_countNews.Accept(reply))
            m_userCount = info.value_2();
    };
    return m_requests.Send(Command::GetRoomInfo, request, onReply) ? S_OK : E_FAIL;
}

HRESULT ZRRoom::KickOutRoom(uint64_t uid, std::string_view text)
{
    AdminOperationReq request = AdminRequest(m_id, uid);
    if (!text.empty())
        request.set_extra_text(std::string(text));
    const auto onReply = [this, uid](const ZRReply& reply, const AdminOperationRsp& news)
    {
        const ComPtr<IZRRoom> held = this;
        ApplyDatingInfo(news);
        OnAdminReply(reply, ZRManageType::KickOutRoom, uid);
    };
    return m_requests.Send(Command::KickOutRoom, request, onReply) ? S_OK : E_FAIL;
}

HRESULT ZRRoom::ForbidSpeak(uint64_t uid)
{
    const auto onReply = [this, uid](const ZRReply& reply)
    { OnAdminReply(reply, ZRManageType::ForbidSpeak, uid); };
    return m_requests.Send(Command::ForbidSpeak, AdminRequest(m_id, uid), onReply) ? S_OK : E_FAIL;
}

// Reports the server's own code, which counts even if the rest of the answer cannot be read.
void ZRRoom::OnAdminReply(const ZRReply& reply, ZRManageType type, uint64_t uid)
{
    if (reply.code != ErrorCode::TimeOut)
        Fire(&IZRRoomEvt::OnRoomManageAction, this, type, uid, reply.ServerCode());
}

// Updates the seats before the waiting lists, because a user who sits down leaves the waiting list.
template <class News>
void ZRRoom::ApplyDatingInfo(const News& news)
{
    if (m_datingList && news.has_dating_info())
        m_datingList->ApplyEssentialDatingInfo(news.dating_info());
    if constexpr (requires { news.has_waiting_info(); })
        if (m_waitingList && news.has_waiting_info())
            m_waitingList->ApplyWaitingInfo(news.waiting_info());
}

template <class Part>
Part* ZRRoom::EnsurePart(ComPtr<Part>& part)
{
    if (!part)
    {
        part = Make<Part>();
        part->SetRoom(this);
    }
    return part;
}

ComPtr<IZRDatingList> ZRRoom::GetDatingList() { return m_datingList; }

ComPtr<IZRWaitingList> ZRRoom::GetWaitingList() { return EnsurePart(m_waitingList); }

ComPtr<IZRRoomNotice> ZRRoom::GetRoomNotice() { return EnsurePart(m_roomNotice); }

ComPtr<IZRVisitorMgr> ZRRoom::GetVisitorMgr()
{
    if (!m_visitorMgr)
        EnsurePart(m_visitorMgr)->SetDatingList(m_datingList);
    return m_visitorMgr;
}

bool ZRRoom::IsUserOnAudioSeat(uint64_t uid) { return m_datingList && m_datingList->IsUserOnAudioSeat(uid); }

// The server names the role of the signed-in user alone.
std::vector<uint64_t> ZRRoom::GetRoleList(ZRRoomRole role)
{
    const bool hasList =
        role == ZRRoomRole::Host || role == ZRRoomRole::Owner || role == ZRRoomRole::SuperAdmin;
    if (!hasList || role != m_selfRole)
        return {};
    return {ZRUtil::Core::GetSelfUid()};
}

bool ZRRoom::TestSelfRoomFlag()
{
    return (m_roomFlags & 1) && m_selfRole != ZRRoomRole::SuperAdmin && !ZRUtil::Kernel::IsSelfHost(this);
}

void ZRRoom::Log(std::u16string_view what, std::source_location place)
{
    Util::Log::Write(Util::Log::Information, {u"ZRKernel|ZRRoom", place},
                     u"%s, room id = %llu, roomShowNo = %llu", what, m_id, m_showNo);
}
