#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/IQVMenu.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"
#include "ZRMain_old/App/Plugin/VipSeats/Audio/ZRAudioVolumeCtrlLogic.h"
#include "ZRMain_old/App/ZRAppUtil.h"

// The audio bar: the own microphone, the room's sound, the host's music, and the settings.
class ZRMyAudioCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{8D5F3B62-71C4-4E0A-B9D7-2A6C4E18F953}"_guid;

    ZRMyAudioCtrl();

    // To be called before Create.
    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

protected:
    void OnDestroy() override;

private:
    void ShowStates();
    void OnHostChange();

    void OnAccompanyClick();
    void OnAccompanyDropDown();
    void OnMusicPlayerMenuItem(std::u16string_view name);
    bool IsAccompanyAllowed() const;
    bool IsAccompanying() const;
    // False without a player.
    bool StartAccompany();
    void EndAccompany();

    void OnAudioSettingClick();
    uint64_t GetRoomId() const { return ZRAppUtil::GetRoomId(m_plugin.Lock()); }

    WeakPtr<IZRPlugin> m_plugin;
    // The host program may lack either.
    ComPtr<IMicAudioLogic> m_microphone;
    ComPtr<IAudioPlayerLogic> m_playback;
    ZRAudioVolumeCtrlLogic m_microphoneButton;
    ZRAudioVolumeCtrlLogic m_playbackButton;
    ComPtr<IQVMenu> m_menu;
    EventSink<IAudioLogicEvt> m_audioEvents;
    EventSink<IZRSeatEvt> m_hostSeatEvents;
};
