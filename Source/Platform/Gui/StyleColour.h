#pragma once

#include "Platform/Com/Types.h"

namespace Util::QV
{
// A colour of the style files, 0xAARRGGBB, for what is painted by hand. An unknown name gives black.
uint32_t StyleColour(std::u16string_view name);
} // namespace Util::QV
