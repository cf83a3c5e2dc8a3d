#include "Platform/Graphics/Canvas.h"

#include "Platform/Graphics/Private/TextureData.h"
#include "Platform/Graphics/ScreenDpi.h"

namespace
{
CanvasPtr CreateCanvas(QSize size, double density)
{
    QImage pixels(size * density, QImage::Format_ARGB32_Premultiplied);
    if (pixels.isNull())
        return nullptr;
    pixels.fill(Qt::transparent);
    pixels.setDevicePixelRatio(density);
    return MakeCanvas(std::move(pixels));
}
} // namespace

CanvasPtr MakeCanvas(QImage pixels) { return std::make_shared<Canvas>(Texture{nullptr, std::move(pixels)}); }

CanvasPtr CreateCanvas(int32_t width, int32_t height) { return CreateCanvas(QSize(width, height), 1); }
CanvasPtr CreateScaledCanvas(int32_t width, int32_t height)
{
    return CreateCanvas(QSize(width, height), ScreenDpi().cx / 96.0);
}

void SetCanvasFilter(const CanvasPtr& canvas, uint32_t filter) { SetTextureFilter(canvas, filter); }

void FillCanvas(const CanvasPtr& canvas, RECT rect, uint32_t colour)
{
    if (!canvas)
        return;
    QPainter painter(&canvas->pixels);
    painter.setCompositionMode(QPainter::CompositionMode_Source);
    painter.fillRect(QRect(rect.left, rect.top, rect.Width(), rect.Height()), QColor::fromRgba(colour));
}

void DrawImage(const CanvasPtr& canvas, const TexturePtr& texture, RECT rect)
{
    if (!canvas || !texture || rect.IsEmpty())
        return;
    QPainter painter(&canvas->pixels);
    PaintTexture(painter, QRectF(rect.left, rect.top, rect.Width(), rect.Height()), *texture);
}
void DrawImage(const CanvasPtr& canvas, const CanvasPtr& source, RECT rect)
{
    DrawImage(canvas, TexturePtr(source), rect);
}

TexturePtr CanvasToTexture(const CanvasPtr& canvas)
{
    if (!canvas)
        return nullptr;
    return std::make_shared<Texture>(Texture{nullptr, canvas->pixels.copy(), canvas->filter});
}
