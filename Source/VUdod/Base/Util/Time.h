#pragma once

#include <cstdint>
#include <string>

namespace ZRUtil::Time
{
// 0 for a month outside 1 to 12.
int32_t DaysInMonth(int32_t year, int32_t month);
} // namespace ZRUtil::Time

namespace ZRUtil::Kernel
{
// The star sign of a date, 1 to 12; 0 for a month outside 1 to 12.
int32_t GetConstellation(int32_t month, int32_t day);
std::u16string GetConstellationText(int32_t sign);
} // namespace ZRUtil::Kernel
