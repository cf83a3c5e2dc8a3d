#pragma once

#include "Platform/Com/Unknown.h"

#include <string_view>

struct IZRPlugin;

enum class ZRPayPage : int32_t
{
    Default = 0,
    List = 1 // only the price of the first-charge pack, which is bought when the window closes
};

// The window in which users recharge, a service.
struct IZRPayWindowMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{1510771D-1157-43BD-8C8F-1B6543396B03}"_guid;

    // The query is appended to the page's address. A window that is open comes forward with the new page.
    virtual void ShowPayWindow(ZRPayPage page, std::u16string_view query = {}) = 0;
    virtual void ClosePayWindow() = 0;
    // Any plugin of the room over which the window opens, and with which it goes.
    virtual void SetParentElement(IZRPlugin* plugin) = 0;
};
