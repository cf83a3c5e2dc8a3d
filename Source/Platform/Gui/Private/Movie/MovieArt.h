#pragma once

#include <QImage>

#include <optional>

// A still image that a movie moves: a picture, a head or a text.
struct QVMovieArt
{
    enum Kind
    {
        Picture,
        Head,
        Text
    };

    // The density is in pixels for each unit. Empty when the picture is missing, or may not be shown.
    QImage Draw(double density) const;

    Kind kind = Picture;
    QSize size;
    std::optional<uint32_t> colour; // of a text, or in place of a picture's own
    QString picture;                // one of the program's, by name; also for a head that has no file
    QString file;                   // of a head
    QString text;
};
