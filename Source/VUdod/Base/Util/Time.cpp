#include "VUdod/Base/Util/Time.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"

int32_t ZRUtil::Time::DaysInMonth(int32_t year, int32_t month)
{
    constexpr int32_t days[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    if (month < 1 || month > 12)
        return KZAssert(u"0 < month && month <= 12"), 0;
    const bool isLeapYear = (year % 4 == 0 && year % 100 != 0) || year % 400 == 0;
    return days[month - 1] + (month == 2 && isLeapYear);
}

int32_t ZRUtil::Kernel::GetConstellation(int32_t month, int32_t day)
{
    // For each month, the day on which the sign with the month's number begins.
    constexpr int32_t firstDays[] = {20, 19, 21, 20, 21, 22, 23, 23, 23, 24, 23, 22};
    if (month < 1 || month > 12)
        return 0;
    if (day >= firstDays[month - 1])
        return month;
    return month == 1 ? 12 : month - 1;
}

std::u16string ZRUtil::Kernel::GetConstellationText(int32_t sign)
{
    return sign >= 1 && sign <= 12 ? KZLoadString(Format(u"ContactInfo_Constellation_%d", sign))
                                   : std::u16string();
}
