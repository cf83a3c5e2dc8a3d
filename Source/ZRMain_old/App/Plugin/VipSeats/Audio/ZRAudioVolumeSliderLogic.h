#pragma once

#include "Platform/Gui/IQVSlider.h"
#include "Platform/Gui/Listener.h"
#include "VUdod/Include/ZR/Core/IZRAVMgr.h"

// A slider that shows the volume of an audio object, and sets it while it is moved.
class ZRAudioVolumeSliderLogic
{
public:
    // Either may be null.
    void Init(IQVSlider* slider);
    void SetAudioLogic(IAudioLogic* audio);

private:
    ComPtr<IQVSlider> m_slider;
    ComPtr<IAudioLogic> m_audio;
    QVListener m_listener;
};
