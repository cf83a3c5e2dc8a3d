#pragma once

#include "Platform/Com/Types.h"

#include <concepts>

// Wide text is UTF-16: lengths, limits and positions count its units.
namespace Util::Convert
{
// Over the full length, zeros included. Broken input gives replacement characters, never a failure.
std::u16string WSFromUtf8(std::string_view bytes);
std::string Utf8FromWS(std::u16string_view text);
// Code page 936. A cut at `maxBytes` leaves no half character.
std::u16string WSFromGbk(std::string_view bytes);
std::string GbkFromWS(std::u16string_view text, size_t maxBytes = std::string::npos);
} // namespace Util::Convert

namespace Util::Text
{
// The whole text is a number in range, with an optional sign; else nothing.
template <std::integral T>
std::optional<T> ToNumber(std::u16string_view text);
extern template std::optional<int32_t> ToNumber(std::u16string_view);
extern template std::optional<uint32_t> ToNumber(std::u16string_view);
extern template std::optional<int64_t> ToNumber(std::u16string_view);
extern template std::optional<uint64_t> ToNumber(std::u16string_view);

// The digits that the text starts with, as far as they go; 0 when there are none.
uint64_t LeadingNumber(std::u16string_view text);

template <std::integral T>
std::u16string FromNumber(T number)
{
    const std::string digits = std::to_string(number);
    return {digits.begin(), digits.end()};
}

bool IsSpace(char16_t c);
std::u16string_view TrimLeft(std::u16string_view text);
std::u16string_view TrimRight(std::u16string_view text);
std::u16string_view Trim(std::u16string_view text);
std::u16string ToUpper(std::u16string_view text);
std::u16string ToLower(std::u16string_view text);
bool EqualsNoCase(std::u16string_view a, std::u16string_view b);
std::u16string ReplaceAll(std::u16string_view text, std::u16string_view what, std::u16string_view with);
} // namespace Util::Text
