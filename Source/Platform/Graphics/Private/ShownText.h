#pragma once

#include <QGlyphRun>
#include <QImage>
#include <QTextLayout>

// What is drawn of a stretch of text, from the top left corner of its layout.
struct ShownInk
{
    void Draw(QPainter& painter, QPointF corner) const;

    QList<QGlyphRun> glyphs;
    std::vector<std::pair<QPointF, QImage>> emoji;
};

// A text as the toolkit is given it. Left to itself, the toolkit takes many emoji apart: so they are pictures
// here, and in the place of each it shapes a sign of its width that has no direction of its own.
class ShownText
{
public:
    // The width of a line that ends where its text does.
    static constexpr double unlimited = 1e6;
    // No label shows more units of a text. To break lines takes a time that grows with the square of the
    // longest word: for 1 MB, half a minute.
    static constexpr size_t longest = 10'000;

    explicit ShownText(const QFont& font) : m_font(font) {}
    ShownText(std::u16string_view text, const QFont& font) : ShownText(font) { Add(text, font); }

    void Add(std::u16string_view text, const QFont& font);
    // Leaves room for something that the caller draws.
    void AddRoom(double width);
    // Text that is added between OpenIsolate and CloseIsolate is laid out as if it stood alone, and does not
    // change the direction of the text beside it.
    void OpenIsolate() { AddInvisible(0x2068); }
    void CloseIsolate() { AddInvisible(0x2069); }
    // The length of the text in the layout, where an emoji is one unit.
    int Length() const { return int(m_text.size()); }
    // How many units of the text that was added stand before a place in the layout.
    size_t UnitsBefore(int position) const;

    // Sets text and fonts of the layout, in which the caller makes the lines.
    void GiveTo(QTextLayout& layout) const;
    // To be called between the layout's beginLayout and endLayout.
    ShownInk InkOf(const QTextLine& line, int start, int length) const;

private:
    struct Range
    {
        int start;
        int length;
        QFont font;
    };

    struct Replaced
    {
        int position;
        size_t units;
        QImage picture;
    };

    void AddLetters(std::u16string_view text, const QFont& font);
    void Append(QStringView text, const QFont& font);
    void AddInvisible(char16_t invisible);

    const QFont m_font;
    QString m_text;
    std::vector<Range> m_fonts; // where the font is not m_font
    std::vector<Replaced> m_emoji;
};
