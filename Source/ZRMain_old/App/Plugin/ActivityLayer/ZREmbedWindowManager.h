#pragma once

#include "ZRMain_old/App/Ctrl/ZRWindowHolder.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZREmbedWindowCtrl.h"

// The pages in the right panel, one for each id, below each other in the order in which they came.
class ZREmbedWindowManager : public ComClass<IUnknown>
{
public:
    static constexpr GUID clsid = "{0170F1D7-7A74-4ED5-BD36-A1E59F6BC6CF}"_guid;

    void Init(IZRPlugin* plugin) { m_plugin = plugin; }
    // The page of a known id stays as it was built, and is only shown or hidden.
    void ShowEmbedWindow(const ZREmbedWindowInfo& info);

private:
    ComPtr<ZREmbedWindowCtrl> Build(const ZREmbedWindowInfo& info);

    WeakPtr<IZRPlugin> m_plugin;
    ZRWindowHolder<ZREmbedWindowCtrl, std::u16string> m_controls;
};
