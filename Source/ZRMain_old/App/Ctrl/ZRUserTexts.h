#pragma once

#include <cstdint>
#include <string>

struct IZRUser;
enum class ZRUserLevel : uint32_t;

// How people are described.
namespace ZRUserTexts
{
// While a profile is on its way, the user's getters give nothing. That is not what should be told.
bool IsKnown(IZRUser& user, ZRUserLevel level);
// Who has no nick is called by the uid.
std::u16string GetNickOrDefault(IZRUser& user);
// Without the country when that is China; who names none comes from Mars.
std::u16string GetOrigin(const std::u16string& country, const std::u16string& province,
                         const std::u16string& city);
// Centimetres or kilograms that a person can have.
constexpr bool IsMeasure(unsigned number) { return number >= 1 && number <= 250; }
} // namespace ZRUserTexts
