#include "VUdod/Base/Util/Image.h"

#include "Platform/Core/Log.h"

#include <algorithm>

namespace
{
uint32_t AlphaOf(uint32_t colour) { return colour >> 24; }

// Gives the colour this alpha, and multiplies red, green and blue by it.
uint32_t WithAlpha(uint32_t colour, uint32_t alpha)
{
    const uint32_t red = (colour >> 16 & 0xFF) * alpha / 255;
    const uint32_t green = (colour >> 8 & 0xFF) * alpha / 255;
    const uint32_t blue = (colour & 0xFF) * alpha / 255;
    return alpha << 24 | red << 16 | green << 8 | blue;
}

uint32_t Clip(uint32_t target, uint32_t mask)
{
    return AlphaOf(mask) < AlphaOf(target) ? WithAlpha(target, AlphaOf(mask)) : target;
}
} // namespace

namespace ZRUtil::Image
{
TexturePtr LoadTexture(std::u16string_view path)
{
    const auto image = Make<IQVImageObject>();
    image->Load(path);
    return image->GetTexture();
}

ComPtr<IQVImageObject> CreateTextureImage(const CxImage& picture)
{
    const SIZE size = picture.Size();
    const auto texture = CreateTexture(size.cx, size.cy);
    if (!texture)
        return nullptr;
    if (picture.GetAlpha() != CxImage::Alpha::None)
        SetTextureFilter(texture, OwnAlpha);

    const bool isPlain = picture.GetAlpha() == CxImage::Alpha::Plain;
    const auto pixels = GetTexturePixels(texture);
    for (int32_t y = 0; y < size.cy; ++y)
        std::ranges::transform(picture.Row(y), pixels.Row(y).begin(),
                               [=](uint32_t colour)
                               { return isPlain ? WithAlpha(colour, AlphaOf(colour)) : colour; });

    auto image = Make<IQVImageObject>();
    image->SetTexture(texture);
    return image;
}

bool ApplyAlphaMask(CxImage& target, const CxImage& mask)
{
    if (target.Size() != mask.Size() || mask.GetAlpha() == CxImage::Alpha::None)
    {
        KZAssert(u"FALSE");
        return false;
    }
    for (int32_t y = 0; y < target.Size().cy; ++y)
        std::ranges::transform(target.Row(y), mask.Row(y), target.Row(y).begin(), Clip);
    target.SetAlpha(CxImage::Alpha::Multiplied);
    return true;
}

bool ClipTextureAlpha(const TexturePtr& target, const TexturePtr& mask)
{
    const auto pixels = GetTexturePixels(target);
    const auto maskPixels = GetTexturePixels(mask);
    if (pixels.Size() != maskPixels.Size())
    {
        KZAssert(u"FALSE");
        return false;
    }
    if (!pixels)
        return false;
    SetTextureFilter(target, OwnAlpha);
    for (int32_t y = 0; y < pixels.Size().cy; ++y)
        std::ranges::transform(pixels.Row(y), maskPixels.Row(y), pixels.Row(y).begin(), Clip);
    return true;
}
} // namespace ZRUtil::Image
