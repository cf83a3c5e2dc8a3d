#pragma once

#include "Platform/Core/EventSource.h"
#include "ZRMain_old/App/Ctrl/ZRWindowHolder.h"
#include "ZRMain_old/App/Include/IZRChargeActivityMgr.h"
#include "ZRMain_old/App/Plugin/ChargeActivity/ZRChargeActivityWnd.h"
#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"

// While a recharge activity runs, its entrance stands in the middle panel and opens its window.
class ZRChargeActivityPlugin : public ComClass<IZRPluginImpl<>>
{
public:
    static constexpr GUID clsid = "{F7C12CCF-5918-40E7-907D-CB13475554C4}"_guid;

    ZRChargeActivityPlugin();

private:
    void OnInit() override;
    void OnUninit() override;

    void OnChargeActivityInfo(const ZRChargeActivityInfo& info);
    ComPtr<IQVElement> BuildEntrance();
    void PlaceEntrance(IQVElement& entrance);
    void OnEntranceClick();
    ComPtr<ZRChargeActivityWnd> BuildWindow();

    ZRWindowHolder<IQVElement> m_entrance;
    ZRWindowHolder<ZRChargeActivityWnd> m_window;

    QVListener m_listener;
    EventSink<IZRChargeActivityMgrEvt> m_activityEvents;
};
