#include "Platform/Gui/Private/Movie/Movie.h"

#include "Platform/Gui/Private/Values.h"

#include <QRegularExpression>
#include <QUrl>
#include <QXmlStreamReader>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace
{
constexpr int mostDepth = 8;
constexpr int mostThings = 500; // with their copies
constexpr size_t mostArt = 48;
constexpr int mostLetters = 100;
constexpr int longestSide = 2048;
constexpr int longestTime = 20'000;

using Track = QVMovie::Track;

constexpr std::pair<QStringView, Track::Curve> curves[] = {
    {u"", [](double t) { return (1 - std::cos(std::numbers::pi * t)) / 2; }},
    {u"even", [](double t) { return t; }},
    {u"in", [](double t) { return t * t * t; }},
    {u"out", [](double t) { return 1 - (1 - t) * (1 - t) * (1 - t); }},
    {u"back", [](double t) { return 1 + (t - 1) * (t - 1) * (2.7 * t - 1); }}};

class Reader
{
public:
    Reader(const QByteArray& content, const QVMovie::Parameters& parameters)
        : m_xml(content),
          m_parameters(parameters)
    {
    }

    std::variant<QVMovie, QVMovie::Fault> ReadMovie()
    {
        // A file with a document type is refused, because that could define entities.
        while (!m_xml.atEnd() && !m_xml.isStartElement() && !m_xml.isDTD())
            m_xml.readNext();
        if (!m_xml.isStartElement() || m_xml.name() != u"movie")
            return QVMovie::Fault("it is no movie");
        m_movie.stage = Size();
        m_movie.duration = int(Number(Value("time"), 1, longestTime));
        m_movie.loops = Value("loop") == "1";
        m_movie.root = ReadThing(0, 1);
        if (m_xml.hasError())
            return QString("line %1: %2").arg(m_xml.lineNumber()).arg(m_xml.errorString());
        return std::move(m_movie);
    }

private:
    QVMovie::Thing ReadThing(int depth, int copiesAbove)
    {
        QVMovie::Thing thing{.x = ReadTrack("x", 0),
                             .y = ReadTrack("y", 0),
                             .turn = ReadTrack("turn", 0),
                             .scale = ReadTrack("scale", 1),
                             .wide = ReadTrack("wide", 1),
                             .alpha = ReadTrack("alpha", 1),
                             .every = Number(Value("every", "0"), 0),
                             .copies = int(Number(Value("copies", "1"), 1)),
                             .stepTime = Number(Value("stepTime", "0")),
                             .stepTurn = Number(Value("stepTurn", "0")),
                             .stepX = Number(Value("stepX", "0"))};
        m_things += copiesAbove * thing.copies;
        Expect(m_things <= mostThings, "too many things");
        Expect(depth <= mostDepth, "nested too deeply");
        if (depth > 0 && m_xml.name() != u"group")
        {
            thing.art = m_movie.art.size();
            m_movie.art.push_back(ReadArt());
        }
        while (!m_xml.hasError() && m_xml.readNextStartElement())
            thing.children.push_back(ReadThing(depth + 1, copiesAbove * thing.copies));
        return thing;
    }

    QVMovieArt ReadArt()
    {
        QVMovieArt art;
        art.size = Size();
        m_movie.artArea += art.size.width() * art.size.height();
        Expect(m_movie.art.size() < mostArt && m_movie.artArea <= QVMovie::mostPixels, "too much to draw");
        art.colour = QVValues::Colour(Filled("colour").toStdU16String());
        art.picture = Filled("name");
        if (m_xml.name() == u"head")
        {
            art.kind = QVMovieArt::Head;
            art.file = m_parameters.value(Value("of"));
        }
        else if (m_xml.name() == u"text")
        {
            art.kind = QVMovieArt::Text;
            art.text = Filled("say").simplified();
        }
        else
            Expect(m_xml.name() == u"picture", "no group, picture, head or text");
        return art;
    }

    // Reads a value that stays the same, "12", or its keys, "0:-300 800:40:back": time, value and curve.
    Track ReadTrack(const char* name, double usual)
    {
        Track track;
        for (const QString& key : Value(name).split(' ', Qt::SkipEmptyParts))
        {
            const QStringList parts = key.split(':');
            const auto curve =
                std::ranges::find_if(curves, [&](auto& c) { return c.first == parts.value(2); });
            const double time = parts.size() > 1 ? Number(parts[0]) : 0;
            if (!Expect(curve != std::end(curves), "an unknown curve") ||
                !Expect(track.keys.empty() || track.keys.back().time < time, "keys out of order"))
                break;
            track.keys.push_back({time, Number(parts.value(1, key)), curve->second});
        }
        if (track.keys.empty())
            track.keys.push_back({0, usual, nullptr});
        return track;
    }

    // A single number, such as "30", means a square.
    QSize Size()
    {
        const QStringList sides = Value("size").split(',');
        return {int(Number(sides.first(), 1, longestSide)), int(Number(sides.last(), 1, longestSide))};
    }

    double Number(const QString& text, double least = -longestTime, double most = longestTime)
    {
        bool isNumber = false;
        const double number = text.toDouble(&isNumber);
        const bool fits = isNumber && number >= least && number <= most;
        return Expect(fits, "a number is missing or out of bounds") ? number : least;
    }

    // All parameters are filled in in one pass, so that a name with "{count}" in it stays what it is.
    QString Filled(const char* name) const
    {
        static const QRegularExpression place(R"(\{(\w+)\})");
        const QString text = Value(name).left(mostLetters);
        QString filled;
        qsizetype done = 0;
        for (const auto& match : place.globalMatch(text))
        {
            filled += text.mid(done, match.capturedStart() - done);
            filled += QUrl::fromPercentEncoding(m_parameters.value(match.captured(1)).toUtf8());
            done = match.capturedEnd();
        }
        return (filled + text.mid(done)).left(mostLetters);
    }

    QString Value(const char* name, const char* missing = "") const
    {
        const QXmlStreamAttributes values = m_xml.attributes();
        return values.hasAttribute(name) ? values.value(name).toString() : missing;
    }

    // The first fault ends the reading.
    bool Expect(bool holds, const char* fault)
    {
        if (!holds && !m_xml.hasError())
            m_xml.raiseError(fault);
        return holds;
    }

    QXmlStreamReader m_xml;
    const QVMovie::Parameters& m_parameters;
    QVMovie m_movie;
    int m_things = 0;
};
} // namespace

std::variant<QVMovie, QVMovie::Fault> QVMovie::Read(const QByteArray& content, const Parameters& parameters)
{
    return Reader(content, parameters).ReadMovie();
}

double QVMovie::Track::At(double time) const
{
    const auto to = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (to == keys.begin())
        return to->value;
    const Key& from = to[-1];
    if (to == keys.end())
        return from.value;
    return std::lerp(from.value, to->value, to->curve((time - from.time) / (to->time - from.time)));
}
