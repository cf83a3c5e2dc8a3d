#include "Server/Features/Wallet/Wallet.h"

#include "Platform/Core/Clock.h"

#include <algorithm>

namespace Server
{
uint64_t FlowerBed::Time() const
{
    return std::min(m_time + (m_growsSince ? Clock::Now64() - *m_growsSince : 0), most * timeOfOne);
}

void FlowerBed::SetTime(uint64_t milliseconds)
{
    m_time = milliseconds;
    if (m_growsSince)
        m_growsSince = Clock::Now64();
}

void FlowerBed::LetGrow(bool grows)
{
    m_time = Time();
    m_growsSince = grows ? std::optional(Clock::Now64()) : std::nullopt;
}
} // namespace Server
