#pragma once

#include "ZRMain_old/App/Include/IZRPlugin.h"

// A page in a window like those that the server opens for its activities. It is not modal.
struct ZRActivityPage
{
    std::string id; // one window for each
    std::u16string title;
    std::u16string url;
    int32_t width;
    int32_t height;
};

namespace ZRUtil
{
// In the room of that plugin; nothing happens where there are no activity layers.
void OpenActivityWindow(IZRPlugin* plugin, const ZRActivityPage& page);
} // namespace ZRUtil
