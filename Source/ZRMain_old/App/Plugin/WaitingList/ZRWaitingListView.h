#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/IQVListView.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRWaitingList.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// The men or the women who wait, in their order; a tip when there are none.
class ZRWaitingListView : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{0367291A-57CC-4961-B0AB-5C22A94C64DC}"_guid;

    ZRWaitingListView();

    // Before Create.
    void Init(IZRPlugin* plugin, ZRWaitingType side);
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    // Shows who waits now, and whether the signed-in user may bring them up.
    void Update();

private:
    void AddRow(IQVFrame* frame);
    void ShowRow(IQVFrame* frame, size_t row);
    void ShowBlankTip();

    WeakPtr<IZRPlugin> m_plugin;
    ZRWaitingType m_side = ZRWaitingType::Male;
    std::vector<ComPtr<IZRUser>> m_users;
    bool m_canBringUp = false;

    ComPtr<IQVListView> m_list;
    SinkPtr<IQVListViewSink> m_rows;
    EventSink<IZRUserEvt> m_selfEvents;
};
