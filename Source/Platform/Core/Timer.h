#pragma once

#include "Platform/Com/Event.h"

// The callback of an owner's timers; the id tells them apart.
struct IKZTimerCallback final : EventSet<IKZTimerCallback>
{
    static constexpr GUID iid = "{9D0B6D1E-62E5-4F0C-8B61-5E3C0C2C7A45}"_guid;

    Event<uint32_t> OnTimer;
};

// A timer is the pair of callback and id: setting a running pair restarts it. Ticks come from the loop, never
// inside the call. Every setter answers whether the timer runs.
namespace KZTimer
{
bool SetTimeout(uint64_t milliseconds, IKZTimerCallback* callback, uint32_t id);
bool SetInterval(uint64_t milliseconds, IKZTimerCallback* callback, uint32_t id);
// Id 0 stops every timer of the callback.
void EraseTimerCallback(IKZTimerCallback* callback, uint32_t id);
} // namespace KZTimer

// The timers of one owner; they end with it.
class CKZTimerCallbackPtr
{
public:
    template <class Handler>
    explicit CKZTimerCallbackPtr(Handler onTimer)
    {
        m_callback->OnTimer = std::move(onTimer);
    }
    ~CKZTimerCallbackPtr() { Erase(); }

    bool SetTimeout(uint64_t milliseconds, uint32_t id = 0)
    {
        return KZTimer::SetTimeout(milliseconds, m_callback, id);
    }
    bool SetInterval(uint64_t milliseconds, uint32_t id = 0)
    {
        return KZTimer::SetInterval(milliseconds, m_callback, id);
    }
    void Erase(uint32_t id = 0) { KZTimer::EraseTimerCallback(m_callback, id); }

private:
    SinkPtr<IKZTimerCallback> m_callback;
};
