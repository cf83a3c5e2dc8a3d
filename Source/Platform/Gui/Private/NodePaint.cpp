#include "Platform/Gui/Private/Node.h"

#include "Platform/Graphics/Private/QtRect.h"
#include "Platform/Graphics/Private/TextureData.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Private/Painter.h"
#include "Platform/Gui/Private/StyleSheet.h"
#include "Platform/Gui/Private/Window.h"

#include <algorithm>

namespace
{
QRect ToPixels(const QRect& units)
{
    const RECT pixels = Util::QV::DPI::ScaleRECT(
        {units.left(), units.top(), units.left() + units.width(), units.top() + units.height()});
    return ToQt(pixels);
}

// Mixes what was painted with the old pixels, which lay there before.
void Blend(QImage& target, const QImage& old, QPoint at, uint8_t alpha)
{
    const auto mix = [=](uint32_t painted, uint32_t under)
    { return (painted * alpha + under * (255u - alpha) + 127) / 255; };
    for (int y = 0; y < old.height(); ++y)
    {
        auto* pixel = reinterpret_cast<uint32_t*>(target.scanLine(at.y() + y)) + at.x();
        const auto* under = reinterpret_cast<const uint32_t*>(old.constScanLine(y));
        for (int x = 0; x < old.width(); ++x, ++pixel, ++under)
            if (*pixel != *under)
                *pixel = mix(*pixel >> 24, *under >> 24) << 24 |
                         mix(*pixel >> 16 & 255, *under >> 16 & 255) << 16 |
                         mix(*pixel >> 8 & 255, *under >> 8 & 255) << 8 | mix(*pixel & 255, *under & 255);
    }
}

// The canvas for listeners. Only they know whether they will draw, so it is made when one asks for it.
class ElementCanvas final : public QVPaint
{
public:
    explicit ElementCanvas(QVPainter& painter)
        : m_painter(painter),
          m_changed(painter.Changed().translated(-painter.Box().topLeft()))
    {
        dirty = ToRECT(m_changed);
    }
    ~ElementCanvas()
    {
        if (!m_canvas)
            return;
        // The canvas began as a copy of what was there, so it replaces the old pixels.
        QPainter& painter = m_painter.Qt();
        painter.setCompositionMode(QPainter::CompositionMode_Source);
        painter.drawImage(m_painter.Changed(), m_canvas->pixels, m_changed);
        painter.setCompositionMode(QPainter::CompositionMode_SourceOver);
    }

    CanvasPtr GetCanvas() override
    {
        if (!m_canvas)
        {
            m_canvas = MakeCanvas(m_painter.Target().copy(m_painter.Box()));
            m_canvas->clips.push_back(m_changed);
        }
        return m_canvas;
    }

private:
    QVPainter& m_painter;
    const QRect m_changed; // from the element's corner
    CanvasPtr m_canvas;
};
} // namespace

QRect QVNode::Extent() const
{
    QRect all(0, 0, place.Width(), place.Height());
    if (clips)
        return all;
    for (const auto& child : children.All())
    {
        const QVNode& node = Of(*child);
        if (!node.hidden)
            all |= node.SeenExtent().translated(node.place.left, node.place.top);
    }
    return all;
}

QRect QVNode::SeenExtent() const
{
    const QRect all = Extent();
    return IsTurned() ? Turn(Middle()).mapRect(QRectF(all)).toAlignedRect() : all;
}

QTransform QVNode::Turn(QPointF middle) const
{
    const auto& [x, y, z] = angles;
    return QTransform::fromTranslate(-middle.x(), -middle.y()) *
           QTransform().rotate(z).rotate(y, Qt::YAxis).rotate(x, Qt::XAxis) *
           QTransform::fromTranslate(middle.x(), middle.y());
}

void QVNode::Redraw(const RECT& part) { Redraw(ToQt(part)); }
void QVNode::Redraw(const QRect& part)
{
    if (!m_isPlaced)
        return;
    QRectF area(part);
    for (const QVNode* node = this; node; node = node->parent)
    {
        if (node->hidden || node->m_held || area.isEmpty())
            return;
        if (node->IsTurned())
            area = node->Turn(node->Middle()).mapRect(area);
        if (!node->parent && node->window)
            return node->window->Update(area);
        area.translate(node->place.left, node->place.top);
        if (node->parent && node->parent->clips)
            area &= QRectF(0, 0, node->parent->place.Width(), node->parent->place.Height());
    }
}

void QVNode::SetKind(std::u16string_view name)
{
    if (const QVStyle* const style = QVStyleSheet::Get().FindStyle(name))
        looks = style->looks;
}

void QVNode::SetLooks(std::shared_ptr<const QVLooks> newLooks)
{
    looks = std::move(newLooks);
    Redraw(Box());
    ContentChanged();
}

void QVNode::SetState(QVLooks::State bit, bool on)
{
    const uint8_t old = std::exchange(state, uint8_t(on ? state | bit : state & ~bit));
    if (looks->In(old) != looks->In(state))
        Redraw(Box());
}

void QVNode::SetDepth(int32_t newZ)
{
    if (std::exchange(z, newZ) == newZ)
        return;
    if (parent)
        parent->SortByDepth();
    RedrawAll();
}

void QVNode::SortByDepth()
{
    const auto depth = [](const ComPtr<IQVElement>& child) { return Of(*child).z; };
    const auto all = children.All();
    std::vector sorted(all.begin(), all.end());
    std::ranges::stable_sort(sorted, std::greater(), depth);
    byDepth.Clear();
    for (const auto& child : sorted)
        byDepth.Add(child);
}

QVNode::Elements::Walk QVNode::FarToNear() const { return (HasDepths() ? byDepth : children).All(); }

void QVNode::Paint(QVPainter& painter, POINT origin)
{
    const uint8_t shown = waits ? alpha / 2 : alpha;
    if (hidden || !shown)
        return;
    const QRect box = ToPixels({origin.x, origin.y, place.Width(), place.Height()});
    QPainter& qt = painter.Qt();
    const QTransform before = qt.worldTransform();
    if (IsTurned())
        qt.setWorldTransform(Turn(QRectF(box).center()) * before);

    // An element with several layers fades as one picture, or the layers would shine through each other.
    const bool isOneLayer = children.IsEmpty() && !(looks->In(state).background >> 24);
    const double opacity = qt.opacity();
    QImage old;
    QRect faded;
    if (shown < 255 && isOneLayer)
        qt.setOpacity(opacity * shown / 255);
    else if (shown < 255)
    {
        faded = painter.Covered(ToPixels(Extent().translated(origin.x, origin.y)));
        old = painter.Target().copy(faded);
    }

    const bool isShown = painter.Shows(box);
    if (isShown)
    {
        painter.SetBox(box);
        PaintContent(painter);
    }
    if (!children.IsEmpty() && (isShown || !clips))
    {
        if (clips)
        {
            qt.save();
            qt.setClipRect(box, Qt::IntersectClip);
        }
        for (const auto& child : FarToNear())
        {
            QVNode& node = Of(*child);
            node.Paint(painter, {origin.x + node.place.left, origin.y + node.place.top});
        }
        if (clips)
            qt.restore();
    }

    if (!old.isNull())
        Blend(painter.Target(), old, faded.topLeft(), shown);
    qt.setOpacity(opacity);
    qt.setWorldTransform(before);
}

void QVNode::PaintContent(QVPainter& painter)
{
    painter.DrawBackground(looks->In(state));
    {
        ElementCanvas canvas(painter);
        QVMessage message{.number = QVMsg::Paint, .paint = &canvas};
        Tell(&element, message);
    }
    element.Draw(painter);
}
