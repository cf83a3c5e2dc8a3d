#pragma once

#include "ZRMain_old/App/Include/IZRPayWindowMgr.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftCtrl.h"
#include "ZRMain_old/App/Plugin/ZRPanelPlugin.h"

// The strip of gifts under the seats. This plugin also tells the pay window over which room to open.
class ZRGiftPlugin : public ZRPanelPlugin<ZRGiftCtrl, ZRRegion::Gift>
{
public:
    static constexpr GUID clsid = "{45880243-3B80-481B-A3A5-935B00283EFC}"_guid;

private:
    void OnInit() override
    {
        ZRPanelPlugin::OnInit();
        if (const auto payWindow = Util::Core::GetService<IZRPayWindowMgr>())
            payWindow->SetParentElement(this);
    }
};
