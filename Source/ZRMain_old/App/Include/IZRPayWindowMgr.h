#pragma once

#include "Platform/Com/Unknown.h"

#include <string_view>

enum class ZRPayPage : int32_t
{
    Default = 0,
    List = 1
};

// The window in which users recharge, a service.
struct IZRPayWindowMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{1510771D-1157-43BD-8C8F-1B6543396B03}"_guid;

    // The query is appended to the page's address.
    virtual void ShowPayWindow(ZRPayPage page, std::u16string_view query = {}) = 0;
};
