#pragma once

#include <string_view>
#include <vector>

// A cluster is what a reader takes for one character: a letter with its accents, an emoji with all that is
// joined to it, CR LF.
namespace Util::Text
{
// Views into the text.
std::vector<std::u16string_view> SplitClusters(std::u16string_view text);
// The whole clusters at the start of the text that fit into so many UTF-16 units.
std::u16string_view CutAtCluster(std::u16string_view text, size_t units);

// Latin letters, Chinese characters and their punctuation: each is a cluster of its own, and most texts hold
// nothing else.
constexpr bool StandsAlone(char16_t c)
{
    return (c >= u' ' && c < 0x300) || (c >= 0x3000 && c < 0x302A) || (c >= 0x4E00 && c < 0xA000) ||
           (c >= 0xFF00 && c < 0xFF60);
}

// The character that begins at this unit, which may be a pair of units; 0 behind the end.
char32_t CharacterAt(std::u16string_view text, size_t at);

// The length of the emoji that the text begins with, in UTF-16 units; 0 when it begins with anything else. An
// emoji is known by its form, so the font may lack it.
size_t EmojiLength(std::u16string_view text);
} // namespace Util::Text
