#pragma once

#include "Platform/Graphics/TextRuler.h"

#include <vector>

namespace FontStyle
{
enum : uint32_t
{
    Bold = 1,
    Italic = 2,
    Underline = 4,
    StrikeOut = 8
};
}

// A font as it is asked for.
struct TRICHFONT
{
    std::u16string name;
    int32_t size = 9; // points
    uint32_t style = 0;

    // In the pixels of this screen. Of the name, 31 characters count.
    FontSpec ToSpec() const;
};

// The fonts that the items of one view have used. They stay as long as it does, so an address names a font.
class CFontTable
{
public:
    const TextRuler& Find(const TRICHFONT& font);

private:
    std::vector<std::pair<FontSpec, std::unique_ptr<const TextRuler>>> m_fonts;
};
