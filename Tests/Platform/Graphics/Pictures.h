#pragma once

#include "Platform/Graphics/CxImage.h"

#include <algorithm>
#include <string_view>

// A GIF of 2 × 1 pixels: red and transparent for 70 ms, then blue for 120 ms.
inline constexpr std::string_view
    twoFrames("GIF89a\x02\0\x01\0\x81\0\0\xFF\0\0\0\0\xFF\0\0\0\0\0\0"
              "!\xFF\x0BNETSCAPE2.0\x03\x01\0\0\0"
              "!\xF9\x04\x09\x07\0\x03\0,\0\0\0\0\x02\0\x01\0\0\x02\x02\x04W\0"
              "!\xF9\x04\x09\x0C\0\x03\0,\0\0\0\0\x02\0\x01\0\0\x02\x02\x0CS\0;",
              91);

// The two frames again and again, on a ground of this width and height, if one is given.
inline std::string LongGif(size_t frames, uint32_t side = 0)
{
    const size_t first = twoFrames.find("!\xF9");
    std::string gif(twoFrames.substr(0, first));
    if (side)
        gif.replace(6, 4, {char(side), char(side >> 8), char(side), char(side >> 8)});
    for (size_t frame = 0; frame < frames; frame += 2)
        gif += twoFrames.substr(first, twoFrames.size() - first - 1);
    return gif + ";";
}

inline constexpr std::string_view redSquare = "<svg xmlns='http://www.w3.org/2000/svg' width='10' "
                                              "height='10'><rect width='10' height='10' fill='red'/></svg>";

// A square PNG file.
inline std::string PlainPicture(uint32_t colour, int32_t size)
{
    CxImage picture(size, size);
    for (int32_t y = 0; y < size; ++y)
        std::ranges::fill(picture.Row(y), colour);
    return picture.Encode(CxImage::Format::Png);
}
