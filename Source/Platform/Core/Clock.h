#pragma once

#include "Platform/Com/Types.h"

// The clock of the process. It feeds the loop, all timers and every time stamp, and a test can drive it.
namespace Clock
{
// Milliseconds since the system started.
uint64_t Now64();
uint32_t GetTickCount();
// Milliseconds since 1970, UTC.
uint64_t UnixMilliseconds();

struct Date
{
    int32_t year;
    int32_t month; // 1 to 12
    int32_t day;
};
struct Time
{
    Date date;
    int32_t hour;
    int32_t minute;
    int32_t second;
};
Time LocalTime(uint64_t unixSeconds);
Date LocalDate(uint64_t unixSeconds);
Date Today();

// After DriveByHand, time stands still until it is advanced. Advance runs all that falls due on the way, in
// order of due time; what is due together runs in the order in which it was set.
void DriveByHand();
void Advance(uint64_t milliseconds);
} // namespace Clock
