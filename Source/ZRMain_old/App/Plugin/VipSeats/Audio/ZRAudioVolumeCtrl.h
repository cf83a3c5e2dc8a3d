#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Plugin/VipSeats/Audio/ZRAudioVolumeSliderLogic.h"

struct IZRAudioVolumeCtrl : ComExtension<IZRAudioVolumeCtrl, IQVControl>
{
    static constexpr GUID iid = "{6DAD3557-8190-4B0F-A6C6-B7E32B14FC86}"_guid;

    virtual void SetAudioLogic(IAudioLogic* audio) = 0;
};

// The pop-up with a volume slider; the buttons of the audio bar share one.
class ZRAudioVolumeCtrl : public ControlBase<IZRAudioVolumeCtrl>
{
public:
    static constexpr GUID clsid = "{D694FE44-080B-470C-82D3-38C3D88E8BB5}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* = nullptr) override
    {
        if (FAILED(LoadLayout(u"platformxtml_old:VipSeats.xml|AudioVolumeCtrl", parent)))
            return E_FAIL;
        m_volume.Init(Find<IQVSlider>(u"audioVolume"));
        return S_OK;
    }
    void SetAudioLogic(IAudioLogic* audio) override { m_volume.SetAudioLogic(audio); }

private:
    ZRAudioVolumeSliderLogic m_volume;
};
