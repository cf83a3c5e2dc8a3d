#pragma once

#include "Platform/Com/Unknown.h"

struct IQVWin;
struct IZRMainWnd;

// What the host hands to a session, and the session to every plugin.
struct IZRAppContext : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{B72D4E0F-5C81-4936-A0FB-8D3E7C1A6F25}"_guid;

    virtual void SetMainWnd(IZRMainWnd* window) = 0;
    // The host's window, which holds the room's; null without one.
    virtual ComPtr<IQVWin> GetWindow() = 0;
};
