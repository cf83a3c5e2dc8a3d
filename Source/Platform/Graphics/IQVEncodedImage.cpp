#include "Platform/Graphics/IQVEncodedImage.h"

#include "Platform/Core/Private/QtText.h"
#include "Platform/Graphics/Private/TextureData.h"

bool IQVEncodedImage::LoadBytes(std::string_view bytes)
{
    m_texture = MakeTexture(Picture::Decode(Bytes(bytes)));
    return m_texture != nullptr;
}
