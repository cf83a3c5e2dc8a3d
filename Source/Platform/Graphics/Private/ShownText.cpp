#include "Platform/Graphics/Private/ShownText.h"

#include "Platform/Core/Clusters.h"
#include "Platform/Core/Private/QtText.h"
#include "Platform/Graphics/Private/Emoji.h"

#include <QPainter>

#include <fontconfig/fontconfig.h>

namespace
{
// Invisible characters that turn the letters after them round.
bool Turns(char32_t c) { return (c >= 0x202A && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069); }

bool IsSeen(char32_t c) { return QChar::isPrint(c) && !QChar::isSpace(c); }

bool IsInAnyFont(char32_t c)
{
    const FcFontSet* const fonts = FcConfigGetFonts(nullptr, FcSetSystem);
    const auto has = [=](FcPattern* font)
    {
        FcCharSet* characters = nullptr;
        return FcPatternGetCharSet(font, FC_CHARSET, 0, &characters) == FcResultMatch &&
               FcCharSetHasChar(characters, c);
    };
    return fonts && std::any_of(fonts->fonts, fonts->fonts + fonts->nfont, has);
}

constexpr char16_t nothing = 0x200B;

// What the toolkit is given in place of a character; 0 for the character itself.
char16_t StandInFor(char32_t c)
{
    // A name with such a character would turn the words after it. Letters run as they should without it.
    if (Turns(c))
        return nothing;
    // The toolkit would search all fonts for the character in vain, once for each script and size.
    if (IsSeen(c) && !IsInAnyFont(c))
        return QChar::isMark(c) ? nothing : u'□';
    return 0;
}
} // namespace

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
            AddLetters(piece.text, font);
            continue;
        }
        m_emoji.push_back({Length(), piece.text.size(), piece.picture});
        AddRoom(piece.picture.width());
    }
}

void ShownText::AddLetters(std::u16string_view text, const QFont& font)
{
    const int start = Length();
    Append(View(text), font);
    for (size_t at = 0, next; at < text.size(); at = next)
    {
        const char32_t c = Util::Text::CharacterAt(text, at);
        next = at + (c > 0xFFFF ? 2 : 1);
        if (const char16_t standIn = Util::Text::StandsAlone(text[at]) ? 0 : StandInFor(c))
        {
            const auto unit = m_text.begin() + start + qsizetype(at);
            std::fill_n(unit, next - at, nothing);
            *unit = standIn;
        }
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

void ShownText::AddInvisible(char16_t invisible)
{
    // The sign is not drawn, so the toolkit need not look for a font that has it.
    QFont font = m_font;
    font.setStyleStrategy(QFont::NoFontMerging);
    Append({&invisible, 1}, font);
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
