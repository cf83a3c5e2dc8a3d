#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRWaitingList.h"
#include "ZRMain_old/App/Ctrl/ZRRowList.h"
#include "ZRMain_old/App/Plugin/WaitingList/ZRWaitingListItem.h"

// The men or the women who wait, in their order; a tip when there are none.
class ZRWaitingListView : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{0367291A-57CC-4961-B0AB-5C22A94C64DC}"_guid;

    ZRWaitingListView();

    // To be called before Create.
    void Init(IZRPlugin* plugin, ZRWaitingType side);
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    // Shows who waits now, and whether the signed-in user may bring them up.
    void Update();

private:
    void ShowBlankTip();

    WeakPtr<IZRPlugin> m_plugin;
    ZRWaitingType m_side = ZRWaitingType::Male;
    bool m_canBringUp = false;

    ZRRowList<ComPtr<IZRUser>, ZRWaitingListItem> m_users;
    EventSink<IZRUserEvt> m_selfEvents;
};
