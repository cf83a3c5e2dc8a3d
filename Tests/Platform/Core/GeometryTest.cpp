#include "Platform/Core/Geometry.h"

#include <gtest/gtest.h>

TEST(Geometry, ScalesToTheNearestPixel)
{
    EXPECT_EQ(MulDiv(1, 144, 96), 2);
    EXPECT_EQ(MulDiv(-1, 144, 96), -2);
    EXPECT_EQ(MulDiv(1, 120, 96), 1);
    EXPECT_EQ(MulDiv(2'000'000'000, 96, 192), 1'000'000'000);
    EXPECT_EQ(MulDiv(1, -3, -2), 2);
    EXPECT_EQ(MulDiv(5, 5, 0), -1);
}
