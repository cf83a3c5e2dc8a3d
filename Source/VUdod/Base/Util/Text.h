#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace ZRUtil::Text
{
// The pieces between the separators; an empty separator gives the whole text as one piece.
std::vector<std::u16string> Split(std::u16string_view text, std::u16string_view separator,
                                  bool keepEmpty = false);

// A longer text is cut after `longest` units, or before the character that would be halved, and ends in "…".
std::u16string Shorten(std::u16string_view text, size_t longest);

// 1 when the dotted version `a` is the higher one, -1 when it is lower, 0 when they are equal or cannot be
// compared. "1.2.0" is higher than "1.2".
int32_t CompareVersion(std::u16string_view a, std::u16string_view b);
} // namespace ZRUtil::Text

namespace ZRUtil::Url
{
// "a=1&b" gives a → 1, b → empty; the last of equal keys wins. Nothing is decoded.
std::map<std::u16string, std::u16string> ParseQuery(std::u16string_view query);
} // namespace ZRUtil::Url
