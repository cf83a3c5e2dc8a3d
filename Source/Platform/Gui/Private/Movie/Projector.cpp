#include "Platform/Gui/Private/Movie/Projector.h"

#include "Platform/Core/Log.h"

#include <QPainter>

#include <algorithm>
#include <cmath>

namespace
{
// How many pixels one frame may paint: enough to cover the screen four times, or a large screen twice.
int64_t PixelsOfAFrame(QSize screen)
{
    constexpr int64_t plenty = 3'000'000;
    const int64_t coat = int64_t(screen.width()) * screen.height();
    return std::clamp(plenty, 2 * coat, 4 * coat);
}

// Each line costs something, however short it is; and the pixels of a shrunk image lie far apart in memory.
int64_t CostOf(const QRect& covered, const QTransform& place)
{
    const bool isShrunk =
        std::min(std::hypot(place.m11(), place.m12()), std::hypot(place.m21(), place.m22())) < 0.3;
    return int64_t(covered.width() + 16) * covered.height() * (isShrunk ? 4 : 1);
}

// Neither too small to be seen, nor so large that the painter's numbers overflow.
bool IsDrawable(const QTransform& place, const QRectF& covered)
{
    constexpr double longestSide = 16384;
    return std::abs(place.determinant()) > 1e-4 && covered.width() < longestSide &&
           covered.height() < longestSide;
}
} // namespace

bool QVProjector::Aim(const QRectF& stage, const QRect& seen)
{
    const QRect screen = stage.toAlignedRect() & seen;
    if (stage == m_stage && screen == m_screen)
        return false;
    m_stage = stage;
    m_screen = screen;
    m_frame.clear();
    const double scale = stage.width() / m_movie.stage.width();
    if (std::exchange(m_scale, scale) != scale)
        DrawArt();
    return true;
}

void QVProjector::DrawArt()
{
    m_density = std::min(m_scale, std::sqrt(QVMovie::mostPixels / std::max(m_movie.artArea, 1.0)));
    constexpr double longestSide = 4096;
    for (const QVMovieArt& art : m_movie.art)
        m_density = std::min(m_density, longestSide / std::max(art.size.width(), art.size.height()));
    m_images.clear();
    for (const QVMovieArt& art : m_movie.art)
        m_images.push_back(art.Draw(m_density));
}

void QVProjector::Turn(uint64_t milliseconds)
{
    m_frame.clear();
    m_covered = {};
    m_pixelsLeft = PixelsOfAFrame(m_screen.size());
    const auto duration = uint64_t(m_movie.duration);
    if (m_screen.isEmpty() || (!m_movie.loops && milliseconds >= duration))
        return;
    const QPointF middle = m_stage.center();
    Place(m_movie.root, double(milliseconds % duration),
          QTransform::fromTranslate(middle.x(), middle.y()).scale(m_scale, m_scale), 1);
}

void QVProjector::Place(const QVMovie::Thing& thing, double outerTime, const QTransform& outer,
                        double outerAlpha)
{
    for (int copy = 0; copy < thing.copies; ++copy)
    {
        double time = outerTime - copy * thing.stepTime;
        if (thing.every >= 1)
            time -= thing.every * std::floor(time / thing.every);
        const double alpha = outerAlpha * std::min(thing.alpha.At(time), 1.0);
        if (alpha <= 0)
            continue;
        const double scale = thing.scale.At(time);
        QTransform middle = outer;
        middle.translate(copy * thing.stepX, 0).rotate(copy * thing.stepTurn);
        middle.translate(thing.x.At(time), thing.y.At(time)).rotate(thing.turn.At(time));
        middle.scale(scale * thing.wide.At(time), scale);
        if (thing.art)
            Add(*thing.art, middle, alpha);
        for (const QVMovie::Thing& child : thing.children)
            Place(child, time, middle, alpha);
    }
}

void QVProjector::Add(size_t art, const QTransform& middle, double alpha)
{
    const QImage& image = m_images[art];
    if (image.isNull())
        return;
    const QTransform place = QTransform(middle)
                                 .scale(1 / m_density, 1 / m_density)
                                 .translate(-image.width() / 2.0, -image.height() / 2.0);
    const QRectF whole = place.mapRect(QRectF(image.rect()));
    if (!IsDrawable(place, whole) || !whole.intersects(m_screen))
        return;
    const QRect covered = whole.toAlignedRect() & m_screen;
    const int64_t cost = CostOf(covered, place);
    if (cost > m_pixelsLeft)
    {
        if (!std::exchange(m_hasLeftOut, true))
            Util::Log::Write(Util::Log::Failure, u"QVFlash",
                             u"a frame has too much to paint; things are left out");
        return;
    }
    m_pixelsLeft -= cost;
    m_covered |= covered;
    m_frame.push_back({&image, place, covered, alpha});
}

void QVProjector::Draw(QPainter& painter, QPoint corner, const QRect& part) const
{
    const QRect seen = m_covered & part;
    painter.save();
    // This hint is not for the looks alone: without it, Qt crashes on some turned images.
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.translate(corner);
    painter.setClipRect(seen, Qt::IntersectClip);
    const QTransform box = painter.worldTransform();
    const double opacity = painter.opacity();
    for (const Piece& piece : m_frame)
    {
        if (!piece.covered.intersects(seen))
            continue;
        painter.setWorldTransform(piece.place * box);
        painter.setOpacity(opacity * piece.alpha);
        painter.drawImage(0, 0, *piece.image);
    }
    painter.restore();
}
