#pragma once

#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftCtrl.h"
#include "ZRMain_old/App/Plugin/ZRPanelPlugin.h"

// The gifts' strip under the seats.
class ZRGiftPlugin : public ZRPanelPlugin<ZRGiftCtrl, ZRRegion::Gift>
{
public:
    static constexpr GUID clsid = "{45880243-3B80-481B-A3A5-935B00283EFC}"_guid;
};
