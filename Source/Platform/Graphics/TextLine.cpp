#include "Platform/Graphics/TextLine.h"

#include "Platform/Core/Clusters.h"
#include "Platform/Core/Private/QtText.h"
#include "Platform/Core/Rects.h"
#include "Platform/Graphics/Private/QtRect.h"
#include "Platform/Graphics/Private/ShownText.h"
#include "Platform/Graphics/Private/TextRulerState.h"
#include "Platform/Graphics/Private/TextureData.h"

#include <cmath>

// The letters of neighbouring parts that look the same, which are drawn together.
struct TextLine::Ink
{
    ShownInk drawn;
    uint32_t colour;
    double top;
};

namespace
{
// Where a part stands in the text of the layout.
struct Stretch
{
    int start;
    int length;

    int End() const { return start + length; }
};

std::vector<Stretch> AddParts(ShownText& text, std::span<const TextLine::Part> parts)
{
    std::vector<Stretch> stretches;
    uint32_t isolate = 0;
    const auto enter = [&](uint32_t next)
    {
        if (isolate == next)
            return;
        if (isolate)
            text.CloseIsolate();
        if (next)
            text.OpenIsolate();
        isolate = next;
    };
    for (const TextLine::Part& part : parts)
    {
        enter(part.isolate);
        const int start = text.Length();
        part.text.empty() ? text.AddRoom(part.width) : text.Add(part.text, part.look.font->State().font);
        stretches.push_back({start, text.Length() - start});
    }
    enter(0);
    return stretches;
}

// Begins the layout. The caller reads the line, and then ends the layout.
QTextLine Shape(QTextLayout& layout, const ShownText& text, bool runsLeft)
{
    text.GiveTo(layout);
    QTextOption option(Qt::AlignLeft | Qt::AlignAbsolute);
    option.setTextDirection(runsLeft ? Qt::RightToLeft : Qt::LeftToRight);
    layout.setTextOption(option);
    layout.beginLayout();
    QTextLine line = layout.createLine();
    line.setLineWidth(ShownText::unlimited);
    return line;
}

bool MayRunLeft(const TextLine::Part& part)
{
    const QChar::Direction direction = QChar::direction(Util::Text::CharacterAt(part.text, 0));
    return direction == QChar::DirR || direction == QChar::DirAL || direction == QChar::DirAN;
}

struct Spot
{
    ptrdiff_t part;
    double x;
    bool runsLeft;
};

// The parts in their order from the left. The glyphs tell the places, because the toolkit's cursorToX gives
// the wrong edge where the direction changes.
std::vector<Spot> InVisualOrder(const QTextLine& line, const std::vector<Stretch>& stretches)
{
    std::vector<Spot> spots;
    for (const auto& [start, length] : stretches)
    {
        const auto glyphs = line.glyphRuns(start, length).value(0);
        const auto pens = glyphs.positions();
        const auto leftmost = std::ranges::min_element(pens, {}, &QPointF::x);
        const double x = leftmost != pens.end() ? leftmost->x() : spots.empty() ? 0 : spots.back().x;
        spots.push_back({std::ssize(spots), x, glyphs.isRightToLeft()});
    }
    // Two letters may share a glyph, and with it the place: then their order in the text decides.
    std::ranges::sort(spots, {},
                      [](const Spot& spot)
                      { return std::pair(spot.x, spot.runsLeft ? -spot.part : spot.part); });
    return spots;
}

std::vector<Spot> AsWritten(ptrdiff_t count)
{
    std::vector<Spot> spots;
    while (std::ssize(spots) < count)
        spots.push_back({std::ssize(spots), 0, false});
    return spots;
}

// Widths add up, so the places follow from the order.
std::vector<TextLine::Place> PlacesOf(std::span<const TextLine::Part> parts, const std::vector<Spot>& spots)
{
    std::vector<TextLine::Place> places(parts.size());
    double x = 0;
    for (const Spot& spot : spots)
    {
        const double left = std::exchange(x, x + parts[size_t(spot.part)].width);
        places[size_t(spot.part)] = {int32_t(std::lround(left)), int32_t(std::lround(x)), spot.runsLeft};
    }
    return places;
}

// Accents and slanted letters stand out of their places, but not by more than the height of a line.
RECT ReachOf(std::span<const TextLine::Part> parts, const std::vector<TextLine::Place>& places)
{
    RECT reach;
    for (size_t part = 0; part < parts.size(); ++part)
    {
        const TextLine::Look& look = parts[part].look;
        const int32_t height = look.font->GetHeight();
        reach = {std::min(reach.left, -height), std::min(reach.top, look.top - height),
                 std::max(reach.right, places[part].right + height),
                 std::max(reach.bottom, look.top + 2 * height)};
    }
    return reach;
}

size_t EndOfAlike(std::span<const TextLine::Part> parts, size_t first)
{
    const auto looksOther = [&](const TextLine::Part& part)
    { return part.look != parts[first].look || part.text.empty() != parts[first].text.empty(); };
    return size_t(std::ranges::find_if(parts.subspan(first), looksOther) - parts.begin());
}
} // namespace

TextLine::TextLine(std::span<const Part> parts, bool runsLeft)
{
    if (parts.empty())
        return;
    ShownText text(parts[0].look.font->State().font);
    const std::vector<Stretch> stretches = AddParts(text, parts);
    QTextLayout layout;
    const QTextLine line = Shape(layout, text, runsLeft);
    const bool isMixed = runsLeft || std::ranges::any_of(parts, MayRunLeft);
    m_places = PlacesOf(parts, isMixed ? InVisualOrder(line, stretches) : AsWritten(std::ssize(parts)));
    m_reach = ReachOf(parts, m_places);

    for (size_t first = 0, end; first < parts.size(); first = end)
    {
        end = EndOfAlike(parts, first);
        const int start = stretches[first].start;
        if (const Look& look = parts[first].look; !parts[first].text.empty())
            m_inks.push_back({text.InkOf(line, start, stretches[end - 1].End() - start), look.colour,
                              look.top + look.font->State().ascent - line.ascent()});
    }
    layout.endLayout();
    for (size_t part = 0; part < parts.size(); ++part)
        if (!parts[part].text.empty())
            AddRules(parts[part].look, m_places[part]);
}

// We draw the lines under and through letters, since the toolkit's reach beyond the letters.
void TextLine::AddRules(const Look& look, const Place& place)
{
    const TextRulerState& font = look.font->State();
    const auto add = [&](int32_t belowBaseline)
    {
        const int32_t top = look.top + font.ascent + belowBaseline;
        m_rules.push_back(
            {{place.left, top, place.right, top + std::max(1, font.spec.pixels / 14)}, look.colour});
    };
    if (font.spec.isUnderlined || look.isUnderlined)
        add(font.spec.pixels / 6);
    if (font.spec.isStruckOut)
        add(-font.spec.pixels * 2 / 5);
}

TextLine::~TextLine() = default;

bool TextLine::RunsLeft(std::u16string_view text)
{
    // The toolkit takes some emoji for Latin letters, so emoji are left out.
    std::u16string letters;
    for (const std::u16string_view cluster : Util::Text::SplitClusters(text))
        if (!Util::Text::EmojiLength(cluster))
            letters += cluster;
    return View(letters).isRightToLeft();
}

void TextLine::Draw(const CanvasPtr& canvas, POINT corner, std::optional<uint32_t> colour) const
{
    if (!canvas)
        return;
    QRect seen = canvas->pixels.rect() & ToQt(OffsetRect(m_reach, corner.x, corner.y));
    if (!canvas->clips.empty())
        seen &= canvas->clips.back();
    if (seen.isEmpty())
        return;
    // The letters are drawn on an empty picture: on a ground that is painted already, they take the toolkit
    // seven times as long.
    QImage ink(seen.size(), QImage::Format_ARGB32_Premultiplied);
    ink.fill(Qt::transparent);
    QPainter painter(&ink);
    painter.translate(corner.x - seen.x(), corner.y - seen.y());
    for (const Ink& each : m_inks)
    {
        painter.setPen(QColor::fromRgba(colour.value_or(each.colour)));
        each.drawn.Draw(painter, {0, each.top});
    }
    for (const Rule& rule : m_rules)
        painter.fillRect(ToQt(rule.place), QColor::fromRgba(colour.value_or(rule.colour)));
    painter.end();
    QPainter(&canvas->pixels).drawImage(seen.topLeft(), ink);
}

SIZE MeasureText(std::u16string_view text, const FontSpec& font)
{
    const TextRuler ruler(font);
    double width = 0;
    for (const TextRuler::Cluster& cluster : ruler.Measure(text))
        width += cluster.width;
    return {int32_t(std::ceil(width)), text.empty() ? 0 : ruler.GetHeight()};
}

void DrawText(const CanvasPtr& canvas, POINT corner, std::u16string_view text, const FontSpec& font,
              uint32_t colour)
{
    const TextRuler ruler(font);
    const auto clusters = ruler.Measure(text);
    std::vector<TextLine::Part> parts;
    for (const TextRuler::Cluster& cluster : clusters)
        parts.push_back({cluster.text, cluster.width, {&ruler, colour, false, 0}});
    TextLine(parts, TextLine::RunsLeft(text)).Draw(canvas, corner);
}
