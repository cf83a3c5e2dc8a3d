#include "Platform/Gui/Private/Painter.h"

#include "Platform/Graphics/Private/TextureData.h"
#include "Platform/Gui/Dpi.h"

QVPainter::QVPainter(QImage& target, const QRegion& area) : m_target(target), m_area(area), m_painter(&target)
{
    m_painter.setClipRegion(area);
    m_painter.setRenderHint(QPainter::SmoothPixmapTransform);
}

QRect QVPainter::Covered(const QRect& box) const
{
    const QTransform& turn = m_painter.worldTransform();
    return (turn.isIdentity() ? box : turn.mapRect(QRectF(box)).toAlignedRect()) & m_area.boundingRect();
}

QRect QVPainter::Inside(const RECT& padding) const
{
    const RECT sides = Util::QV::DPI::ScaleRECT(padding);
    return m_box.adjusted(sides.left, sides.top, -sides.right, -sides.bottom);
}

void QVPainter::Clear()
{
    m_painter.setCompositionMode(QPainter::CompositionMode_Source);
    m_painter.fillRect(m_target.rect(), ::Qt::transparent);
    m_painter.setCompositionMode(QPainter::CompositionMode_SourceOver);
}

void QVPainter::DrawBackground(const QVLook& look)
{
    const bool isFilled = (look.background | look.backgroundEnd) >> 24;
    QBrush fill(QColor::fromRgba(look.background));
    if (look.background != look.backgroundEnd)
    {
        QLinearGradient gradient(m_box.topLeft(), m_box.bottomLeft());
        gradient.setColorAt(0, QColor::fromRgba(look.background));
        gradient.setColorAt(1, QColor::fromRgba(look.backgroundEnd));
        fill = gradient;
    }
    if (isFilled && !look.radius && !look.borderWidth)
        m_painter.fillRect(m_box, fill);
    else if (isFilled || look.borderWidth)
    {
        // The border lies inside the edge.
        const double width = Util::QV::DPI::ScaleX(look.borderWidth);
        const double radius = std::max(0.0, Util::QV::DPI::ScaleX(look.radius) - width / 2);
        m_painter.setBrush(isFilled ? fill : QBrush());
        m_painter.setPen(width > 0 ? QPen(QColor::fromRgba(look.border), width) : QPen(::Qt::NoPen));
        m_painter.setRenderHint(QPainter::Antialiasing);
        m_painter.drawRoundedRect(QRectF(m_box).adjusted(width / 2, width / 2, -width / 2, -width / 2),
                                  radius, radius);
        m_painter.setRenderHint(QPainter::Antialiasing, false);
    }
    if (look.picture)
        DrawPicture(m_box, *look.picture);
}

void QVPainter::DrawPicture(const QRect& place, const Texture& texture, bool grey)
{
    if (!grey)
        return PaintTexture(m_painter, place, texture);
    QImage picture(place.size(), QImage::Format_ARGB32_Premultiplied);
    picture.fill(::Qt::transparent);
    QPainter painter(&picture);
    PaintTexture(painter, picture.rect(), texture);
    painter.end();
    const QImage alpha = picture.convertToFormat(QImage::Format_Alpha8);
    picture = picture.convertToFormat(QImage::Format_Grayscale8).convertToFormat(QImage::Format_ARGB32);
    picture.setAlphaChannel(alpha);
    m_painter.drawImage(place, picture);
}

void QVPainter::FillRound(const QRectF& place, double radius, uint32_t colour)
{
    m_painter.setPen(::Qt::NoPen);
    m_painter.setBrush(QColor::fromRgba(colour));
    m_painter.setRenderHint(QPainter::Antialiasing);
    m_painter.drawRoundedRect(place, radius, radius);
    m_painter.setRenderHint(QPainter::Antialiasing, false);
}

void QVPainter::DrawChevron(int32_t units, uint32_t colour)
{
    using Util::QV::DPI::ScaleX;
    const double half = ScaleX(8) / 2.0;
    const QPointF tip(m_box.right() - ScaleX(units) / 2.0, QRectF(m_box).center().y() + half / 2);
    m_painter.setRenderHint(QPainter::Antialiasing);
    m_painter.setPen(
        QPen(QColor::fromRgba(colour), ScaleX(3) / 2.0, ::Qt::SolidLine, ::Qt::RoundCap, ::Qt::RoundJoin));
    m_painter.drawPolyline(QPolygonF{tip + QPointF(-half, -half), tip, tip + QPointF(half, -half)});
    m_painter.setRenderHint(QPainter::Antialiasing, false);
}
