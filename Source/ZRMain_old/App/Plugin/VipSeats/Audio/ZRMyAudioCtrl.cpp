#include "ZRMain_old/App/Plugin/VipSeats/Audio/ZRMyAudioCtrl.h"

#include "Platform/Core/StringTable.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/Plugin/VipSeats/Audio/MusicPlayerMgr.h"
#include "ZRMain_old/App/Plugin/VipSeats/Audio/ZRMyAudioSettingWnd.h"
#include "ZRMain_old/App/ZRAppUtil.h"

namespace
{
bool IsOn(IAudioLogic* audio, uint32_t state) { return audio && audio->IsMultiTypeStateOn(state); }
} // namespace

ZRMyAudioCtrl::ZRMyAudioCtrl()
{
    m_audioEvents->OnMultiTypeStateChange = [this](IAudioLogic*, uint32_t state, int32_t, int32_t)
    {
        if (state != AudioState::Speaking)
            ShowStates();
    };
    m_hostSeatEvents->OnUserChange = [this](IZRSeat*, IZRUser*) { OnHostChange(); };
}

HRESULT ZRMyAudioCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:VipSeats.xml|MyAudioCtrl", parent)))
        return E_FAIL;
    m_microphone = ZRUtil::AV::GetMicAudioLogic(GetRoomId());
    m_playback = ZRUtil::AV::GetAudioPlayerLogic(GetRoomId());
    m_microphoneButton.Init(Find(u"myMic"), m_microphone);
    m_playbackButton.Init(Find(u"myAudioPlayer"), m_playback);
    On(Find(u"myAccompany"), QVEvent::MainClick, [this] { OnAccompanyClick(); });
    On(Find(u"myAccompany"), QVEvent::DropDownClick, [this] { OnAccompanyDropDown(); });
    On(Find(u"myAudioSetting"), QVEvent::Click, [this] { OnAudioSettingClick(); });

    m_audioEvents.AddEvtSrc(m_microphone, 0);
    m_audioEvents.AddEvtSrc(m_playback, 1);
    const auto room = ZRAppUtil::GetRoom(m_plugin.Lock());
    const auto seats = room ? room->GetDatingList() : nullptr;
    m_hostSeatEvents.SetEvtSrc(seats ? seats->GetHostSeat() : nullptr);
    ShowStates();
    OnHostChange();
    return S_OK;
}

void ZRMyAudioCtrl::OnDestroy()
{
    m_audioEvents.RemoveAllEvtSrc();
    m_hostSeatEvents.RemoveAllEvtSrc();
    EndAccompany();
}

void ZRMyAudioCtrl::ShowStates()
{
    if (const auto button = Find<IQVButton>(u"myMic"))
    {
        const bool isThere = IsOn(m_microphone, AudioState::MicPresent);
        button->SetTooltip(KZLoadString(isThere ? u"Mic" : u"NoMic"));
        button->SetPicture(!isThere                             ? u"platformres:VipSeats/mic_invalid.svg"
                           : IsOn(m_microphone, AudioState::On) ? u"platformres:VipSeats/mic_normal.svg"
                                                                : u"platformres:VipSeats/mic_shut_down.svg");
    }
    if (const auto button = Find<IQVButton>(u"myAudioPlayer"))
        button->SetPicture(IsOn(m_playback, AudioState::On)
                               ? u"platformres:VipSeats/audio_player_normal.svg"
                               : u"platformres:VipSeats/audio_player_shut_down.svg");
    if (const auto button = Find(u"myAccompany"))
        button->SetStyle(IsAccompanying() ? u"ZR_Acompany_Open_ComboButton"
                                          : u"ZR_Acompany_ShutDown_ComboButton");
}

void ZRMyAudioCtrl::OnHostChange()
{
    const bool isHost = m_microphone && ZRUtil::Kernel::IsSelfHost(ZRAppUtil::GetRoom(m_plugin.Lock()));
    if (!isHost)
        EndAccompany();
    if (const auto button = Find(u"myAccompany"))
        button->SetHidden(!isHost);
}

void ZRMyAudioCtrl::OnAccompanyClick()
{
    if (!IsAccompanyAllowed())
        ZRUtil::ShowPrompt(ZRAppUtil::GetMainWnd(m_plugin.Lock()), u"OnlyHostAllowAccompany");
    else if (IsAccompanying())
        EndAccompany();
    else if (!StartAccompany())
        ZRUtil::ShowPrompt(ZRAppUtil::GetMainWnd(m_plugin.Lock()), u"NoMusicPlayer");
}

void ZRMyAudioCtrl::OnAccompanyDropDown()
{
    m_menu = Make<IQVMenu>();
    m_menu->SetName(u"AccompanyDropMenu");
    m_menu->SetStyle(u"ZR_MusicPlayer_Menu");
    const std::u16string chosen = MusicPlayerMgr::GetSelectedPlayer();
    const auto players = MusicPlayerMgr::GetInstalledPlayers();
    // An empty menu cannot be seen, and the arrow would seem broken.
    if (players.empty())
        m_menu->AddItem(u"NoMusicPlayer", KZLoadString(u"NoMusicPlayer"))->SetEnabled(false);
    for (const MusicPlayerInfo& player : players)
    {
        const auto item = m_menu->AddItem(player.name, KZLoadString(player.name));
        item->SetStyle(u"ZR_MusicPlayer_MenuItem");
        item->SetTicked(player.name == chosen);
    }
    On(m_menu, QVEvent::Click, [this](IKZData* data) { OnMusicPlayerMenuItem(data->GetText("name")); });
    const RECT button = Find(u"myAccompany")->GetScreenRect();
    m_menu->Popup({button.left, button.bottom}, this);
}

// The chosen player takes over from one that plays.
void ZRMyAudioCtrl::OnMusicPlayerMenuItem(std::u16string_view name)
{
    MusicPlayerMgr::SelectPlayer(name);
    if (IsAccompanyAllowed())
        StartAccompany();
}

bool ZRMyAudioCtrl::IsAccompanyAllowed() const
{
    return IsAccompanying() || ZRUtil::Kernel::IsSelfHost(ZRAppUtil::GetRoom(m_plugin.Lock()));
}

bool ZRMyAudioCtrl::IsAccompanying() const { return IsOn(m_microphone, AudioState::Accompany); }

bool ZRMyAudioCtrl::StartAccompany()
{
    const std::u16string path = MusicPlayerMgr::GetPlayerPath();
    if (m_microphone && !path.empty())
        m_microphone->SetAccompany(true, path);
    return !path.empty();
}

void ZRMyAudioCtrl::EndAccompany()
{
    if (const auto menu = std::exchange(m_menu, nullptr))
        menu->Destroy();
    if (IsAccompanying())
        m_microphone->SetAccompany(false, {});
}

void ZRMyAudioCtrl::OnAudioSettingClick()
{
    const auto boxes = Util::Core::GetService<IZRMessageBoxService>();
    const auto parent = ZRAppUtil::GetMainWnd(m_plugin.Lock());
    const auto window = Make<ZRMyAudioSettingWnd>();
    window->SetRoomId(GetRoomId());
    if (boxes && SUCCEEDED(window->Create(parent)))
        boxes->Show(parent, window);
}
