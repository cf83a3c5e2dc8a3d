#pragma once

#include "Platform/Com/Event.h"

struct IKZZRUinGetterSink final : EventSet<IKZZRUinGetterSink>
{
    static constexpr GUID iid = "{1B1C9F52-6A0E-4D57-8A3B-90D2C5E7F614}"_guid;

    // uid, account number
    Event<uint64_t, uint32_t> OnUinReadyNotify;
};

// Finds the account numbers of users, a service.
struct IZRUinGetter : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{65AE2A37-9D0F-493F-9600-F9FAB89E2871}"_guid;

    // Returns the number if it is known. Else returns 0, and the sink hears the number when the server has
    // answered; after a failure the sink hears nothing.
    virtual uint32_t GetUin(uint64_t uid, IKZZRUinGetterSink* sink) = 0;
    virtual void CancelGetUin(IKZZRUinGetterSink* sink) = 0;
    // The sink has asked for the uid, and the lookup has neither succeeded nor timed out.
    virtual bool IsWaiting(uint64_t uid, IKZZRUinGetterSink* sink) = 0;
};
