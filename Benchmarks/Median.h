#pragma once

#include <algorithm>
#include <vector>

// Of at least one value.
inline double Median(std::vector<double> values)
{
    std::ranges::sort(values);
    return values[values.size() / 2];
}
