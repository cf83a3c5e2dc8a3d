#pragma once

#include "ZRMain_old/App/Ctrl/WebView/ZRPageWindow.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityConfig.h"

// A window with a title and a page, which can drag, hide, show and close it.
class ZRActivityWindow : public ZRPageWindow
{
public:
    static constexpr GUID clsid = "{51084890-30E8-441B-B803-1A0790715ACA}"_guid;

    // Not shown yet. False, and the window is destroyed, when it cannot be built.
    bool InitWindow(IZRPlugin* plugin, IQVWin* owner, const ZRActivityWindowInfo& info);
    bool ClosesWithHall() const { return m_closesWithHall; }

private:
    bool m_closesWithHall = false;
};
