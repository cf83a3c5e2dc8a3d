#pragma once

#include "ZRMain_old/App/Ctrl/ZRWindowHolder.h"
#include "ZRMain_old/App/Include/IZRNewbieGuidePlugin.h"
#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"
#include "ZRMain_old/App/Plugin/NewbieGuide/ZRNewbieGuideCtrl.h"

// Shows the guide when the user enters a room for the first time ever, and whenever it is asked to. Until
// then nothing is built.
class ZRNewbieGuidePlugin : public ComClass<IZRPluginImpl<IZRNewbieGuidePlugin>>
{
public:
    static constexpr GUID clsid = "{C412ED0C-0B26-406D-B204-864BD8208770}"_guid;

    void ShowGuide() override;
    bool IsGuideVisible() override;

private:
    void OnInit() override;

    ComPtr<IQVFrame> GetFrame();
    ComPtr<ZRNewbieGuideCtrl> BuildGuide();

    ZRWindowHolder<ZRNewbieGuideCtrl> m_guide;
};
