#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/IQVWin.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Include/IZRFirstChargeMgr.h"
#include "ZRMain_old/App/Include/IZRGift.h"

// Presents the first-charge pack and takes the user's decision. Each of its buttons closes it.
class ZRFirstChargeGiftWnd : public ControlBase<IQVPopupWin>
{
public:
    static constexpr GUID clsid = "{7E40B000-13B1-4A73-B47D-9395EDF1C88A}"_guid;

    HRESULT Create(IQVElement* owner, IKZData* data = nullptr) override;

private:
    void ShowPrice();
    void Decide(void (IZRFirstChargeMgr::*decision)());

    EventSink<IZRGiftEvt> m_giftEvents;
};
