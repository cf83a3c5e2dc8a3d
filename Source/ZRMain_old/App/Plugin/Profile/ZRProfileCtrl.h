#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/Wait.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRWaitingList.h"
#include "ZRMain_old/App/Ctrl/ZRUserInfoCtrlLogic.h"
#include "ZRMain_old/App/Include/IActivityNewEvent.h"
#include "ZRMain_old/App/Include/IZRDatingProcess.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Plugin/Profile/ZRGuideEntranceLogic.h"
#include "ZRMain_old/App/Plugin/Profile/ZROwnPeerageLogic.h"
#include "ZRMain_old/App/ZRAppUtil.h"

// The signed-in user's own panel: head, name and balance, the way to recharge, and the button that leads onto
// a guest's seat and off it.
class ZRProfileCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{90731F32-3DE1-44DB-80EC-BB36DDCDA698}"_guid;

    ZRProfileCtrl();

    // To be called before Create.
    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

private:
    struct Step;

    // What the button does, by the user's place in the room.
    const Step& GetNextStep() const;
    void UpdateSeatButton();
    void OnSeatButtonClick();
    bool ConfirmLeaving();
    void OnActionResult(int32_t action, uint32_t code);

    void BindBalance();
    void ShowCurrency();
    void OnFinanceChange(uint32_t balance);
    void OnBuyFinanceClick();

    ComPtr<IZRRoom> GetRoom() const { return ZRAppUtil::GetRoom(m_plugin.Lock()); }

    WeakPtr<IZRPlugin> m_plugin;
    ZROwnPeerageLogic m_peerage;
    ZRGuideEntranceLogic m_guide;
    ZRUserInfoCtrlLogic m_userInfo;
    ComPtr<IQVButton> m_seatButton;
    std::shared_ptr<void> m_asking;
    // True once an activity layer has announced a recharge activity. From then on, the recharge button opens
    // that activity.
    bool m_hasRechargeActivity = false;

    EventSink<IZRWaitingListEvt> m_waitingEvents;
    EventSink<IZRDatingProcessEvt> m_processEvents;
    SinkPtr<IZRActionEvt> m_actionEvents;
    EventSink<IZRGiftEvt> m_giftEvents;
    ExtensionPtr<IActivityNewEvent> m_activityEvents;
};
