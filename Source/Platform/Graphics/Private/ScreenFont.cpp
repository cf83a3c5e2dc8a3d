#include "Platform/Graphics/Private/ScreenFont.h"

#include <QFontDatabase>

QFont ScreenFont(const FontSpec& spec)
{
    constexpr char room[] = "Noto Sans CJK SC", boxes[] = "Room Boxes";
    // The font of boxes spares a search through all fonts for scripts that few of them have; Tools/boxes
    // tells how.
    [[maybe_unused]] static const int added = QFontDatabase::addApplicationFont(":/Boxes.ttf");

    // The font of the room comes first, whatever face is asked for, since all texts hold Chinese characters.
    // The font of boxes hides the one that is named before it, so the font of the room is named again after
    // it. The emoji's font has to be named, or any font that has them in black and white would be taken.
    QFont font(QStringList{room, boxes, room, "Noto Color Emoji", QString::fromStdU16String(spec.face),
                           "sans-serif"});
    font.setPixelSize(std::max(1, spec.pixels));
    font.setBold(spec.isBold);
    font.setItalic(spec.isItalic);
    font.setHintingPreference(QFont::PreferVerticalHinting);
    font.setKerning(false); // so that the widths of letters add up
    return font;
}
