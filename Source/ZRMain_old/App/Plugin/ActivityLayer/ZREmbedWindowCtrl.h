#pragma once

#include "ZRMain_old/App/Ctrl/WebView/ZRSignedInPage.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityConfig.h"

// A web page in the right panel. It can hide, show and close itself, and is loaded even while hidden.
class ZREmbedWindowCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{4A6BA0AB-C8A7-466F-8806-D09E24092E4A}"_guid;

    // False if it cannot be built; then nothing is left in the stack.
    bool Init(IZRPlugin* plugin, IQVElement* stack, const ZREmbedWindowInfo& info);

private:
    ZRSignedInPage m_page;
};
