#pragma once

#include "Platform/Core/Data.h"

struct IQVWin;
struct IZRAppContext;
struct IZRMainWnd;
struct IZRPluginCenter;
struct IZRRoom;

// Opens and closes a room window for the host. The outcome of each start is reported to the host's shell.
struct IZRSession : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{B6F74217-250B-405D-939A-C242A11E3EBE}"_guid;

    // To be called before every Start, because Stop releases the context.
    virtual void SetParentElement(IZRAppContext* context) = 0;
    // E_FAIL while the session enters or is in a room. The room's window lies in the host's window.
    virtual HRESULT Start(uint64_t showNo, IQVWin* hostWindow, IKZData* startValues) = 0;
    // E_FAIL while the session is stopping already.
    virtual HRESULT Stop() = 0;

    // Null while the session has none.
    virtual ComPtr<IZRRoom> GetRoom() = 0;
    virtual ComPtr<IZRMainWnd> GetMainWnd() = 0;
    virtual ComPtr<IZRPluginCenter> GetPluginCenter() = 0;
};

struct IZRSessionOld : IZRSession
{
    using Base = IZRSession;
    static constexpr GUID iid = "{90A72CC9-C521-4C85-B4A0-1C2D99897006}"_guid;
};
