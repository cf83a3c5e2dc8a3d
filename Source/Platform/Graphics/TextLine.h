#pragma once

#include "Platform/Graphics/Canvas.h"
#include "Platform/Graphics/TextRuler.h"

#include <optional>

// A line of text that is shaped as a whole: letters join and run as their scripts have it, whatever stands
// between them. All in pixels, from the top left corner.
class TextLine
{
public:
    struct Look
    {
        const TextRuler* font;
        uint32_t colour; // 0xAARRGGBB
        bool isUnderlined;
        int32_t top;

        bool operator==(const Look&) const = default;
    };
    // A cluster as its ruler gave it; without a text, room for a picture of the caller's.
    struct Part
    {
        std::u16string_view text;
        double width;
        Look look;
        // Neighbours with the same number, other than 0, are laid out as if they stood alone, and do not
        // change the direction of the text beside them.
        uint32_t isolate = 0;
    };
    struct Place
    {
        int32_t left;
        int32_t right;
        bool runsLeft; // what follows in its word stands to the left
    };

    // A line that runs to the left begins at its right end. Within the line each script keeps its own
    // direction.
    TextLine(std::span<const Part> parts, bool runsLeft);
    ~TextLine();
    // Whether the first letter that has a direction belongs to a script that runs to the left.
    static bool RunsLeft(std::u16string_view text);

    // The place of each part.
    const std::vector<Place>& GetPlaces() const { return m_places; }
    // A colour that is given replaces those of the parts.
    void Draw(const CanvasPtr& canvas, POINT corner, std::optional<uint32_t> colour = {}) const;

private:
    struct Ink;
    struct Rule
    {
        RECT place;
        uint32_t colour;
    };

    void AddRules(const Look& look, const Place& place);

    std::vector<Place> m_places;
    RECT m_reach; // holds all that is drawn
    std::vector<Ink> m_inks;
    std::vector<Rule> m_rules; // under the letters, or through them
};

// MeasureText and DrawText are for a text that looks the same from end to end.
SIZE MeasureText(std::u16string_view text, const FontSpec& font);
void DrawText(const CanvasPtr& canvas, POINT corner, std::u16string_view text, const FontSpec& font,
              uint32_t colour);
