#pragma once

#include "Platform/Core/Timer.h"
#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Ctrls/ControlBase.h"

// The picker for faces: a click sends one and hides the picker. Clicking again too soon shows a countdown.
class ZREmotionFaceCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{63D8CF48-F582-450E-A11D-9A24A81F7418}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void SetRoomId(uint64_t roomId) { m_roomId = roomId; }
    // To be called before the picker is shown. Until the faces are downloaded, there is only a note.
    HRESULT CreateEmotionItem();

protected:
    void OnDestroy() override;

private:
    void OnFaceClick(uint32_t faceId);
    // Milliseconds until the next face may be sent.
    uint64_t GetWait() const;
    void ShowBusy();
    void ShowCountdown();
    void ShowTip(std::u16string_view text);
    void ShowFaces();

    uint64_t m_roomId = 0;
    std::optional<uint64_t> m_lastSend;
    ComPtr<IQVElement> m_scroll;
    ComPtr<IQVElement> m_facePanel;
    ComPtr<IQVElement> m_tipPanel;
    ComPtr<IQVLabel> m_tip;
    CKZTimerCallbackPtr m_countdown{[this](uint32_t) { ShowCountdown(); }};
    CKZTimerCallbackPtr m_busyEnd{[this](uint32_t) { ShowFaces(); }};
};
