#pragma once

#include "ZRMain_old/App/Plugin/BigScreen/ZRBigScreenCtrl.h"
#include "ZRMain_old/App/Plugin/ZRPanelPlugin.h"

// The big screen above the seats.
class ZRBigScreenPlugin : public ZRPanelPlugin<ZRBigScreenCtrl, ZRRegion::BigScreen>
{
public:
    static constexpr GUID clsid = "{E9B170B7-41BD-47A6-AF79-0EF27BDB9E32}"_guid;
};
