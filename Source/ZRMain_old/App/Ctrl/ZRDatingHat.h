#pragma once

#include <cstdint>
#include <string>

// The hat that goes with a guest's level. The level is 100 × big level + small level.
namespace ZRDatingHat
{
// Hats move from this big level on.
inline constexpr uint32_t firstMoving = 4;
inline constexpr uint32_t highest = 11;

// "5", or "3_2" where small levels 1 to 3, 4 to 6 and so on have hats of their own.
std::u16string GetName(uint32_t level);
// Empty where the hat depends on a gender that is not known.
std::u16string GetPicture(uint32_t level, uint32_t gender);
} // namespace ZRDatingHat
