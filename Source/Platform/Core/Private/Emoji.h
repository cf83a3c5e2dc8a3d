#pragma once

#include "Platform/Com/Types.h"

// Pictures that have no file: the table Resources/Pictures/Emoji.ini names an emoji for each. A path here is
// a plain one, without an alias.
namespace Emoji
{
bool StandsFor(std::u16string_view path);
// What a PNG file there would hold: a square as large as the font has it. Nothing for any other path.
std::optional<std::string> Read(std::u16string_view path);
} // namespace Emoji
