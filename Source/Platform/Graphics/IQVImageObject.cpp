#include "Platform/Graphics/IQVImageObject.h"

#include "Platform/Graphics/Private/TextureData.h"

bool IQVImageObject::Load(std::u16string_view path)
{
    m_texture = MakeTexture(Picture::Load(path));
    return m_texture != nullptr;
}
