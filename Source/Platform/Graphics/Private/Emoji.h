#pragma once

#include <QImage>

#include <string>
#include <vector>

// Emoji are pictures: in texts, and in place of many a picture file.
namespace Emoji
{
// Draws an emoji so many pixels high, or one less. Null when the font lacks the emoji. Signs that the font
// does not join to one emoji stand side by side.
QImage Draw(std::u16string_view emoji, int height);
// The picture of an emoji in a text: as high as the letters of a font of that size.
QImage InText(std::u16string_view emoji, int fontPixels);
// How much of such a picture stands above the baseline of the text.
int Ascent(const QImage& inText);

struct Piece
{
    std::u16string_view text;
    QImage picture; // null for what is no emoji of the font
};
// Divides a text into its emoji and the stretches between them.
std::vector<Piece> Split(std::u16string_view text, int fontPixels);

// The emoji that the table Resources/Pictures/Emoji.ini names for a picture that has no file; empty for none.
// The path is a plain one, without an alias.
std::u16string StandingFor(std::u16string_view path);
} // namespace Emoji
