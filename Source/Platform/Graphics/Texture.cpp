#include "Platform/Graphics/Private/TextureData.h"

#include "Platform/Graphics/ScreenDpi.h"

namespace
{
SIZE ToSize(QSize size) { return {size.width(), size.height()}; }

double Density() { return ScreenDpi().cx / 96.0; }

// Gives the texture pixels of its own, in place of the picture file that it shows.
QImage& OwnPixels(Texture& texture)
{
    if (texture.picture)
    {
        const QImage drawn = texture.picture->At(texture.picture->Size() * Density());
        texture.pixels = drawn.convertToFormat(QImage::Format_ARGB32_Premultiplied);
        texture.pixels.setDevicePixelRatio(Density());
        texture.picture = nullptr;
    }
    return texture.pixels;
}

// Pixels as the filter shows them.
QImage Filtered(const QImage& pixels, uint32_t filter)
{
    if (!(filter & (OwnAlpha | ColourKey)))
    {
        const QImage view(pixels.constBits(), pixels.width(), pixels.height(), QImage::Format_RGB32);
        return view.convertToFormat(QImage::Format_ARGB32_Premultiplied); // sets the alpha
    }
    if (!(filter & ColourKey))
        return pixels;
    QImage shown = pixels;
    const QRgb key = 0xFF000000 | (filter & 0xFFFFFF);
    for (int y = 0; y < shown.height(); ++y)
    {
        auto* row = reinterpret_cast<QRgb*>(shown.scanLine(y));
        std::replace(row, row + shown.width(), key, QRgb(0));
    }
    return shown;
}

// How many pixels the target takes where the painter draws.
QSize SizeInPixels(const QPainter& painter, const QRectF& target)
{
    const QTransform device = painter.deviceTransform();
    return {qRound(target.width() * std::hypot(device.m11(), device.m12())),
            qRound(target.height() * std::hypot(device.m21(), device.m22()))};
}

void PaintPixels(QPainter& painter, const QRectF& target, const QImage& pixels)
{
    if (pixels.isNull())
        return;
    // Pixels that only move need no smoothing, and are drawn much faster without.
    painter.setRenderHint(QPainter::SmoothPixmapTransform,
                          painter.deviceTransform().type() > QTransform::TxTranslate);
    painter.drawImage(target, pixels, pixels.rect());
}
} // namespace

UnitPainter::UnitPainter(QImage& pixels) : QPainter(&pixels)
{
    if (const double density = pixels.devicePixelRatio(); density < 1)
        scale(density, density);
}

TexturePtr CreateTexture(int32_t width, int32_t height)
{
    QImage pixels(width, height, QImage::Format_ARGB32_Premultiplied);
    if (pixels.isNull())
        return nullptr;
    pixels.fill(Qt::transparent);
    return std::make_shared<Texture>(Texture{nullptr, std::move(pixels)});
}

TexturePtr MakeTexture(std::shared_ptr<const Picture> picture)
{
    if (!picture)
        return nullptr;
    return std::make_shared<Texture>(Texture{std::move(picture), {}, OwnAlpha});
}

SIZE GetTextureSize(const TexturePtr& texture)
{
    if (!texture)
        return {};
    return ToSize(texture->picture ? texture->picture->Size()
                                   : texture->pixels.deviceIndependentSize().toSize());
}

TexturePtr ResizeTexture(const TexturePtr& texture, int32_t width, int32_t height)
{
    if (!texture)
        return nullptr;
    auto resized = CreateTexture(qRound(width * Density()), qRound(height * Density()));
    if (!resized)
        return nullptr;
    resized->pixels.setDevicePixelRatio(Density());
    resized->filter = OwnAlpha;
    UnitPainter painter(resized->pixels);
    PaintTexture(painter, QRectF(0, 0, width, height), *texture);
    return resized;
}

void SetTextureFilter(const TexturePtr& texture, uint32_t filter)
{
    if (texture)
        texture->filter = filter;
}

TexturePixels GetTexturePixels(const TexturePtr& texture)
{
    if (!texture)
        return {};
    QImage& pixels = OwnPixels(*texture);
    return {texture, reinterpret_cast<uint32_t*>(pixels.bits()), ToSize(pixels.size())};
}

void PaintTexture(QPainter& painter, const QRectF& target, const Texture& texture)
{
    if (texture.picture && !(texture.filter & ColourKey))
        return PaintPicture(painter, target, *texture.picture);
    QImage pixels = texture.picture ? texture.picture->At(texture.picture->Size()) : texture.pixels;
    pixels = Filtered(pixels, texture.filter);
    const QSize size = SizeInPixels(painter, target);
    if (pixels.size() != size && !size.isEmpty())
        pixels = pixels.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    PaintPixels(painter, target, pixels);
}

void PaintPicture(QPainter& painter, const QRectF& target, const Picture& picture)
{
    PaintPixels(painter, target, picture.At(SizeInPixels(painter, target)));
}
