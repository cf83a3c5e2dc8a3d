#pragma once

#include "Platform/Com/ComClass.h"
#include "Platform/Graphics/Texture.h"

// A picture from the bytes of its file, in memory.
class IQVEncodedImage final : public ComSelf<IQVEncodedImage>
{
public:
    static constexpr GUID iid = "{04AD9AE4-F179-4A7B-A640-0CB8EA74A071}"_guid;

    // When the bytes are not those of a picture, this gives false, and the object has none.
    bool LoadBytes(std::string_view bytes);
    TexturePtr GetTexture() const { return m_texture; }

private:
    TexturePtr m_texture;
};
