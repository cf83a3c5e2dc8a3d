#include "Server/WebPicture.h"

#include "Platform/Graphics/IQVImageObject.h"

#include <QImage>

Server::Web::Reply Server::Web::Picture(std::u16string_view path)
{
    const auto picture = Make<IQVImageObject>();
    if (!picture->Load(path))
        return NotFound();
    const TexturePixels pixels = GetTexturePixels(picture->GetTexture());
    return Png(QImage(reinterpret_cast<const uchar*>(pixels.Row(0).data()), pixels.Size().cx,
                      pixels.Size().cy, QImage::Format_ARGB32_Premultiplied));
}
