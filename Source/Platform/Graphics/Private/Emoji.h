#pragma once

#include <QImage>

#include <string>
#include <vector>

// Emoji are pictures: in texts, and in place of many a picture file.
namespace Emoji
{
// So many pixels high, or one less. Null for one that the font lacks; one that is joined of signs that the
// font does not join comes out as these, side by side.
QImage Draw(std::u16string_view emoji, int height);
// As high as the letters of such a font.
QImage InText(std::u16string_view emoji, int fontPixels);
// What of it stands above the baseline of the text.
int Ascent(const QImage& inText);

struct Piece
{
    std::u16string_view text;
    QImage picture; // null for what is no emoji of the font
};
// The whole text, in order.
std::vector<Piece> Split(std::u16string_view text, int fontPixels);

// The one that the table Resources/Pictures/Emoji.ini names for a picture that has no file; empty for none.
// The path is a plain one, without an alias.
std::u16string StandingFor(std::u16string_view path);
} // namespace Emoji
