#include "ZRMain_old/App/Plugin/VipSeats/ZRAudioStateLogic.h"

#include "Platform/Core/Log.h"
#include "Platform/Gui/StandFor.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/Include/IZRDatingProcess.h"
#include "ZRMain_old/App/ZRAppUtil.h"

ZRAudioStateLogic::ZRAudioStateLogic()
{
    m_seatEvents->OnUserChange = [this](IZRSeat*, IZRUser*) { OnUserChange(); };
    // The gender, which colours the marks, may come late.
    m_userEvents->OnUserInfoChanged = [this](IZRUser*) { ShowVoice(); };
    m_audioEvents->OnMultiTypeStateChange = [this](IAudioLogic*, uint32_t state, int32_t, int32_t)
    { OnStateChange(state); };
    m_actionEvents->OnActionResult = [this](IZRAction*, int32_t id, uint32_t code, std::u16string_view)
    {
        if (id == IZRHostAction::OpenVoiceId && code == ErrorCode::TooManyMicOn)
            ZRUtil::ShowPrompt(ZRAppUtil::GetMainWnd(m_plugin.Lock()), u"TooManyMicOn");
    };
}

void ZRAudioStateLogic::Init(IQVElement* control, IZRPlugin* plugin, IZRSeat* seat)
{
    m_plugin = plugin;
    m_seat = seat;
    const auto room = ZRAppUtil::GetRoom(plugin);
    const auto seats = room ? room->GetDatingList() : nullptr;
    m_hostSeat = seats ? seats->GetHostSeat() : nullptr;

    m_mark = control->FindByName<IQVImage>(u"micAuth");
    m_switch = control->FindByName<IQVButton>(u"micLocker");
    if (m_switch)
        m_listener.On(m_switch, QVEvent::Click, [this] { SwitchVoice(); });
    m_hasWaves = m_waves.Init(control);

    m_seatEvents.RemoveAllEvtSrc();
    m_seatEvents.AddEvtSrc(m_seat, 0);
    if (m_hostSeat != m_seat)
        m_seatEvents.AddEvtSrc(m_hostSeat, 1);
    OnUserChange();
}

void ZRAudioStateLogic::OnUserChange()
{
    m_userEvents.SetEvtSrc(m_seat->GetUser(), true);
    m_audioEvents.SetEvtSrc(m_seat->GetAudioLogic(), true);
    ShowVoice();
    ShowSpeaking();
}

void ZRAudioStateLogic::OnStateChange(uint32_t state)
{
    if (state == AudioState::VoiceOpen)
    {
        ShowVoice();
        ShowSpeaking();
        if (IsVoiceOpen())
            m_waves.StartSingle();
    }
    else if (state == AudioState::Speaking)
        ShowSpeaking();
}

void ZRAudioStateLogic::ShowVoice()
{
    const auto user = m_seat->GetUser();
    const uint32_t gender = user ? user->GetGender() : ZRGender::Unknown;
    const ZRSeatType type = m_seat->GetSeatType();
    const bool isHostSeat = type == ZRSeatType::Host;
    const bool isWoman =
        type == ZRSeatType::Female || gender == ZRGender::Female || (isHostSeat && gender != ZRGender::Male);
    const bool isOpen = IsVoiceOpen();

    m_waves.SetGender(isHostSeat ? gender : uint32_t(type));
    if (m_mark)
    {
        m_mark->SetHidden(!isOpen);
        m_mark->SetPicture(isWoman ? u"platformres:VipSeats/mic_auth_female.svg"
                                   : u"platformres:VipSeats/mic_auth_male.svg");
    }
    if (m_switch)
    {
        const bool isHost = m_hostSeat && ZRUtil::Kernel::IsSelfUser(m_hostSeat->GetUser());
        m_switch->SetHidden(!isHost || !Query<IUserAudioLogic>(m_seat->GetAudioLogic()));
        StandFor(m_switch, isOpen);
        m_switch->SetPicture(isOpen ? u"platformres:VipSeats/vip_mic_unlocked.svg"
                                    : u"platformres:VipSeats/vip_mic_locked.svg");
    }
}

void ZRAudioStateLogic::ShowSpeaking()
{
    if (!m_hasWaves)
        return;
    const bool isHeard = IsVoiceOpen() && m_seat->GetAudioLogic()->IsMultiTypeStateOn(AudioState::Speaking);
    Util::Log::Write(Util::Log::Information, u"ZRApp|ZRMicLogic", u"%s", isHeard ? u"Breathe" : u"Stop");
    if (isHeard)
        m_waves.Breathe();
    else
        m_waves.Stop();
}

void ZRAudioStateLogic::SwitchVoice()
{
    const auto process = ZRAppUtil::GetDatingProcess(m_plugin.Lock());
    const auto action = process ? process->GetHostAction() : nullptr;
    if (!action)
        return;
    if (IsVoiceOpen())
        action->CloseVoice(m_seat, m_actionEvents);
    else
        action->OpenVoice(m_seat, m_actionEvents);
}

bool ZRAudioStateLogic::IsVoiceOpen() const
{
    const auto audio = m_seat->GetAudioLogic();
    return audio && audio->IsMultiTypeStateOn(AudioState::VoiceOpen);
}
