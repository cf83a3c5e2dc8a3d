#pragma once

#include "Platform/Com/Types.h"

#include <vector>

// Files of "key = value" lines under "[section]" lines; a line that starts with ";" or "#" is a remark.
namespace Util::Ini
{
struct Line
{
    size_t number; // from 1
    std::u16string_view section;
    std::u16string_view key; // without a "=", the whole line
    std::optional<std::u16string_view> value;
};
// All lines that are neither empty, nor a remark, nor the name of a section.
std::vector<Line> Lines(std::u16string_view text);

// Called for every line that has a key, in the order of the text. All else is skipped.
using Take =
    std::function<void(std::u16string_view section, std::u16string_view key, std::u16string_view value)>;
void Read(std::u16string_view text, const Take& take);
// The first value of that section and key, without regard to case; nothing when there is none.
std::optional<std::u16string> Find(std::u16string_view text, std::u16string_view section,
                                   std::u16string_view key);
} // namespace Util::Ini

// The number that a value starts with, also a negative one; 0 when it starts with none; `missing` without the
// key or the file. Section and key are found without regard to case.
int32_t GetPrivateProfileIntW(std::u16string_view section, std::u16string_view key, int32_t missing,
                              std::u16string_view path);
