#pragma once

#include "Platform/Gui/Private/Movie/MovieArt.h"

#include <QMap>

#include <variant>
#include <vector>

// Pictures, heads and texts that move along keys, as docs/movies.md tells. A frame depends on the time alone.
// Places are units, from the middle of the stage; times are milliseconds.
struct QVMovie
{
    // As they stand in the query, not yet decoded.
    using Parameters = QMap<QString, QString>;
    using Fault = QString;

    // Files come from anywhere: one that needs too much work or memory is refused like a broken one.
    static std::variant<QVMovie, Fault> Read(const QByteArray& content, const Parameters& parameters);
    static constexpr int mostBytes = 64 << 10;
    static constexpr int mostPixels = 8'000'000; // for all pictures of a movie together

    // A value that changes with time, such as a place or an angle.
    struct Track
    {
        using Curve = double (*)(double progress);
        struct Key
        {
            double time;
            double value;
            Curve curve; // of the way to this key
        };

        double At(double time) const;

        std::vector<Key> keys; // by time; at least one
    };

    struct Thing
    {
        Track x, y, turn, scale, wide, alpha;
        double every = 0; // its time starts again after so many milliseconds; 0: never
        int copies = 1;
        double stepTime = 0; // from one copy to the next
        double stepTurn = 0;
        double stepX = 0;
        std::optional<size_t> art; // a group has none
        std::vector<Thing> children;
    };

    QSize stage;
    int duration = 0;
    bool loops = false;
    Thing root;
    std::vector<QVMovieArt> art;
    double artArea = 0;
};
