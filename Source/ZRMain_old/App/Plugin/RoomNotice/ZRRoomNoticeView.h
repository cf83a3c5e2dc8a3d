#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomNotice.h"

// Shows the notice to those who may only read it, or says that there is none.
class ZRRoomNoticeView : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{E83839D4-7D1C-4273-96F4-9210FB3074E8}"_guid;

    // To be called before Create.
    void SetRoomNotice(IZRRoomNotice* notice) { m_notice = notice; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

private:
    void OnDestroy() override { m_noticeEvents.ResetEvtSrc(); }

    void ShowNotice();

    ComPtr<IZRRoomNotice> m_notice;
    EventSink<IZRRoomNoticeEvt> m_noticeEvents;
};
