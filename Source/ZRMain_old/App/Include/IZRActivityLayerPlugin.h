#pragma once

#include "Platform/Gui/IQVElement.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// Windows and layers over the room for activities. Pages among them control each other by name.
struct IZRActivityLayerPlugin : IZRPlugin
{
    using Base = IZRPlugin;
    static constexpr GUID iid = "{E9D98148-A447-47C1-BCBE-67B948FB390A}"_guid;

    // Shows the windows that the configuration, a JSON text, describes.
    virtual void ShowWindows(std::u16string_view configuration) = 0;
    // Unknown names do nothing.
    virtual void ShowLayer(std::u16string_view name, bool show) = 0;
    virtual void DestroyLayer(std::u16string_view name) = 0;
    // The frame in which the layers lie, for elements that have to lie over them; null when it cannot be
    // made.
    virtual ComPtr<IQVFrame> GetContentFrame() = 0;
};
