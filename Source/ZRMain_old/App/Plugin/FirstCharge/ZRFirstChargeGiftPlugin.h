#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/MessageLoop.h"
#include "ZRMain_old/App/Ctrl/ZRHallWatch.h"
#include "ZRMain_old/App/Ctrl/ZRWindowHolder.h"
#include "ZRMain_old/App/Include/IZRFirstChargeGiftPlugin.h"
#include "ZRMain_old/App/Plugin/FirstCharge/ZRFirstChargeGiftWnd.h"
#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"

// The first-charge offer in the room: its entry in the own panel, its window over a shade, and the word on
// how a purchase ended.
class ZRFirstChargeGiftPlugin : public ComClass<IZRPluginImpl<IZRFirstChargeGiftPlugin>>
{
public:
    static constexpr GUID clsid = "{69747E6A-E6EB-48D6-AD08-007CAA4E3F5A}"_guid;

    ZRFirstChargeGiftPlugin();

    void UpdateEntry() override;
    void ShowFirstChargeGift() override { OpenOffer(true); }
    bool ResumeAfterNewbieGuide() override;
    ComPtr<IZRFirstChargeMgr> GetFirstChargeMgr() override;

private:
    void OnInit() override;
    void OnUninit() override;

    void OpenOffer(bool isSeen);
    ComPtr<ZRFirstChargeGiftWnd> BuildWindow();
    void RemoveShades();

    void OnRightGet(bool hasRight);
    void OnChargeRight(bool buy, uint32_t code);
    void OnBought();
    void ShowFailure();

    ComPtr<IQVElement> m_entry;
    ZRWindowHolder<ZRFirstChargeGiftWnd> m_window;
    std::vector<ComPtr<IQVElement>> m_shades;
    ZRHallWatch m_hall;
    bool m_isInHall = false;
    bool m_hasRight = false;
    bool m_waitsForGuide = false;

    QVListener m_listener;
    EventSink<IZRFirstChargeMgrEvt> m_offerEvents;
    AsyncTask::ScopedRunnableMethodFactory<ZRFirstChargeGiftPlugin> m_tasks{this};
};
