#pragma once

#include "ZRMain_old/App/Include/IZRPlugin.h"

// A web page in a window like the server's activity windows. The window is not modal.
struct ZRActivityPage
{
    std::string id; // each id has one window
    std::u16string title;
    std::u16string url;
    int32_t width;
    int32_t height;
};

namespace ZRUtil
{
// Opens the window in the plugin's room. Does nothing if that room has no activity layer plugin.
void OpenActivityWindow(IZRPlugin* plugin, const ZRActivityPage& page);
} // namespace ZRUtil
