#pragma once

#include "ZRMain_old/App/Ctrl/ZRHallWatch.h"
#include "ZRMain_old/App/Ctrl/ZRWindowHolder.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityWindow.h"

// The activity windows, one for each id. At most one is modal; while it is visible, the room is shaded.
class ZRActivityWindowManager : public ComClass<IUnknown>
{
public:
    static constexpr GUID clsid = "{FDAA34FD-5824-4600-8842-7EF000A66ED1}"_guid;

    void Init(IZRPlugin* plugin);
    // A known id opens no second window. Its window is shown again, unless the new one would be modal.
    void ShowActivityWindow(const ZRActivityWindowInfo& info);

private:
    ComPtr<ZRActivityWindow> Open(const ZRActivityWindowInfo& info);
    void ShowModal(const ZRActivityWindowInfo& info);
    void OnModalGone();
    void SetOverlayVisible(bool visible);
    void CloseForHall();

    WeakPtr<IZRPlugin> m_plugin;
    ZRWindowHolder<ZRActivityWindow, std::u16string> m_windows;
    ComPtr<ZRActivityWindow> m_modal;
    ZRHallWatch m_hall;
    QVListener m_listener;
};
