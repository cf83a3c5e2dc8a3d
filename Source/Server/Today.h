#pragma once

#include "Platform/Core/Clock.h"

#include <chrono>

namespace Server
{
// The number of the day, for what may be done once a day. Tomorrow's is one more.
inline int32_t Today()
{
    using namespace std::chrono;
    const Clock::Date date = Clock::Today();
    return int32_t(sys_days(year(date.year) / date.month / date.day).time_since_epoch().count());
}
} // namespace Server
