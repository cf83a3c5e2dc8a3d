#include "Platform/Graphics/IQVEncodedImage.h"

#include "Platform/Graphics/Private/TextureData.h"

bool IQVEncodedImage::LoadBytes(std::string_view bytes)
{
    m_texture = MakeTexture(Picture::Decode({bytes.data(), qsizetype(bytes.size())}));
    return m_texture != nullptr;
}
