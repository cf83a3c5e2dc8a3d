#pragma once

#include "Platform/Gui/Private/Movie/Movie.h"

// The place and the parameters of a movie, from a text like "place?name=value&…". When the place is a name
// that Movies.ini lists, the file and the parameters from there are used.
struct QVMovieSource
{
    QVMovieSource() = default;
    explicit QVMovieSource(std::u16string_view text);

    bool IsAddress() const;
    // No text, a folder, or "empty.swf": with these, a player shows nothing.
    bool IsNothing() const;

    // The movie in the file that `place` names. For an address, Read takes the downloaded file.
    std::optional<QVMovie> Open() const;
    std::optional<QVMovie> Read(const QString& file) const;
    // Logs why there is no movie. For a gift, a plain movie is shown instead.
    std::optional<QVMovie> Fail(const QVMovie::Fault& fault) const;

    QString place;
    QVMovie::Parameters parameters;
};

// The path of a regular file in the download cache or among the resources; empty for any other. The
// paths are chosen by other people, so they may name anything.
QString FindCachedOrShipped(const QString& path);
