#pragma once

#include "Platform/Core/Clock.h"

#include <algorithm>
#include <deque>
#include <optional>

// Keeps the user from flooding the chat. The third message within five seconds still goes out, and then none
// for thirty seconds, in any room.
class ZRFloodGuard
{
public:
    // 0 while a message may go out.
    static uint64_t GetLockedSeconds()
    {
        if (s_lockStart && Clock::Now64() - *s_lockStart >= lockTime)
            s_lockStart.reset();
        return s_lockStart ? std::max<uint64_t>(1, (*s_lockStart + lockTime - Clock::Now64()) / 1000) : 0;
    }

    // True if this message sets the lock.
    bool CountMessage()
    {
        const uint64_t now = Clock::Now64();
        if (m_times.size() == freeMessages && now - m_times.front() < window)
            return s_lockStart = now, true;
        if (m_times.size() == freeMessages)
            m_times.pop_front();
        m_times.push_back(now);
        return false;
    }

    static constexpr uint64_t lockTime = 30'000;

private:
    static constexpr size_t freeMessages = 2;
    static constexpr uint64_t window = 5000;

    static inline std::optional<uint64_t> s_lockStart;
    std::deque<uint64_t> m_times;
};
