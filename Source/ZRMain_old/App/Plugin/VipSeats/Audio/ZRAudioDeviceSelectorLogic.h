#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/IQVComboBox.h"
#include "VUdod/Include/ZR/Core/IZRAVMgr.h"

// A drop-down list of the devices of an audio object, with the one in use selected. When devices come or go,
// a choice that was not applied is lost.
class ZRAudioDeviceSelectorLogic
{
public:
    ZRAudioDeviceSelectorLogic();

    // Does nothing when one of them is missing.
    void Init(IQVComboBox* list, IAudioLogic* audio);
    void ApplySelection();

private:
    void RefillDevices();

    ComPtr<IQVComboBox> m_list;
    ComPtr<IAudioLogic> m_audio;
    EventSink<IAudioLogicEvt> m_audioEvents;
    ExtensionPtr<IZRAVEvt> m_hostEvents;
};
