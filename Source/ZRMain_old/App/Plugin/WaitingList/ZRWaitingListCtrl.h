#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/IQVTabCtrl.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Include/IZRDatingProcess.h"
#include "ZRMain_old/App/Plugin/WaitingList/ZRWaitingListView.h"
#include "ZRMain_old/App/ZRAppUtil.h"

// The users who wait for a guest's seat: a tab with the men and one with the women, each with their number.
class ZRWaitingListCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{48B2A072-6F05-4599-82AD-4A99B8126B0A}"_guid;

    ZRWaitingListCtrl();

    // To be called before Create.
    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

private:
    ComPtr<IQVElement> CreatePage(IQVLabel* tab, IQVElement* parent);
    void SelectOwnTab();
    void ShowCounts();
    void OnWaitingList();
    void UpdatePages();
    void ReportTab();
    ComPtr<IZRRoom> GetRoom() const { return ZRAppUtil::GetRoom(m_plugin.Lock()); }

    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<IQVTabCtrl> m_tabs;
    std::vector<ComPtr<ZRWaitingListView>> m_pages; // only pages that have been shown
    bool m_isSelfWaiting = false;

    SinkPtr<IQVTabPageFactory> m_pageFactory;
    EventSink<IZRUserEvt> m_selfEvents; // until the gender is known
    EventSink<IZRWaitingListEvt> m_waitingEvents;
    EventSink<IZRDatingProcessEvt> m_processEvents;
};
