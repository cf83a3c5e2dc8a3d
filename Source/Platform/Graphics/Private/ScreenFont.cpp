#include "Platform/Graphics/Private/ScreenFont.h"

#include <QFontDatabase>

QFont ScreenFont(const FontSpec& spec)
{
    constexpr char room[] = "Noto Sans CJK SC", boxes[] = "Room Boxes";
    // Spares a search through all fonts for scripts that few have; Tools/boxes tells how.
    [[maybe_unused]] static const int added = QFontDatabase::addApplicationFont(":/Boxes.ttf");

    // Whatever face is asked for: all texts hold Chinese characters. The boxes hide the font that stands
    // before them, so that is named again. Unless the font of the emoji is named, any font that has them in
    // black and white comes first.
    QFont font(QStringList{room, boxes, room, "Noto Color Emoji", QString::fromStdU16String(spec.face),
                           "sans-serif"});
    font.setPixelSize(std::max(1, spec.pixels));
    font.setBold(spec.isBold);
    font.setItalic(spec.isItalic);
    font.setHintingPreference(QFont::PreferVerticalHinting);
    font.setKerning(false); // so that the widths of letters add up
    return font;
}
