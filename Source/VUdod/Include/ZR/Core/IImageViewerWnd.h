#pragma once

#include "Platform/Gui/IQVWin.h"

// A window that shows the photos of a list large, one at a time.
struct IImageViewerWnd : ComExtension<IImageViewerWnd, IQVPopupWin>
{
    static constexpr GUID iid = "{DEB8DF93-256A-4730-BDB8-536782A607BB}"_guid;
    static constexpr GUID clsid = "{8F39FBAE-CEFB-41B3-999A-C5E057674117}"_guid;

    // The addresses, as texts, and where to begin. The window appears when that photo has come.
    virtual void ShowImages(int32_t index, IKZArray* urls) = 0;
};
