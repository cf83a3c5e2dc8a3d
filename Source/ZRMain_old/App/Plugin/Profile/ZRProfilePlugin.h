#pragma once

#include "ZRMain_old/App/Plugin/Profile/ZRProfileCtrl.h"
#include "ZRMain_old/App/Plugin/ZRPanelPlugin.h"

// The signed-in user's panel in the left column of the room window.
class ZRProfilePlugin : public ZRPanelPlugin<ZRProfileCtrl, ZRRegion::Profile>
{
public:
    static constexpr GUID clsid = "{B52D2D03-12A0-40A3-BE49-823678E77090}"_guid;
};
