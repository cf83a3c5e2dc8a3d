#pragma once

#include "Platform/Gui/IQVWin.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod/Include/ZR/Core/IZRMessageBoxService.h"
#include "ZRMain_old/App/Plugin/VipSeats/Audio/ZRAudioDeviceSelectorLogic.h"
#include "ZRMain_old/App/Plugin/VipSeats/Audio/ZRAudioVolumeSliderLogic.h"

// Volume and device of the microphone and of the room's sound. Volumes act at once, devices with "confirm".
// The host's service for message boxes shows it.
class ZRMyAudioSettingWnd : public ComSubclass<ControlBase<IQVStandardWin>, IMessagaeBoxBuilder>
{
public:
    static constexpr GUID clsid = "{07939D03-A3C8-47E1-AD3F-08D87F726F09}"_guid;

    // To be called before Create.
    void SetRoomId(uint64_t roomId) { m_roomId = roomId; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    ComPtr<IQVStandardWin> Build() override { return this; }

private:
    struct Section
    {
        ZRAudioVolumeSliderLogic volume;
        ZRAudioDeviceSelectorLogic device;
    };

    void Bind(Section& section, std::u16string_view slider, std::u16string_view list, IAudioLogic* audio);
    void OnConfirm();

    uint64_t m_roomId = 0;
    Section m_microphone;
    Section m_playback;
};
