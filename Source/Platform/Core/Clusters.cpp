#include "Platform/Core/Clusters.h"

#include "Platform/Core/Private/QtText.h"

#include <QTextBoundaryFinder>

#include <algorithm>

using Util::Text::CharacterAt;

namespace
{
constexpr char16_t nonJoiner = 0x200C;
constexpr char16_t joiner = 0x200D;
constexpr char16_t asText = 0xFE0E;
constexpr char16_t asEmoji = 0xFE0F;
constexpr char16_t keycap = 0x20E3;

bool IsSeen(char32_t c) { return QChar::isPrint(c) && !QChar::isSpace(c) && !QChar::isMark(c); }
// Digits, # and * are text, unless a keycap goes round them.
bool IsKey(char32_t c) { return (c >= u'0' && c <= u'9') || c == u'#' || c == u'*'; }
bool IsFlagLetter(char32_t c) { return c >= 0x1F1E6 && c <= 0x1F1FF; }
bool IsSkinTone(char32_t c) { return c >= 0x1F3FB && c <= 0x1F3FF; }
bool IsTag(char32_t c) { return c >= 0xE0020 && c <= 0xE007F; }
bool IsPictograph(char32_t c) { return c >= 0x1F000 && c < 0x1FC00; }
// Arrows, signs and dingbats. Most are text, unless something makes them emoji.
bool IsSymbol(char32_t c) { return c >= 0x2190 && c < 0x2C00; }

// The symbols that are emoji by themselves.
bool IsColourful(char16_t c)
{
    constexpr std::pair<char16_t, char16_t> ranges[] = {
        {0x231A, 0x231B}, {0x23E9, 0x23EC}, {0x23F0, 0x23F0}, {0x23F3, 0x23F3}, {0x25FD, 0x25FE},
        {0x2614, 0x2615}, {0x2648, 0x2653}, {0x267F, 0x267F}, {0x2693, 0x2693}, {0x26A1, 0x26A1},
        {0x26AA, 0x26AB}, {0x26BD, 0x26BE}, {0x26C4, 0x26C5}, {0x26CE, 0x26CE}, {0x26D4, 0x26D4},
        {0x26EA, 0x26EA}, {0x26F2, 0x26F3}, {0x26F5, 0x26F5}, {0x26FA, 0x26FA}, {0x26FD, 0x26FD},
        {0x2705, 0x2705}, {0x270A, 0x270B}, {0x2728, 0x2728}, {0x274C, 0x274C}, {0x274E, 0x274E},
        {0x2753, 0x2755}, {0x2757, 0x2757}, {0x2795, 0x2797}, {0x27B0, 0x27B0}, {0x27BF, 0x27BF},
        {0x2B1B, 0x2B1C}, {0x2B50, 0x2B50}, {0x2B55, 0x2B55}};
    return std::ranges::any_of(ranges,
                               [=](const auto& range) { return c >= range.first && c <= range.second; });
}

// The length of one sign, with all that changes its looks; 0 for a character that no emoji is made of.
size_t SignLength(std::u16string_view text)
{
    const char32_t sign = CharacterAt(text, 0);
    size_t length = sign > 0xFFFF ? 2 : 1;
    const char32_t next = CharacterAt(text, length);
    const bool isMadeEmoji = IsKey(sign) ? CharacterAt(text, length + (next == asEmoji)) == keycap
                                         : next == asEmoji && IsSeen(sign);
    if (next == asText || !(IsPictograph(sign) || IsSymbol(sign) || isMadeEmoji))
        return 0;
    length += next == asEmoji;
    while (IsSkinTone(CharacterAt(text, length)) || IsTag(CharacterAt(text, length)))
        length += 2;
    return length + (CharacterAt(text, length) == keycap);
}

// Whether a cluster goes on at this place, which is not the first. After a letter of Thai, Khmer or an Indian
// script the toolkit cuts off whatever belongs to no script: accents, and the halves of a pair of units.
bool GoesOn(std::u16string_view text, size_t at)
{
    const char16_t before = text[at - 1];
    const char32_t c = CharacterAt(text, at);
    if (QChar::isHighSurrogate(before) && QChar::isLowSurrogate(text[at]))
        return true;
    const bool isBreak =
        before < u' ' || before == QChar::LineSeparator || before == QChar::ParagraphSeparator;
    return isBreak ? before == u'\r' && c == u'\n' : QChar::isMark(c) || c == joiner || c == nonJoiner;
}
} // namespace

char32_t Util::Text::CharacterAt(std::u16string_view text, size_t at)
{
    if (at >= text.size())
        return 0;
    return at + 1 < text.size() && QChar::isHighSurrogate(text[at]) && QChar::isLowSurrogate(text[at + 1])
               ? QChar::surrogateToUcs4(text[at], text[at + 1])
               : text[at];
}

size_t Util::Text::EmojiLength(std::u16string_view text)
{
    if (IsFlagLetter(CharacterAt(text, 0)))
        return IsFlagLetter(CharacterAt(text, 2)) ? 4 : 2;
    size_t length = SignLength(text);
    while (length && CharacterAt(text, length) == joiner)
        length += 1 + SignLength(text.substr(length + 1));
    return length == 1 && !IsColourful(text[0]) ? 0 : length;
}

std::vector<std::u16string_view> Util::Text::SplitClusters(std::u16string_view text)
{
    std::vector<std::u16string_view> clusters;
    // The toolkit cuts flags apart after another emoji, and an emoji in two after Thai, Hindi or Khmer.
    for (size_t start = 0, end; start < text.size(); start = end)
    {
        if (const size_t emoji = EmojiLength(text.substr(start)))
        {
            clusters.push_back(text.substr(start, emoji));
            end = start + emoji;
            continue;
        }
        for (end = start + 1; end < text.size() && !EmojiLength(text.substr(end));)
            ++end;
        QTextBoundaryFinder finder(QTextBoundaryFinder::Grapheme, View(text.substr(start, end - start)));
        for (qsizetype from = 0, to; (to = finder.toNextBoundary()) > 0; from = to)
        {
            const auto cluster = text.substr(start + size_t(from), size_t(to - from));
            if (const size_t at = start + size_t(from); at > 0 && GoesOn(text, at))
                clusters.back() = {clusters.back().data(), clusters.back().size() + cluster.size()};
            else
                clusters.push_back(cluster);
        }
    }
    return clusters;
}

std::u16string_view Util::Text::CutAtCluster(std::u16string_view text, size_t units)
{
    if (text.size() <= units)
        return text;
    // The character after the cut, which may be a pair of units, tells whether a cluster ends there.
    size_t kept = 0;
    for (const std::u16string_view cluster : SplitClusters(text.substr(0, units + 2)))
    {
        if (kept + cluster.size() > units)
            break;
        kept += cluster.size();
    }
    return text.substr(0, kept);
}
