#include "Platform/Graphics/Photo.h"

#include "Platform/Graphics/Private/Picture.h"

#include <QPainter>

CxImage LoadPhoto(std::u16string_view path)
{
    constexpr qint64 mostPixels = 4'000'000;
    const auto frames = LoadPixelFile(path, 1, mostPixels).frames;
    if (frames.empty())
        return {};
    const QImage& pixels = frames.front().pixels;
    CxImage photo(pixels.width(), pixels.height());
    QImage ground(reinterpret_cast<uchar*>(photo.Row(0).data()), pixels.width(), pixels.height(),
                  QImage::Format_RGB32);
    ground.fill(Qt::white);
    QPainter(&ground).drawImage(ground.rect(), pixels);
    return photo;
}
