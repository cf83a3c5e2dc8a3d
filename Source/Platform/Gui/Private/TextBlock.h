#pragma once

#include "Platform/Core/Geometry.h"
#include "Platform/Graphics/Private/ShownText.h"

#include <string>

// A text that is shaped once and drawn often. All sizes are pixels.
class QVTextBlock
{
public:
    void SetText(std::u16string_view text);
    const std::u16string& GetText() const { return m_text; }
    // Breaks lines at the width, instead of ending in "…".
    void SetWrap(bool wrap);

    // The room it needs; a width of 0 is no limit.
    SIZE Measure(const QFont& font, int width) const;
    // An axis without an edge (QVNode::Edge) is centred.
    void Draw(QPainter& painter, const QFont& font, const QRect& box, uint8_t align) const;

private:
    struct Line
    {
        ShownInk ink;
        double width;
        double ascent;
        double descent;
    };
    struct Shape
    {
        QFont font;
        int width = -1;
        size_t mostLines = 0;
        std::vector<Line> lines;
    };

    static Line Keep(const ShownText& text, const QTextLine& line);
    // Ends in "…" where the width ends.
    static Line Shorten(std::u16string text, const QFont& font, int width);
    const Shape& ShapeFor(const QFont& font, int width, size_t mostLines) const;

    std::u16string m_text;
    bool m_wrap = false;
    mutable Shape m_shape;
};
