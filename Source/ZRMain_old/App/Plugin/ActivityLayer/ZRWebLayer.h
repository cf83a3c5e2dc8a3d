#pragma once

#include "ZRMain_old/App/Ctrl/WebView/ZRSignedInPage.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRLayerImpl.h"

// A layer with a see-through web page. The page takes the clicks in its rectangle, and can hide, show and
// close itself.
class ZRWebLayer : public ZRLayerImpl
{
public:
    static constexpr GUID clsid = "{E0A6F2D1-FB93-42D6-A4F7-6F183C6FF307}"_guid;

    bool IsFlash() const override { return false; }

private:
    void CreateContent(IZRPlugin* plugin, IQVFrame* frame) override;
    bool LoadUrl(std::u16string_view address) override;
    bool StopContent() override { return true; }

    WeakPtr<IZRPlugin> m_plugin;
    ZRSignedInPage m_page;
};
