#pragma once

#include "Platform/Graphics/IQVEncodedImage.h"

// A picture that elements show and canvases draw.
class IQVImageObject final : public ComSelf<IQVImageObject>
{
public:
    static constexpr GUID iid = "{40C0A0B4-33E3-4091-AE36-918F9C09E350}"_guid;

    // When the file is missing or broken, this gives false, and the object has no picture. The content tells
    // the format, not the name.
    bool Load(std::u16string_view path);
    void SetImage(const IQVEncodedImage* image) { m_texture = image ? image->GetTexture() : nullptr; }
    void SetTexture(TexturePtr texture) { m_texture = std::move(texture); }
    TexturePtr GetTexture() const { return m_texture; }

private:
    TexturePtr m_texture;
};
