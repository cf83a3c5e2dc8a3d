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

// A requested font.
struct TRICHFONT
{
    std::u16string name;
    int32_t size = 9; // points
    uint32_t style = 0;

    // For the density of this screen. Only the first 31 characters of the name count.
    FontSpec ToSpec() const;
};

// The fonts that a view's items have used. None is freed before the table, so fonts compare by address.
class CFontTable
{
public:
    const TextRuler& Find(const TRICHFONT& font);

private:
    std::vector<std::pair<FontSpec, std::unique_ptr<const TextRuler>>> m_fonts;
};
