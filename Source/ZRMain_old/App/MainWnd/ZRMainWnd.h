#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Include/IZRMainWnd.h"
#include "ZRMain_old/App/MainWnd/ZRFullScreenAnimations.h"

class ZRMainWnd : public ControlBase<IZRMainWnd>
{
public:
    static constexpr GUID clsid = "{6E56CEF5-B4A0-48B6-A963-39828260468B}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data) override;
    ComPtr<IQVFrame> GetRegion(ZRRegion region) override;
    void SetRoomTitle(std::u16string_view roomName, uint64_t showNo) override;

protected:
    void OnDestroy() override;

private:
    static void OnFeedbackClick();

    ZRFullScreenAnimations m_animations{*this};
};
