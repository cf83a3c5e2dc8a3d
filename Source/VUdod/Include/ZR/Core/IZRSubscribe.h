#pragma once

#include "Platform/Com/Event.h"

struct IZRSubscribe;

struct IZRSubscribeEvt final : EventSet<IZRSubscribeEvt>
{
    static constexpr GUID iid = "{58E1D7B4-0A9C-4F62-BE35-C4D8216F9A07}"_guid;

    // source, the user concerned (0 for the list), result (0: success)
    using Result = Event<IZRSubscribe*, uint64_t, uint32_t>;
    Result OnRequestSubscribeListCallback;
    Result OnRequestSubscriberCountCallback;
    Result OnSubscribeCallback;
    Result OnCancelSubscribeCallback;
    Result OnUpdateCount;
};

// Whom the signed-in user follows: an event source of IZRSubscribeEvt. Each request is answered by its event,
// also when it failed, and the state is current by then.
struct IZRSubscribe : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{36BEAD87-2EE5-4E01-841F-2ED7445E9D91}"_guid;

    virtual void Subscribe(uint64_t uid) = 0;
    virtual void CancelSubscribe(uint64_t uid) = 0;
    virtual void RequestSubscribeList() = 0;
    virtual void RequestSubscriberCount(uint64_t uid) = 0;
    virtual uint64_t GetSubscriberCount(uint64_t uid) = 0;
    virtual bool IsSubscribed(uint64_t uid) = 0;
};
