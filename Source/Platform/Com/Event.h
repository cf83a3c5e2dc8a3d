#pragma once

#include "Platform/Com/ComClass.h"
#include "Platform/Com/StableList.h"

#include <concepts>
#include <functional>

// Callbacks between objects: events, replies, pushes, timers.
//
// A set of events is a struct with one slot for each event. The listener owns a SinkPtr of it and fills the
// slots that it needs; the caller holds the set itself, for as long as it likes:
//
//     struct ZRSeatEvt final : EventSet<ZRSeatEvt>
//     {
//         static constexpr GUID iid = "{F75281CB-CBE2-4462-B06C-9D56C67AE1CF}"_guid;
//         Event<IZRSeat*, IZRUser*> OnUserChange;
//     };
//
//     m_seatEvents->OnUserChange = [this](IZRSeat* seat, IZRUser* user) { ShowUser(seat, user); };
//
// A handler returns nothing or an HRESULT. It must capture nothing but its owner: it may live longer than the
// owner, but is not called any more then.
template <class... Arguments>
class Event
{
public:
    // The signature names the event in performance records and in the filter of extensions.
    constexpr Event(const char* signature = "") : m_signature(signature) {}

    template <class Handler>
    requires std::invocable<Handler&, Arguments...> Event& operator=(Handler handler)
    {
        if constexpr (std::same_as<std::invoke_result_t<Handler&, Arguments...>, HRESULT>)
            m_handler = std::move(handler);
        else
            m_handler = [handler = std::move(handler)](Arguments... arguments) mutable
            {
                handler(arguments...);
                return S_OK;
            };
        return *this;
    }
    Event& operator=(std::nullptr_t)
    {
        m_handler = nullptr;
        return *this;
    }

    HRESULT operator()(Arguments... arguments) const
    {
        return m_handler ? m_handler(arguments...) : E_NOTIMPL;
    }
    const char* Signature() const { return m_signature; }

private:
    std::function<HRESULT(Arguments...)> m_handler;
    const char* m_signature;
};

struct Sink : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{E49F08A9-9F0B-4E6C-B1F8-0E0C83F3B001}"_guid;

    bool ownerGone = false;
};

// The base of every set of events.
template <class Events>
using EventSet = ComSelf<Events, Sink>;

// Calls one event of one sink. E_UNEXPECTED means that the sink's owner has gone: drop the sink. E_NOTIMPL
// means that the owner has no handler for the event.
template <class Events, class... Arguments, class... Values>
HRESULT Call(Events* sink, Event<Arguments...> Events::*event, Values&&... values)
{
    return sink->ownerGone ? E_UNEXPECTED : (sink->*event)(values...);
}

// The listener's side of a set of events: a member of the object that handles them.
template <class Events>
class SinkPtr
{
public:
    SinkPtr() = default;
    ~SinkPtr() { m_sink->ownerGone = true; }
    SinkPtr(const SinkPtr&) = delete;
    SinkPtr& operator=(const SinkPtr&) = delete;

    Events* operator->() const { return m_sink; }
    Events* Get() const { return m_sink; }
    operator Events*() const { return m_sink; }

private:
    ComPtr<Events> m_sink = Make<Events>();
};

// The sinks of one set of events, in the order in which they were added. A sink that is added while an event
// is fired does not get that event; one that is removed meanwhile does, if its owner still lives.
template <class Events>
class SinkList
{
public:
    void Add(Events* sink)
    {
        if (!m_sinks.Contains(sink))
            m_sinks.Add(sink);
    }
    void Remove(Events* sink)
    {
        m_sinks.Remove([=](auto& held) { return held.Get() == sink; });
    }

    template <class... Arguments, class... Values>
    void Fire(Event<Arguments...> Events::*event, Values&&... values)
    {
        for (const auto& sink : m_sinks.All())
            if (Call(sink.Get(), event, values...) == E_UNEXPECTED && sink->ownerGone)
                Remove(sink);
    }

private:
    StableList<ComPtr<Events>> m_sinks;
};
