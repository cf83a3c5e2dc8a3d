#include "ZRMain_old/App/Plugin/VipSeats/Audio/ZRAudioDeviceSelectorLogic.h"

#include "Platform/Core/Text.h"

ZRAudioDeviceSelectorLogic::ZRAudioDeviceSelectorLogic()
{
    m_audioEvents->DeviceChanged = [this](IAudioLogic*, std::string_view) { RefillDevices(); };
    m_hostEvents->OnStateChange = [this](IZRAVMgr*, int32_t state, int32_t)
    {
        if (state == IZRAVEvt::DevicesChanged)
            RefillDevices();
    };
}

void ZRAudioDeviceSelectorLogic::Init(IQVComboBox* list, IAudioLogic* audio)
{
    if (!list || !audio)
        return;
    m_list = list;
    m_audio = audio;
    m_audioEvents.SetEvtSrc(audio, true);
    RefillDevices();
}

void ZRAudioDeviceSelectorLogic::RefillDevices()
{
    if (!m_list)
        return;
    const std::string current = m_audio->GetCurrentDevice();
    const std::vector<AudioDevice> devices = m_audio->GetDevices();
    m_list->Clear();
    m_list->SetDropHeight(devices.empty() ? 30 : 360);
    for (size_t i = 0; i < devices.size(); ++i)
    {
        m_list->AddItem(devices[i].name, Util::Convert::WSFromUtf8(devices[i].id));
        if (devices[i].id == current)
            m_list->Select(int32_t(i));
    }
}

void ZRAudioDeviceSelectorLogic::ApplySelection()
{
    if (m_list && m_list->GetSelected() >= 0)
        m_audio->SetDevice(Util::Convert::Utf8FromWS(m_list->GetItemData(m_list->GetSelected())));
}
