#pragma once

#include "ZRMain_old/App/Plugin/WealthList/ZRWealthListCtrl.h"
#include "ZRMain_old/App/Plugin/ZRPanelPlugin.h"

// The wealth list in the left column of the room window.
class ZRWeathListPlugin : public ZRPanelPlugin<ZRWealthListCtrl, ZRRegion::WealthList>
{
public:
    static constexpr GUID clsid = "{3D1C75EE-A807-40F3-BF2E-B85D828CB43C}"_guid;
};
