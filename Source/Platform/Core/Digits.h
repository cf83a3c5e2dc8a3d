#pragma once

#include <cstdint>
#include <string>

namespace Util::Text
{
// "1,234,567"
std::u16string GroupDigits(uint64_t number);
// Two lower-case hexadecimal digits for each byte.
std::u16string ToHex(std::string_view bytes);
} // namespace Util::Text
