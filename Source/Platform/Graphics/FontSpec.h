#pragma once

#include <cstdint>
#include <string>

struct FontSpec
{
    // Where this font is not installed, or lacks a character, the font of the room stands in.
    std::u16string face;
    int32_t pixels = 12;
    bool isBold = false;
    bool isItalic = false;
    bool isUnderlined = false;
    bool isStruckOut = false;

    bool operator==(const FontSpec&) const = default;
};
