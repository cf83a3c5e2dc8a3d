#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/Wait.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRWaitingList.h"
#include "ZRMain_old/App/Include/IZRDatingProcess.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// The seat area of the room window: the host's seat, the two rows of guests, and the buttons with which
// somebody takes the host's seat ("hostInOut") and the host leads the date on ("datingStage").
class ZRVipZoneCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{E46C24EE-373D-4D63-A297-2BF2A3731287}"_guid;

    ZRVipZoneCtrl();

    // To be called before Create.
    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

private:
    void CreateSeatRow(ZRSeatType type, std::u16string_view rowName);

    void InitButtons();
    void UpdateButtons();
    void OnHostInOutClick();
    void OnDatingStageClick();
    bool ConfirmEndOfSelfIntro();
    void OnActionResult(uint32_t code);

    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<IZRDatingProcess> m_process;
    ComPtr<IZRDatingList> m_seats;
    // Null for those who may not lead a date.
    ComPtr<IQVButton> m_hostInOut;
    ComPtr<IQVButton> m_datingStage;
    std::shared_ptr<void> m_asking; // both buttons wait for the answer to either

    EventSink<IZRDatingProcessEvt> m_processEvents;
    EventSink<IZRWaitingListEvt> m_waitingEvents;
    SinkPtr<IZRActionEvt> m_actionEvents;
};
