#pragma once

#include "Platform/Gui/Private/Movie/Movie.h"

#include <QTransform>

class QPainter;

// Shows a movie in a box, one frame at a time. Everything here is pixels, from the corner of the box.
class QVProjector
{
public:
    explicit QVProjector(QVMovie movie) : m_movie(std::move(movie)) {}

    QSize StageSize() const { return m_movie.stage; }
    bool Loops() const { return m_movie.loops; }
    // Sets where the stage lies, and how much of the box is seen. True when that has changed; then the frame
    // is empty until the next Turn.
    bool Aim(const QRectF& stage, const QRect& seen);
    const QRect& Screen() const { return m_screen; }

    // Goes to the frame of that time, which Draw may then paint in several parts and any number of times.
    void Turn(uint64_t milliseconds);
    const QRect& Covered() const { return m_covered; }
    // Paints a part of the frame. The box has its top left corner at `corner`.
    void Draw(QPainter& painter, QPoint corner, const QRect& part) const;

private:
    struct Piece
    {
        const QImage* image;
        QTransform place;
        QRect covered;
        double alpha;
    };

    void DrawArt();
    void Place(const QVMovie::Thing& thing, double time, const QTransform& outer, double alpha);
    void Add(size_t art, const QTransform& middle, double alpha);

    const QVMovie m_movie;
    QRectF m_stage;
    QRect m_screen;
    double m_scale = 0;
    double m_density = 0; // of the images: the scale, unless that would take too much memory
    std::vector<QImage> m_images;

    std::vector<Piece> m_frame;
    QRect m_covered;
    int64_t m_pixelsLeft = 0;
    bool m_hasLeftOut = false; // a frame had too much to paint; logged once
};
