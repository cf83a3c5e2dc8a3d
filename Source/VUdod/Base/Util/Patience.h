#pragma once

#include "Platform/Core/Clock.h"

#include <utility>

// Tells when to repeat a request that has failed: after a second, and then later and later, so that a server
// which refuses for an hour is asked seven times.
class ZRPatience
{
public:
    // Call this after a failure. Gives the milliseconds until it makes sense to ask again. If several
    // requests fail during one pause, only the first failure makes the next pause longer.
    int64_t Wait()
    {
        if (const uint64_t left = Left())
            return int64_t(left);
        const int64_t pause = std::exchange(m_pause, m_pause * 4);
        m_until = Clock::Now64() + uint64_t(pause);
        return pause;
    }
    // The same for requests that are made together, of which the server may always refuse the same ones. A
    // success of the others must not make the pauses short again, so do not call Reset: a calm while does it.
    int64_t WaitUntilCalm()
    {
        constexpr uint64_t calm = 300'000;
        if (IsOverSince(calm))
            Reset();
        return Wait();
    }
    // The milliseconds that are left of the pause.
    uint64_t Left() const
    {
        const uint64_t now = Clock::Now64();
        return m_until > now ? m_until - now : 0;
    }
    // Whether the last pause ended more than so many milliseconds ago.
    bool IsOverSince(uint64_t milliseconds) const { return Clock::Now64() > m_until + milliseconds; }
    // Call this after a success.
    void Reset() { *this = {}; }

private:
    int64_t m_pause = 1000;
    uint64_t m_until = 0;
};
