#include "ZRMain_old/App/Plugin/VipSeats/Audio/ZRMyAudioSettingWnd.h"

#include "VUdod/Base/Util/Core.h"

HRESULT ZRMyAudioSettingWnd::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:VipSeats.xml|AudioSettingWnd", parent)))
        return E_FAIL;
    On(Find(u"confirm"), QVEvent::Click, [this] { OnConfirm(); });
    Bind(m_microphone, u"micVolume", u"micSelector", ZRUtil::AV::GetMicAudioLogic(m_roomId));
    Bind(m_playback, u"audioPlayerVolume", u"audioPlayerSelector", ZRUtil::AV::GetAudioPlayerLogic(m_roomId));
    return S_OK;
}

void ZRMyAudioSettingWnd::Bind(Section& section, std::u16string_view slider, std::u16string_view list,
                               IAudioLogic* audio)
{
    section.volume.Init(Find<IQVSlider>(slider));
    section.volume.SetAudioLogic(audio);
    section.device.Init(Find<IQVComboBox>(list), audio);
}

void ZRMyAudioSettingWnd::OnConfirm()
{
    m_microphone.device.ApplySelection();
    m_playback.device.ApplySelection();
    Close();
}
