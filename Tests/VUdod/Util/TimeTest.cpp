#include "VUdod/Base/Util/Time.h"

#include <gtest/gtest.h>

using namespace ZRUtil;

TEST(Calendar, KnowsTheLengthOfMonths)
{
    EXPECT_EQ(Time::DaysInMonth(2000, 2), 29);
    EXPECT_EQ(Time::DaysInMonth(1900, 2), 28);
    EXPECT_EQ(Time::DaysInMonth(2024, 2), 29);
    EXPECT_EQ(Time::DaysInMonth(2023, 4), 30);
    EXPECT_EQ(Time::DaysInMonth(2023, 13), 0);
    EXPECT_EQ(Time::DaysInMonth(2023, 0), 0);
}

TEST(Calendar, KnowsTheStarSigns)
{
    struct
    {
        int month, day, sign;
    } const cases[] = {{1, 19, 12},  {1, 20, 1},   {6, 21, 5}, {6, 22, 6}, {10, 23, 9},
                       {10, 24, 10}, {12, 22, 12}, {2, 31, 2}, {13, 1, 0}};
    for (const auto& [month, day, sign] : cases)
        EXPECT_EQ(Kernel::GetConstellation(month, day), sign) << month << "/" << day;
    EXPECT_EQ(Kernel::GetConstellationText(0), u"");
    EXPECT_NE(Kernel::GetConstellationText(1), u"");
}
