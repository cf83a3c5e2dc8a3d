#pragma once

#include "Platform/Graphics/CxImage.h"
#include "Platform/Graphics/IQVImageObject.h"

// Loads files and decoded pictures into what elements show, and cuts pictures to the shape of a mask.
namespace ZRUtil::Image
{
// Null when the file is missing or broken.
TexturePtr LoadTexture(std::u16string_view path);
// Null when no texture can be made.
ComPtr<IQVImageObject> CreateTextureImage(const CxImage& picture);

// Where the mask is more transparent than the target, the target takes its alpha, and its colours are
// multiplied by it. False, with an assertion, when the sizes differ or the mask has no alpha.
bool ApplyAlphaMask(CxImage& target, const CxImage& mask);
bool ClipTextureAlpha(const TexturePtr& target, const TexturePtr& mask);
} // namespace ZRUtil::Image
