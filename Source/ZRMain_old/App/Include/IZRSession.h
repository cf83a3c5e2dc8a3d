#pragma once

#include "Platform/Core/Data.h"

struct IQVWin;
struct IZRAppContext;
struct IZRMainWnd;
struct IZRPluginCenter;
struct IZRRoom;

// One room window, as the host opens and closes it. The outcome of each start goes to the host's shell.
struct IZRSession : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{B6F74217-250B-405D-939A-C242A11E3EBE}"_guid;

    // Before every start: Stop lets go of it.
    virtual void SetParentElement(IZRAppContext* context) = 0;
    // E_FAIL while the session enters or is in a room. The host's window holds that of the room.
    virtual HRESULT Start(uint64_t showNo, IQVWin* hostWindow, IKZData* startValues) = 0;
    // E_FAIL while it stops.
    virtual HRESULT Stop() = 0;

    // Null while there is none.
    virtual ComPtr<IZRRoom> GetRoom() = 0;
    virtual ComPtr<IZRMainWnd> GetMainWnd() = 0;
    virtual ComPtr<IZRPluginCenter> GetPluginCenter() = 0;
};

struct IZRSessionOld : IZRSession
{
    using Base = IZRSession;
    static constexpr GUID iid = "{90A72CC9-C521-4C85-B4A0-1C2D99897006}"_guid;
};
