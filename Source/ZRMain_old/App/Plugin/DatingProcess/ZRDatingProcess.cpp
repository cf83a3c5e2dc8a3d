#include "ZRMain_old/App/Plugin/DatingProcess/ZRDatingProcess.h"

#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRHostAction.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRStageChooseLover.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRStageSelfIntro.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRStageShowResult.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRStageUnstarted.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRVipAction.h"

namespace
{
constexpr uint64_t avRestartDelay = 10'000;
} // namespace

ZRDatingProcess::ZRDatingProcess()
{
    m_datingListEvents->OnDatingStageNoChange = [this](IZRDatingList*, ZRDatingStage stage)
    { OnDatingStageNoChange(stage); };
    m_seatEvents->OnUserChange = [this](IZRSeat* seat, IZRUser* user) { OnUserChange(seat, user); };
    m_roomEvents->OnStateChange = [this](IZRRoom*, ZRRoomState state, uint32_t) { OnRoomStateChange(state); };
    m_avSessionEvents->OnStateChange = [this](int32_t state) { OnAVSessionStateChange(state); };
    m_voiceEvents->OnMultiTypeStateChange = [this](IAudioLogic*, uint32_t type, int32_t isOn, int32_t)
    {
        if (type == AudioState::VoiceOpen && isOn)
            OnHostVoiceOpen();
    };
    m_loginEvents->OnKickOff = [this] { StopAVSession(); };
    m_pushes.On(Push::AdminOperation,
                [this](const mavu::love::AdminOperationPush& push)
                {
                    const bool isThisRoom =
                        m_room && push.room_id() == ZRUtil::Protocol::RoomIdToUInt32(m_room->GetId());
                    if (push.op_type() == mavu::love::OP_TYPE_KICK_OUT_ROOM && isThisRoom &&
                        ZRUtil::Core::IsSelf(push.uid()))
                        StopAVSession();
                });
}

ZRDatingProcess::~ZRDatingProcess()
{
    StopAVSession();
    if (m_stage)
        m_stage->Stop();
}

bool ZRDatingProcess::SetRoom(IZRRoom* room)
{
    m_datingList = room ? room->GetDatingList() : nullptr;
    if (!m_datingList)
        return false;
    m_room = room;
    m_datingListEvents.SetEvtSrc(m_datingList);
    m_roomEvents.SetEvtSrc(room);
    OnDatingStageNoChange(m_datingList->GetDatingStageNo());

    std::vector<ComPtr<IZRSeat>> seats{m_datingList->GetHostSeat()};
    for (uint32_t i = 0; i < m_datingList->GetVipSeatCount(); ++i)
        seats.push_back(m_datingList->GetVipSeat(i));
    for (uint32_t i = 0; i < seats.size(); ++i)
        if (const auto& seat = seats[i])
        {
            m_seatEvents.AddEvtSrc(seat, i);
            OnUserChange(seat, seat->GetUser());
        }
    return true;
}

bool ZRDatingProcess::CheckHostRole()
{
    if (!m_room)
        return true;
    const ZRRoomRole role = m_room->GetSelfRole();
    return role != ZRRoomRole::Member && role != ZRRoomRole::Controller;
}

ComPtr<IZRHostAction> ZRDatingProcess::GetHostAction()
{
    return CheckHostRole() ? Make<ZRHostAction>(m_room ? m_room->GetId() : 0) : nullptr;
}

ComPtr<IZRVipAction> ZRDatingProcess::GetVipAction()
{
    return Make<ZRVipAction>(m_room ? m_room->GetId() : 0);
}

void ZRDatingProcess::OnDatingStageNoChange(ZRDatingStage stageNo)
{
    StartAVSession();
    const auto stage = CreateDatingStage(stageNo);
    if (!stage)
        return;
    if (const auto old = m_stage)
        old->Stop();
    m_stage = stage;
    m_stageNo = stageNo;
    Fire(&IZRDatingProcessEvt::OnDatingStageChange, this, stageNo, stage.Get());
    stage->Start();
}

ComPtr<IZRDatingStage> ZRDatingProcess::CreateDatingStage(ZRDatingStage stageNo)
{
    const int32_t previous = int32_t(m_stageNo); // −1 while none is known
    switch (stageNo)
    {
    case ZRDatingStage::Unstarted: return Make<ZRStageUnstarted>(previous);
    case ZRDatingStage::SelfIntro: return Make<ZRStageSelfIntro>(m_datingList, previous);
    case ZRDatingStage::ChooseLover:
        // The host sees the choices while they are made.
        if (!ZRUtil::Kernel::IsSelfUser(ZRUtil::Kernel::GetHostUser(m_datingList)))
            return Make<ZRStageChooseLover>(m_datingList, previous);
        [[fallthrough]];
    case ZRDatingStage::ShowResult: return Make<ZRStageShowResult>(m_datingList, previous);
    case ZRDatingStage::Unknown: break;
    }
    return nullptr;
}

void ZRDatingProcess::OnUserChange(IZRSeat* seat, IZRUser* user)
{
    if (user)
        StartAVSession();
    if (seat->GetSeatType() == ZRSeatType::Host)
        OnHostChange(user);
    else
        OnVipChange(seat, user);
}

void ZRDatingProcess::OnVipChange(IZRSeat* seat, IZRUser* user)
{
    if (ZRUtil::Kernel::IsSelfUser(user))
        SetSelfVipSeat(seat);
    else if (seat == m_selfVipSeat)
        SetSelfVipSeat(ZRUtil::Kernel::FindSeatByUid(m_datingList, ZRUtil::Core::GetSelfUid()));
}

void ZRDatingProcess::OnHostChange(IZRUser* user)
{
    const bool selfIsHost = ZRUtil::Kernel::IsSelfUser(user);
    if (std::exchange(m_selfIsHost, selfIsHost) != selfIsHost)
    {
        if (selfIsHost)
            EnsureHostVoiceOpen();
        if (m_datingList->GetDatingStageNo() == ZRDatingStage::ChooseLover)
            OnDatingStageNoChange(ZRDatingStage::ChooseLover);
    }
    Fire(&IZRDatingProcessEvt::OnHostChanged, this, user);
}

void ZRDatingProcess::SetSelfVipSeat(ComPtr<IZRSeat> seat)
{
    if (seat == m_selfVipSeat)
        return;
    const auto old = std::exchange(m_selfVipSeat, seat);
    if (auto* choosing = dynamic_cast<ZRStageChooseLover*>(m_stage.Get()); choosing && !seat)
        choosing->OnSelfLeft(old);
    Fire(&IZRDatingProcessEvt::OnSelfVipSeatChange, seat.Get(), old.Get());
}

void ZRDatingProcess::OnRoomStateChange(ZRRoomState state)
{
    if (state == ZRRoomState::In)
        StartAVSession();
    else if (state != ZRRoomState::Entering)
        StopAVSession();
}

// Called whenever the session may be needed; it starts once.
void ZRDatingProcess::StartAVSession()
{
    if (!m_room || m_room->GetRoomState() != ZRRoomState::In)
        return;
    if (!m_avSession)
    {
        m_avSession = ZRUtil::AV::GetRoomAVSession(m_room->GetId());
        m_avSessionEvents.SetEvtSrc(m_avSession);
    }
    if (m_avSession)
        m_avSession->Start();
}

void ZRDatingProcess::StopAVSession()
{
    if (m_avSession)
        m_avSession->Stop();
}

void ZRDatingProcess::OnAVSessionStateChange(int32_t state)
{
    if (state == ZRRoomAVSession::Down)
        m_restart.SetTimeout(avRestartDelay);
    else if (state == ZRRoomAVSession::Up)
        EnsureHostVoiceOpen();
}

// Opens the host's voice as soon as the sound is up. The request may be lost or refused, and hosts cannot
// notice that nobody hears them: so it is repeated until the voice is open.
void ZRDatingProcess::EnsureHostVoiceOpen()
{
    if (!m_avSession || m_avSession->GetState() != ZRRoomAVSession::Up)
        return;
    const auto seat = m_datingList->GetHostSeat();
    if (!seat || !ZRUtil::Kernel::IsSelfUser(seat->GetUser()))
        return;
    const auto audio = seat->GetAudioLogic();
    const auto action = GetHostAction();
    if (!audio || !action || audio->IsMultiTypeStateOn(AudioState::VoiceOpen))
        return;
    m_voiceEvents.SetEvtSrc(audio, true);
    action->OpenVoice(seat, nullptr);
    m_openVoiceAgain.SetTimeout(uint64_t(m_voicePatience.Wait()));
}

// A voice that is closed after this was closed on purpose, and stays so.
void ZRDatingProcess::OnHostVoiceOpen()
{
    m_openVoiceAgain.Erase();
    m_voicePatience.Reset();
}
