#pragma once

#include <algorithm>
#include <vector>

// The median of one value or more.
inline double Median(std::vector<double> values)
{
    std::ranges::sort(values);
    return values[values.size() / 2];
}
