#pragma once

#include "ZRMain_old/App/Ctrl/WebView/ZRSignedInPage.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityConfig.h"

// A page in the right panel, which can hide, show and close itself. It is loaded even while it is hidden.
class ZREmbedWindowCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{4A6BA0AB-C8A7-466F-8806-D09E24092E4A}"_guid;

    // False, with nothing left in the stack, when it cannot be built.
    bool Init(IZRPlugin* plugin, IQVElement* stack, const ZREmbedWindowInfo& info);

private:
    ZRSignedInPage m_page;
};
