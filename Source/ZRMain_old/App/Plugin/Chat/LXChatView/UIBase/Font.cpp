#include "ZRMain_old/App/Plugin/Chat/LXChatView/UIBase/Font.h"

#include "Platform/Core/Clock.h"
#include "Platform/Gui/Dpi.h"

#include <algorithm>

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

TextFontPtr GetCachedFont(const FontSpec& spec)
{
    constexpr size_t roomFor = 50;
    constexpr uint64_t idleAfter = 1000;
    struct Entry
    {
        FontSpec spec;
        TextFontPtr font;
        uint64_t lastUse;
    };
    // Never freed: no font may end after the screen has.
    static auto& cache = *new std::vector<Entry>;

    const uint64_t now = Clock::Now64();
    if (const auto known = std::ranges::find(cache, spec, &Entry::spec); known != cache.end())
    {
        known->lastUse = now;
        return known->font;
    }
    if (cache.size() > roomFor)
        std::erase_if(cache, [=](const Entry& entry) { return now - entry.lastUse > idleAfter; });
    return cache.emplace_back(spec, std::make_shared<TextFont>(spec), now).font;
}

const TextFont& CFontTable::Find(const TRICHFONT& font)
{
    const FontSpec wanted = font.ToSpec();
    for (const auto& [spec, known] : m_fonts)
        if (spec == wanted)
            return *known;
    return *m_fonts.emplace_back(wanted, GetCachedFont(wanted)).second;
}
