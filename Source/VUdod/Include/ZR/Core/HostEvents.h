#pragma once

#include "Platform/Com/Event.h"
#include "Platform/Core/Data.h"

// What the host tells every extension that is registered under the event's id.

struct IZRSvrPush final : EventSet<IZRSvrPush>
{
    static constexpr GUID iid = "{E0443F0E-33DD-4BFD-A2A8-2BA4754AE66E}"_guid;

    // body, push number
    Event<IKZBuffer*, uint32_t> OnSvrPush{"OnSvrPush (body, pushId)"};
    Event<void*> OnNewIMMessage{"OnNewIMMessage (message)"};
};

struct IZRLoginEvt final : EventSet<IZRLoginEvt>
{
    static constexpr GUID iid = "{DD51C9D4-F931-453C-AC24-684B8F60E253}"_guid;

    Event<> OnLoginOK{"OnLoginOK ()"};
    Event<> OnLoginFailed{"OnLoginFailed ()"};
    Event<> OnPreLogout{"OnPreLogout ()"};
    Event<> OnLogout{"OnLogout ()"};
    Event<> OnKickOff{"OnKickOff ()"};
    Event<> OnSameOpenIdExist{"OnSameOpenIdExist ()"};
};

struct IProcessExitEvt final : EventSet<IProcessExitEvt>
{
    static constexpr GUID iid = "{4AE18658-57BA-4209-A22F-5C8A423A7DB9}"_guid;

    Event<> OnExit{"OnExit ()"};
};
