#pragma once

#include "Platform/Com/Event.h"

struct IZRKeyMgrEvt final : EventSet<IZRKeyMgrEvt>
{
    static constexpr GUID iid = "{DCFA0284-36FB-42EE-B566-A5D80A660F33}"_guid;

    // account number, session key, error code (0: the key is good)
    Event<uint64_t, std::u16string_view, uint32_t> OnSKeyCallback{"OnSKeyCallback (uin, skey, errorCode)"};
};

// Gives the session key of the signed-in user to web pages and payments: an event source of IZRKeyMgrEvt. The
// key goes to every sink, also to those that did not ask, and it reaches no log.
struct IZRKeyMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{7D1E5B93-2F6A-4C08-A5B7-9E4C3D2F1A06}"_guid;

    virtual void RequestSKey() = 0;
};
