#include "ZRMain_old/App/Plugin/Chat/LXChatView/UIBase/Font.h"

#include "Platform/Gui/Dpi.h"

FontSpec TRICHFONT::ToSpec() const
{
    constexpr size_t longestName = 31;
    return {.face = name.substr(0, longestName),
            .pixels = Util::QV::DPI::ScaleY(size * 96 / 72),
            .isBold = bool(style & FontStyle::Bold),
            .isItalic = bool(style & FontStyle::Italic),
            .isUnderlined = bool(style & FontStyle::Underline),
            .isStruckOut = bool(style & FontStyle::StrikeOut)};
}

const TextRuler& CFontTable::Find(const TRICHFONT& font)
{
    const FontSpec wanted = font.ToSpec();
    for (const auto& [spec, known] : m_fonts)
        if (spec == wanted)
            return *known;
    return *m_fonts.emplace_back(wanted, std::make_unique<TextRuler>(wanted)).second;
}
