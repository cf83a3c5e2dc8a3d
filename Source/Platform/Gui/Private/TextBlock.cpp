#include "Platform/Gui/Private/TextBlock.h"

#include "Platform/Core/Clusters.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/Private/Node.h"

#include <QFontMetricsF>
#include <QPainter>

#include <cmath>

namespace
{
// Chinese characters and capitals stand in the middle of a line when their base line lies so far below it,
// whatever room the font leaves above and below.
constexpr double baselineBelowMiddle = 0.38;
constexpr double lineHeight = 1.4;
// A width that went through whole units may have lost a pixel.
constexpr double tolerance = 1.0;
constexpr char16_t lineSeparator = 0x2028;
// The most lines that are shaped of a text. Nobody scrolls through more.
constexpr size_t manyLines = 10'000;

int LineHeight(const QFont& font) { return int(std::ceil(font.pixelSize() * lineHeight)); }

QTextOption BreakingAt(QTextOption::WrapMode places)
{
    QTextOption option;
    option.setWrapMode(places);
    return option;
}

// How many UTF-16 units of the text fit into the width.
size_t CountFitting(std::u16string_view text, const QFont& font, double width)
{
    const ShownText shown(text, font);
    QTextLayout layout;
    shown.GiveTo(layout);
    layout.setTextOption(BreakingAt(QTextOption::WrapAnywhere));
    layout.beginLayout();
    QTextLine line = layout.createLine();
    line.setLineWidth(width);
    // The toolkit puts at least one character into a line, even if that is too wide.
    const int fitting = line.naturalTextWidth() > width ? 0 : line.textLength();
    layout.endLayout();
    return shown.UnitsBefore(fitting);
}
} // namespace

QVTextBlock::Line QVTextBlock::Shorten(std::u16string text, const QFont& font, int width)
{
    std::ranges::replace(text, lineSeparator, u' ');
    constexpr double hair = 0.1; // without it, a text that fits exactly would be cut
    if (CountFitting(text, font, width + hair) < text.size())
    {
        const double room = width + hair - QFontMetricsF(font).horizontalAdvance(u'…');
        text = std::u16string(Util::Text::TrimRight(text.substr(0, CountFitting(text, font, room)))) + u'…';
    }
    const ShownText shown(text, font);
    QTextLayout layout;
    shown.GiveTo(layout);
    layout.beginLayout();
    QTextLine line = layout.createLine();
    line.setLineWidth(ShownText::unlimited);
    const Line kept = Keep(shown, line);
    layout.endLayout();
    return kept;
}

QVTextBlock::Line QVTextBlock::Keep(const ShownText& text, const QTextLine& line)
{
    return {text.InkOf(line, line.textStart(), line.textLength()), line.naturalTextWidth(), line.ascent(),
            line.descent()};
}

void QVTextBlock::SetText(std::u16string_view text)
{
    m_text = text;
    m_shape.width = -1;
}

void QVTextBlock::SetWrap(bool wrap)
{
    m_wrap = wrap;
    m_shape.width = -1;
}

const QVTextBlock::Shape& QVTextBlock::ShapeFor(const QFont& font, int width, size_t mostLines) const
{
    if (m_shape.width == width && m_shape.mostLines == mostLines && m_shape.font == font)
        return m_shape;
    // A line that was measured without a limit is drawn as it is where it fits.
    if (m_shape.width == 0 && m_shape.font == font && m_shape.lines.size() == 1 &&
        m_shape.lines[0].width <= width + tolerance)
        return m_shape;
    m_shape = {font, width, mostLines, {}};

    // Only so much of a long text is shaped: no screen shows more of it, however narrow its letters are. A
    // name of a few letters may have hundreds of accents.
    constexpr size_t widestScreen = 4096;
    constexpr size_t unitsInAPixel = 2;
    constexpr size_t unitsInAName = 1000;
    const size_t mostUnits = unitsInAPixel * (width ? size_t(width) : widestScreen) * mostLines;
    std::u16string text(
        Util::Text::CutAtCluster(m_text, std::clamp(mostUnits, unitsInAName, ShownText::longest)));
    std::ranges::replace(text, u'\n', m_wrap ? lineSeparator : u' ');
    const ShownText shown(text, font);
    QTextLayout layout;
    shown.GiveTo(layout);
    layout.setTextOption(
        BreakingAt(m_wrap ? QTextOption::WrapAtWordBoundaryOrAnywhere : QTextOption::NoWrap));
    layout.beginLayout();
    for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine())
    {
        line.setLineWidth(m_wrap && width ? width + tolerance : ShownText::unlimited);
        const bool fits = !width || (line.textStart() + line.textLength() == shown.Length() &&
                                     line.naturalTextWidth() <= width + tolerance);
        if (m_shape.lines.size() + 1 == mostLines && !fits)
        {
            m_shape.lines.push_back(Shorten(text.substr(shown.UnitsBefore(line.textStart())), font, width));
            break;
        }
        m_shape.lines.push_back(Keep(shown, line));
    }
    layout.endLayout();
    return m_shape;
}

SIZE QVTextBlock::Measure(const QFont& font, int width) const
{
    // An empty text does not load the font, because many labels get their text later, and some never.
    if (m_text.empty())
        return {0, LineHeight(font)};
    const Shape& shape = ShapeFor(font, width, m_wrap ? manyLines : 1);
    double widest = 0;
    for (const Line& line : shape.lines)
        widest = std::max(widest, line.width);
    return {int32_t(std::ceil(widest)), int32_t(std::max<size_t>(shape.lines.size(), 1)) * LineHeight(font)};
}

void QVTextBlock::Draw(QPainter& painter, const QFont& font, const QRect& box, uint8_t align) const
{
    if (m_text.empty() || box.width() <= 0)
        return;
    const int height = LineHeight(font);
    const size_t mostLines = m_wrap ? std::max(1, box.height() / height) : 1;
    const Shape& shape = ShapeFor(font, box.width(), mostLines);

    const int free = box.height() - int(shape.lines.size()) * height;
    double middle = box.top() + height / 2.0 +
                    (align & QVNode::Top      ? 0
                     : align & QVNode::Bottom ? free
                                              : free / 2.0);
    for (const Line& line : shape.lines)
    {
        const double room = box.width() - line.width;
        const double x = box.left() + (align & QVNode::Left ? 0 : align & QVNode::Right ? room : room / 2);
        const double baseline = middle + font.pixelSize() * baselineBelowMiddle;
        // However many accents are piled on a letter, they stay in their line. Some letters stand a little
        // lower than their font says.
        const double top = std::min(middle - height / 2.0, baseline - line.ascent);
        const double bottom =
            std::max(middle + height / 2.0, baseline + line.descent) + font.pixelSize() / 8.0;
        painter.save();
        painter.setClipRect(QRectF(box.left() - height, top, box.width() + 2 * height, bottom - top),
                            Qt::IntersectClip);
        line.ink.Draw(painter, {std::round(x), std::round(baseline) - line.ascent});
        painter.restore();
        middle += height;
    }
}
