#include "Platform/Graphics/Canvas.h"

#include "Platform/Graphics/Private/QtRect.h"
#include "Platform/Graphics/Private/TextureData.h"
#include "Platform/Graphics/ScreenDpi.h"

#include <QPainterPath>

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

// Where the middle of the pen runs, so that its outer edge lies on the rectangle.
QRectF Inside(RECT rect, const Pen& pen)
{
    const double half = std::max(1, pen.width) / 2.0;
    return QRectF(ToQt(rect)).adjusted(half, half, -half, -half);
}

void Fill(const CanvasPtr& canvas, const QPainterPath& path, uint32_t colour)
{
    if (!canvas)
        return;
    CanvasPainter painter(*canvas);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.fillPath(path, QColor::fromRgba(colour));
}

// Lines are filled as areas: Qt's own way with thin lines smears their ends and dots.
void Stroke(const CanvasPtr& canvas, const QPainterPath& path, const Pen& pen)
{
    QPainterPathStroker stroker;
    stroker.setWidth(std::max(1, pen.width));
    stroker.setCapStyle(Qt::FlatCap);
    stroker.setJoinStyle(Qt::MiterJoin);
    if (pen.isDotted)
        stroker.setDashPattern(QList<qreal>{1, 1});
    Fill(canvas, stroker.createStroke(path), pen.colour);
}

// The pixels of a texture, as dense as the screen, with the filter applied.
QImage DensePixels(const TexturePtr& texture)
{
    const SIZE size = GetTextureSize(texture);
    const TexturePtr dense = ResizeTexture(texture, size.cx, size.cy);
    return dense ? dense->pixels : QImage();
}

// The points that cut a length in three. If the first and the last part do not fit, they share the length.
std::array<int, 4> Thirds(int start, int length, int first, int last)
{
    first = std::max(0, first);
    last = std::max(0, last);
    if (first + last > length)
    {
        first = MulDiv(length, first, first + last);
        last = length - first;
    }
    return {start, start + first, start + length - last, start + length};
}
} // namespace

CanvasPainter::CanvasPainter(Canvas& canvas) : UnitPainter(canvas.pixels)
{
    if (!canvas.clips.empty())
        setClipRect(canvas.clips.back());
}

CanvasClip::CanvasClip(CanvasPtr canvas, RECT rect) : m_canvas(std::move(canvas))
{
    if (!m_canvas)
        return;
    const QRect own = rect.IsEmpty() ? QRect() : ToQt(rect);
    m_canvas->clips.push_back(m_canvas->clips.empty() ? own : own & m_canvas->clips.back());
}
CanvasClip::~CanvasClip()
{
    if (m_canvas)
        m_canvas->clips.pop_back();
}

CanvasPtr MakeCanvas(QImage pixels) { return std::make_shared<Canvas>(Texture{nullptr, std::move(pixels)}); }

CanvasPtr CreateCanvas(int32_t width, int32_t height) { return CreateCanvas(QSize(width, height), 1); }
CanvasPtr CreateScaledCanvas(int32_t width, int32_t height)
{
    return CreateCanvas(QSize(width, height), ScreenDpi().cx / 96.0);
}

void SetCanvasFilter(const CanvasPtr& canvas, uint32_t filter) { SetTextureFilter(canvas, filter); }

TexturePixels GetCanvasPixels(const CanvasPtr& canvas) { return GetTexturePixels(canvas); }

void FillCanvas(const CanvasPtr& canvas, RECT rect, uint32_t colour)
{
    if (!canvas)
        return;
    CanvasPainter painter(*canvas);
    painter.setCompositionMode(QPainter::CompositionMode_Source);
    painter.fillRect(ToQt(rect), QColor::fromRgba(colour));
}

void BlendRect(const CanvasPtr& canvas, RECT rect, uint32_t colour, int32_t radius)
{
    QPainterPath path;
    path.addRoundedRect(ToQt(rect), radius, radius);
    if (!rect.IsEmpty())
        Fill(canvas, path, colour);
}
void BlendEllipse(const CanvasPtr& canvas, RECT rect, uint32_t colour)
{
    QPainterPath path;
    path.addEllipse(ToQt(rect));
    if (!rect.IsEmpty())
        Fill(canvas, path, colour);
}

void InvertCanvas(const CanvasPtr& canvas, RECT rect)
{
    if (!canvas || rect.IsEmpty())
        return;
    CanvasPainter painter(*canvas);
    painter.setCompositionMode(QPainter::CompositionMode_Difference);
    painter.fillRect(ToQt(rect), Qt::white);
}

void DrawLine(const CanvasPtr& canvas, POINT from, POINT to, const Pen& pen)
{
    QPainterPath path(QPointF(from.x, from.y));
    path.lineTo(to.x, to.y);
    // A pen of odd width fills whole pixels only when it runs through their middles.
    const double half = std::max(1, pen.width) % 2 * 0.5;
    Stroke(canvas, path.translated(from.y == to.y ? 0 : half, from.x == to.x ? 0 : half), pen);
}

void DrawOutline(const CanvasPtr& canvas, RECT rect, const Pen& pen, int32_t radius)
{
    QPainterPath path;
    path.addRoundedRect(Inside(rect, pen), radius, radius);
    if (!rect.IsEmpty())
        Stroke(canvas, path, pen);
}
void DrawEllipse(const CanvasPtr& canvas, RECT rect, const Pen& pen)
{
    QPainterPath path;
    path.addEllipse(Inside(rect, pen));
    if (!rect.IsEmpty())
        Stroke(canvas, path, pen);
}

void DrawCircle(const CanvasPtr& canvas, POINT centre, int32_t radius, const Pen& pen)
{
    DrawArc(canvas, centre, radius, 0, 360, pen);
}
void DrawArc(const CanvasPtr& canvas, POINT centre, int32_t radius, double start, double sweep,
             const Pen& pen)
{
    if (radius <= 0)
        return;
    const QRectF box(centre.x - radius, centre.y - radius, 2.0 * radius, 2.0 * radius);
    QPainterPath path;
    path.arcMoveTo(box, -start);
    path.arcTo(box, -start, -sweep);
    Stroke(canvas, path, pen);
}

void DrawImage(const CanvasPtr& canvas, const TexturePtr& texture, RECT rect)
{
    if (!canvas || !texture || rect.IsEmpty())
        return;
    CanvasPainter painter(*canvas);
    PaintTexture(painter, ToQt(rect), *texture);
}
void DrawImage(const CanvasPtr& canvas, const CanvasPtr& source, RECT rect)
{
    DrawImage(canvas, TexturePtr(source), rect);
}

void DrawImagePart(const CanvasPtr& canvas, const TexturePtr& texture, RECT part, RECT rect)
{
    const QImage pixels = DensePixels(texture);
    if (!canvas || pixels.isNull() || part.IsEmpty() || rect.IsEmpty())
        return;
    const double density = pixels.devicePixelRatio();
    CanvasPainter painter(*canvas);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawImage(ToQt(rect), pixels, QTransform::fromScale(density, density).mapRect(ToQt(part)));
}

void DrawNineGrid(const CanvasPtr& canvas, const TexturePtr& texture, RECT rect, RECT edges)
{
    const QImage pixels = DensePixels(texture);
    if (!canvas || pixels.isNull() || rect.IsEmpty())
        return;
    const auto grid = [&](const QRect& whole, double scale)
    {
        return std::pair(
            Thirds(whole.left(), whole.width(), qRound(edges.left * scale), qRound(edges.right * scale)),
            Thirds(whole.top(), whole.height(), qRound(edges.top * scale), qRound(edges.bottom * scale)));
    };
    const auto cell = [](const auto& lines, size_t column, size_t row) {
        return ToQt({lines.first[column], lines.second[row], lines.first[column + 1], lines.second[row + 1]});
    };
    const auto from = grid(pixels.rect(), pixels.devicePixelRatio());
    const auto to = grid(ToQt(rect), pixels.devicePixelRatio() / canvas->pixels.devicePixelRatio());
    CanvasPainter painter(*canvas);
    for (size_t row = 0; row < 3; ++row)
        for (size_t column = 0; column < 3; ++column)
            if (!cell(from, column, row).isEmpty() && !cell(to, column, row).isEmpty())
                painter.drawImage(cell(to, column, row), pixels, cell(from, column, row));
}

TexturePtr CanvasToTexture(const CanvasPtr& canvas)
{
    if (!canvas)
        return nullptr;
    return std::make_shared<Texture>(Texture{nullptr, canvas->pixels.copy(), canvas->filter});
}
