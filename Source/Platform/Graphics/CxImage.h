#pragma once

#include "Platform/Core/Geometry.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

struct PictureFrame;

// A decoded picture, for work on its pixels: cut it, resample it, write it to a file. Colours are 0xAARRGGBB,
// the top row comes first; transparent colours of a palette are transparent pixels here.
class CxImage
{
public:
    // The first numbers are fixed: they name the formats to write.
    enum class Format : uint32_t
    {
        Unknown = 0,
        Bmp = 1,
        Gif = 2,
        Jpeg = 3,
        Png,
        Webp
    };
    enum class Alpha
    {
        None,
        Plain,
        Multiplied // the colours are multiplied by it already
    };

    // Empty: what every failed operation gives.
    CxImage() = default;
    // Opaque black.
    CxImage(int32_t width, int32_t height);

    // The content tells the format.
    static CxImage Decode(std::string_view bytes);
    static CxImage Load(std::u16string_view path);

    bool IsEmpty() const { return m_pixels.empty(); }
    SIZE Size() const { return m_size; }
    // The format that it was decoded from.
    Format GetFormat() const { return m_format; }
    std::span<uint32_t> Row(int32_t y) { return {m_pixels.data() + Offset(y), size_t(m_size.cx)}; }
    std::span<const uint32_t> Row(int32_t y) const
    {
        return {m_pixels.data() + Offset(y), size_t(m_size.cx)};
    }

    Alpha GetAlpha() const { return m_alpha; }
    void SetAlpha(Alpha alpha) { m_alpha = alpha; }

    CxImage Resample(int32_t width, int32_t height) const;
    // The part of the picture that lies in the rectangle.
    CxImage Crop(RECT rect) const;

    // Formats that cannot be written give a PNG. The quality goes up to 100; -1 is the usual one.
    std::string Encode(Format format, int32_t quality = -1) const;
    bool Save(std::u16string_view path, Format format, int32_t quality = -1) const;

private:
    static CxImage FirstOf(const std::vector<PictureFrame>& frames, Format format);
    size_t Offset(int32_t y) const { return size_t(y) * size_t(m_size.cx); }

    std::vector<uint32_t> m_pixels;
    SIZE m_size;
    Alpha m_alpha = Alpha::None;
    Format m_format = Format::Unknown;
};

struct CxFrame
{
    CxImage picture;
    int32_t delay; // in 10 ms
};

namespace CxImageHelper
{
CxImage::Format FindFormat(std::string_view bytes);
// All frames of a GIF; none when it is broken.
std::vector<CxFrame> LoadGif(std::string_view bytes);
} // namespace CxImageHelper
