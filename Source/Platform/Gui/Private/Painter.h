#pragma once

#include "Platform/Core/Geometry.h"
#include "Platform/Gui/Private/Look.h"

#include <QPainter>

// Draws elements into the picture of their window. Everything is pixels: places are rounded once, so edges
// and texts are sharp at every density.
class QVPainter
{
public:
    // Only the area is painted anew.
    QVPainter(QImage& target, const QRegion& area);

    QPainter& Qt() { return m_painter; }
    QImage& Target() { return m_target; }
    // The place of the element that is drawn now, without the turns that the painter already has.
    const QRect& Box() const { return m_box; }
    QRect Inside(const RECT& padding) const;
    void SetBox(const QRect& box) { m_box = box; }
    // Whether any part of the box is painted anew.
    bool Shows(const QRect& box) const { return m_area.intersects(Covered(box)); }
    // What of the element is painted anew.
    QRect Changed() const
    {
        return m_painter.worldTransform().isIdentity() ? m_box & m_area.boundingRect() : m_box;
    }
    // The pixels that a place covers, as far as they are painted anew.
    QRect Covered(const QRect& box) const;

    // Makes the area transparent, for windows that can be seen through.
    void Clear();
    void DrawBackground(const QVLook& look);
    void FillRound(const QRectF& place, double radius, uint32_t colour);
    // Draws an arrow that points down, in a strip of this width at the right edge of the box.
    void DrawChevron(int32_t units, uint32_t colour);
    void DrawPicture(const QRect& place, const Texture& texture, bool grey = false);

private:
    QImage& m_target;
    QRegion m_area;
    QPainter m_painter;
    QRect m_box;
};
