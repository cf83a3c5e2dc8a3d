#pragma once

#include "ZRMain_old/App/Ctrl/ZRHallWatch.h"
#include "ZRMain_old/App/Ctrl/ZRWindowHolder.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityWindow.h"

// The activity windows, one for each id. One of them at most is modal, and the room is shaded while that is
// seen.
class ZRActivityWindowManager : public ComClass<IUnknown>
{
public:
    static constexpr GUID clsid = "{FDAA34FD-5824-4600-8842-7EF000A66ED1}"_guid;

    void Init(IZRPlugin* plugin);
    // The window of a known id stays as it was built, and is shown again.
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
