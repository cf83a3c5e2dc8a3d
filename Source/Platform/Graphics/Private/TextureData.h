#pragma once

#include "Platform/Graphics/Canvas.h"
#include "Platform/Graphics/Private/Picture.h"

#include <QPainter>

// What textures and canvases consist of. Only the platform itself sees this.

struct Texture
{
    // The file that the texture shows; null once the texture has pixels of its own.
    std::shared_ptr<const Picture> picture;
    // Colours multiplied by alpha. The device pixel ratio says how dense they are.
    QImage pixels;
    uint32_t filter = 0;
};

struct Canvas : Texture
{
    std::vector<QRect> clips = {}; // each within the one before it
};

// Paints in units, whatever the pixels' density. The toolkit itself scales only for densities above 1.
struct UnitPainter : QPainter
{
    explicit UnitPainter(QImage& pixels);
};

// Paints on a canvas, inside its clip.
struct CanvasPainter : UnitPainter
{
    explicit CanvasPainter(Canvas& canvas);
};

TexturePtr MakeTexture(std::shared_ptr<const Picture> picture);
CanvasPtr MakeCanvas(QImage pixels);

// Stretched into the target, sharp at the painter's scale.
void PaintTexture(QPainter& painter, const QRectF& target, const Texture& texture);
void PaintPicture(QPainter& painter, const QRectF& target, const Picture& picture);
