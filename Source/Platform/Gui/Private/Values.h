#pragma once

#include "Platform/Core/Geometry.h"
#include "Platform/Core/Text.h"

#include <array>

// Reads the values of attributes.
namespace QVValues
{
// Reads exactly `count` whole numbers, such as "12,4"; nothing for any other text. "*" gives `missing`.
template <size_t count>
std::optional<std::array<int32_t, count>> Numbers(std::u16string_view text, int32_t missing = 0)
{
    std::array<int32_t, count> numbers;
    for (size_t i = 0; i < count; ++i)
    {
        const size_t comma = text.find(u',');
        if ((comma == text.npos) != (i + 1 == count))
            return std::nullopt;
        const auto part = Util::Text::Trim(text.substr(0, comma));
        const auto number = part == u"*" ? missing : Util::Text::ToNumber<int32_t>(part);
        if (!number)
            return std::nullopt;
        numbers[i] = *number;
        text.remove_prefix(comma == text.npos ? text.size() : comma + 1);
    }
    return numbers;
}

inline std::optional<int32_t> Number(std::u16string_view text) { return Util::Text::ToNumber<int32_t>(text); }
inline std::optional<bool> Flag(std::u16string_view text)
{
    return text == u"1" ? std::optional(true) : text == u"0" ? std::optional(false) : std::nullopt;
}

// Sets a value if it could be read. The result is that of `SetAttribute`.
template <class Value, class Set>
bool Take(const std::optional<Value>& value, Set set)
{
    if (value)
        set(*value);
    return value.has_value();
}

// Edges and corners, such as "TOPLEFT,RIGHT", as bits of QVNode::Edge. An axis that is not named is centred.
uint8_t Edges(std::u16string_view text);

// "#RRGGBB", "#AARRGGBB", or a name of the style file.
std::optional<uint32_t> Colour(std::u16string_view text);
} // namespace QVValues
