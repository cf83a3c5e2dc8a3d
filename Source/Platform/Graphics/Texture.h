#pragma once

#include "Platform/Core/Geometry.h"

#include <memory>
#include <span>

// A picture in memory that can be drawn and whose pixels can be written. The last holder frees it.
struct Texture;
using TexturePtr = std::shared_ptr<Texture>;

// How the pixels of a texture or a canvas show when they are drawn. Without a filter they are opaque.
enum TextureFilter : uint32_t
{
    OwnAlpha = 0x01000000,
    ColourKey = 0x02000000 // plus 0xRRGGBB: that colour is transparent
};

// Transparent black, in pixels; null when that size cannot be made.
TexturePtr CreateTexture(int32_t width, int32_t height);

// Textures of picture files are as dense as the screen; their sizes are units here, whatever the screen.
SIZE GetTextureSize(const TexturePtr& texture);
// A smoothly scaled copy; null when there is nothing to scale.
TexturePtr ResizeTexture(const TexturePtr& texture, int32_t width, int32_t height);
void SetTextureFilter(const TexturePtr& texture, uint32_t filter);

// The pixels of a texture as 0xAARRGGBB, colours multiplied by alpha, top row first.
class TexturePixels
{
public:
    TexturePixels() = default;
    TexturePixels(TexturePtr texture, uint32_t* first, SIZE size)
        : m_texture(std::move(texture)),
          m_first(first),
          m_size(size)
    {
    }

    explicit operator bool() const { return m_first; }
    SIZE Size() const { return m_size; }
    std::span<uint32_t> Row(int32_t y) const
    {
        return {m_first + size_t(y) * size_t(m_size.cx), size_t(m_size.cx)};
    }

private:
    TexturePtr m_texture;
    uint32_t* m_first = nullptr;
    SIZE m_size;
};

// Nothing for a missing texture.
TexturePixels GetTexturePixels(const TexturePtr& texture);
