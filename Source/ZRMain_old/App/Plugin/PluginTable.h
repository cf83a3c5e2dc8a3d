#pragma once

#include "ZRMain_old/App/Include/IZRPlugin.h"

#include <vector>

struct ZRPluginRow
{
    ZRPluginKey key;
    ComPtr<IZRPlugin> (*create)();
    uint32_t delay = 0; // milliseconds after the others
};

template <class Plugin>
ZRPluginRow PluginRow(ZRPluginKey key, uint32_t delay = 0)
{
    return {key, [] { return ComPtr<IZRPlugin>(Make<Plugin>()); }, delay};
}

// The features of the room window, in the order in which they are built.
std::vector<ZRPluginRow> PluginTable();
