#pragma once

#include "Platform/Core/Clock.h"

#include <string>

// The free flower, earned by time in the room: what the server has said of it, and what has grown since.
class ZRFreeFlower
{
public:
    ZRFreeFlower() = default;
    // The time is in milliseconds, and counts on from now.
    ZRFreeFlower(uint32_t stock, uint64_t onlineTime) : m_stock(stock), m_onlineTime(onlineTime) {}

    // The flowers in stock, and those that have grown.
    uint64_t GetCount() const { return uint64_t(m_stock) + CountGrown(); }
    // True if no more flowers grow until some are given away.
    bool IsFull() const;
    uint32_t GetSecondsToNext() const;
    // The picture shows how far the next flower has grown.
    std::u16string GetPicPath() const;

private:
    uint64_t GetTime() const { return m_onlineTime + Clock::Now64() - m_tick; }
    uint32_t CountGrown() const;

    uint32_t m_stock = 0;
    uint64_t m_onlineTime = 0;
    uint64_t m_tick = Clock::Now64();
};
