#pragma once

#include "VUdod/Include/ZR/Core/IZRAVMgr.h"
#include "ZRMain_old/App/Ctrl/FloatingLogic.h"

// A button that switches an audio object on and off, and brings up its volume when the pointer rests on it.
class ZRAudioVolumeCtrlLogic final : public FloatingLogic
{
public:
    ~ZRAudioVolumeCtrlLogic() override;

    // Does nothing when one of them is missing.
    void Init(IQVElement* button, IAudioLogic* audio);

private:
    ComPtr<IQVFrame> CreateFrame() override;
    void ShowFrame(IQVFrame* frame) override;
    void Switch() { m_audio->SetEnabled(!m_audio->IsMultiTypeStateOn(AudioState::On)); }

    ComPtr<IAudioLogic> m_audio;
    QVListener m_listener;
};
