#pragma once

#include "ZRMain_old/App/Plugin/WaitingList/ZRWaitingListCtrl.h"
#include "ZRMain_old/App/Plugin/ZRPanelPlugin.h"

// The waiting lists in the left column of the room window.
class ZRWaitingListPlugin : public ZRPanelPlugin<ZRWaitingListCtrl, ZRRegion::WaitingList>
{
public:
    static constexpr GUID clsid = "{46DBB0DA-6DE6-4FA9-A21D-0F6ED8A23C7D}"_guid;
};
