#include "Platform/Graphics/TextLine.h"

#include "Platform/Core/Private/QtText.h"
#include "Platform/Core/Rects.h"
#include "Platform/Graphics/Private/QtRect.h"
#include "Platform/Graphics/Private/ShownText.h"
#include "Platform/Graphics/Private/TextRulerState.h"
#include "Platform/Graphics/Private/TextureData.h"

#include <cmath>

// Neighbours that look the same.
struct TextLine::Ink
{
    ShownInk drawn;
    uint32_t colour;
    double top;
};

namespace
{
// Where the parts start in the text, and where that ends.
std::vector<int> AddParts(ShownText& text, std::span<const TextLine::Part> parts)
{
    std::vector<int> starts;
    for (const auto& [letters, width, look] : parts)
    {
        starts.push_back(text.Length());
        letters.empty() ? text.AddRoom(width) : text.Add(letters, look.font->State().font);
    }
    starts.push_back(text.Length());
    return starts;
}

struct Spot
{
    ptrdiff_t part;
    double x;
    bool runsLeft;
};

// The parts as they stand from the left. Their glyphs tell: where the direction changes, the toolkit's own
// answer is the wrong edge.
std::vector<Spot> InVisualOrder(const QTextLine& line, const std::vector<int>& starts)
{
    std::vector<Spot> spots;
    for (size_t part = 0; part + 1 < starts.size(); ++part)
    {
        const auto glyphs = line.glyphRuns(starts[part], starts[part + 1] - starts[part]).value(0);
        const auto pens = glyphs.positions();
        const auto leftmost = std::ranges::min_element(pens, {}, &QPointF::x);
        const double x = leftmost != pens.end() ? leftmost->x() : spots.empty() ? 0 : spots.back().x;
        spots.push_back({ptrdiff_t(part), x, glyphs.isRightToLeft()});
    }
    // Two letters may share a glyph.
    std::ranges::sort(spots, {},
                      [](const Spot& spot)
                      { return std::pair(spot.x, spot.runsLeft ? -spot.part : spot.part); });
    return spots;
}

bool MayRunLeft(const TextLine::Part& part)
{
    const QChar::Direction direction = QChar::direction(part.text.empty() ? u' ' : part.text[0]);
    return direction == QChar::DirR || direction == QChar::DirAL || direction == QChar::DirAN;
}
} // namespace

TextLine::TextLine(std::span<const Part> parts, bool runsLeft) : m_places(parts.size())
{
    if (parts.empty())
        return;
    ShownText text(parts[0].look.font->State().font);
    const std::vector<int> starts = AddParts(text, parts);
    QTextLayout layout;
    text.GiveTo(layout);
    QTextOption option(Qt::AlignLeft | Qt::AlignAbsolute);
    option.setTextDirection(runsLeft ? Qt::RightToLeft : Qt::LeftToRight);
    layout.setTextOption(option);
    layout.beginLayout();
    QTextLine line = layout.createLine();
    line.setLineWidth(ShownText::unlimited);

    // Widths add up, so the places follow from the order.
    double x = 0;
    const auto place = [&](size_t part, bool partRunsLeft)
    {
        const double left = std::exchange(x, x + parts[part].width);
        m_places[part] = {int32_t(std::lround(left)), int32_t(std::lround(x)), partRunsLeft};
    };
    if (runsLeft || std::ranges::any_of(parts, MayRunLeft))
        for (const Spot& spot : InVisualOrder(line, starts))
            place(size_t(spot.part), spot.runsLeft);
    else
        for (size_t part = 0; part < parts.size(); ++part)
            place(part, false);

    for (size_t first = 0, end; first < parts.size(); first = end)
    {
        const Look& look = parts[first].look;
        const auto isAlike = [&](const Part& part)
        { return part.look == look && part.text.empty() == parts[first].text.empty(); };
        end = size_t(std::ranges::find_if_not(parts.subspan(first), isAlike) - parts.begin());
        if (!parts[first].text.empty())
            m_inks.push_back({text.InkOf(line, starts[first], starts[end] - starts[first]), look.colour,
                              look.top + look.font->State().ascent - line.ascent()});
    }
    layout.endLayout();
    for (size_t part = 0; part < parts.size(); ++part)
        if (!parts[part].text.empty())
            AddRules(parts[part].look, m_places[part]);
}

// The toolkit's own lines reach beyond their letters.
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

bool TextLine::RunsLeft(std::u16string_view text) { return View(text).isRightToLeft(); }

void TextLine::Draw(const CanvasPtr& canvas, POINT corner, std::optional<uint32_t> colour) const
{
    if (!canvas)
        return;
    QRect seen = canvas->pixels.rect();
    if (!canvas->clips.empty())
        seen &= canvas->clips.back();
    if (seen.isEmpty())
        return;
    // Apart, for on a ground that is painted already letters take the toolkit seven times as long.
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
