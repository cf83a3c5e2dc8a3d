#include "Platform/Graphics/Canvas.h"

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

QRect ToQt(RECT rect) { return {rect.left, rect.top, rect.Width(), rect.Height()}; }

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

// As an area: Qt's own way with thin lines smears their ends and dots.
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
} // namespace

CanvasPainter::CanvasPainter(Canvas& canvas) : QPainter(&canvas.pixels)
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

TexturePtr CanvasToTexture(const CanvasPtr& canvas)
{
    if (!canvas)
        return nullptr;
    return std::make_shared<Texture>(Texture{nullptr, canvas->pixels.copy(), canvas->filter});
}
