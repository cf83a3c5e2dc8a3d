#pragma once

#include <cstdint>

// The message view and the rich edit write colours as 0x00BBGGRR; the layer takes 0xAARRGGBB.
using COLORREF = uint32_t;
inline constexpr COLORREF noColour = UINT32_MAX;

// `noColour` becomes a transparent colour.
constexpr uint32_t ToArgb(COLORREF colour)
{
    return colour == noColour
               ? 0
               : 0xFF000000 | (colour & 0xFF) << 16 | (colour & 0xFF00) | (colour >> 16 & 0xFF);
}
