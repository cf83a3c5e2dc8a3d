#include "Platform/Graphics/Private/ShownText.h"

#include "Platform/Core/Private/QtText.h"
#include "Platform/Graphics/Private/Emoji.h"

#include <QPainter>

void ShownInk::Draw(QPainter& painter, QPointF corner) const
{
    for (const QGlyphRun& run : glyphs)
        painter.drawGlyphRun(corner, run);
    for (const auto& [place, picture] : emoji)
        painter.drawImage((corner + place).toPoint(), picture);
}

void ShownText::Add(std::u16string_view text, const QFont& font)
{
    for (const Emoji::Piece& piece : Emoji::Split(text, font.pixelSize()))
    {
        if (piece.picture.isNull())
        {
            Append(View(piece.text), font);
            continue;
        }
        m_emoji.push_back({Length(), piece.text.size(), piece.picture});
        AddRoom(piece.picture.width());
    }
}

void ShownText::AddRoom(double width)
{
    // The blank that stands for an emoji: one em wide in the font of the room, and without a direction, as
    // emoji are.
    constexpr QStringView placeholder = u"〓";
    QFont font = m_font;
    font.setLetterSpacing(QFont::AbsoluteSpacing, width - font.pixelSize());
    Append(placeholder, font);
}

void ShownText::Append(QStringView text, const QFont& font)
{
    const int start = Length(), length = int(text.size());
    m_text += text;
    if (!length || font == m_font)
        return;
    if (!m_fonts.empty() && m_fonts.back().start + m_fonts.back().length == start &&
        m_fonts.back().font == font)
        m_fonts.back().length += length;
    else
        m_fonts.push_back({start, length, font});
}

size_t ShownText::UnitsBefore(int position) const
{
    auto units = size_t(position);
    for (const Replaced& emoji : m_emoji)
        if (emoji.position < position)
            units += emoji.units - 1;
    return units;
}

void ShownText::GiveTo(QTextLayout& layout) const
{
    QList<QTextLayout::FormatRange> formats;
    for (const Range& range : m_fonts)
    {
        formats.push_back({range.start, range.length, {}});
        formats.back().format.setFont(range.font);
    }
    layout.setText(m_text);
    layout.setFont(m_font);
    layout.setFormats(formats);
}

ShownInk ShownText::InkOf(const QTextLine& line, int start, int length) const
{
    ShownInk ink;
    const int end = start + length;
    const auto addLetters = [&](int to)
    {
        if (to > start)
            ink.glyphs += line.glyphRuns(start, to - start);
    };
    for (const auto& [position, units, picture] : m_emoji)
    {
        if (position < start || position >= end)
            continue;
        addLetters(position);
        start = position + 1;
        const QPointF pen = line.glyphRuns(position, 1).value(0).positions().value(0);
        ink.emoji.emplace_back(pen - QPointF(0, Emoji::Ascent(picture)), picture);
    }
    addLetters(end);
    return ink;
}
