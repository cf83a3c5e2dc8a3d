#pragma once

#include "Platform/Gui/Private/Movie/Movie.h"

// Where a movie comes from, and what it is told: "place?name=value&…" taken apart. One of the program's own
// names has become its file here, with the parameters that Movies.ini gives it.
struct QVMovieSource
{
    QVMovieSource() = default;
    explicit QVMovieSource(std::u16string_view text);

    bool IsAddress() const;
    // No text, a folder, or "empty.swf": what a player is given when it is to rest.
    bool IsNothing() const;

    // The movie in the file that `place` names, or in the one that its address has brought.
    std::optional<QVMovie> Open() const;
    std::optional<QVMovie> Read(const QString& file) const;
    // Says in the log why there is no movie. A gift is shown all the same, by a plain one.
    std::optional<QVMovie> Fail(const QVMovie::Fault& fault) const;

    QString place;
    QVMovie::Parameters parameters;
};

// The true path of a regular file in the download cache or among the resources; empty for any other. Other
// people choose the paths that a player is given.
QString FindCachedOrShipped(const QString& path);
