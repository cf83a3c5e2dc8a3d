#include "ZRMain_old/App/Plugin/VipSeats/Audio/ZRAudioVolumeSliderLogic.h"

void ZRAudioVolumeSliderLogic::Init(IQVSlider* slider)
{
    m_slider = slider;
    m_listener.On(slider, QVEvent::SliderMove,
                  [this]
                  {
                      if (m_audio)
                          m_audio->SetVolume(m_slider->GetValue());
                  });
}

void ZRAudioVolumeSliderLogic::SetAudioLogic(IAudioLogic* audio)
{
    m_audio = audio;
    if (m_slider && audio)
        m_slider->SetValue(audio->GetVolume());
}
