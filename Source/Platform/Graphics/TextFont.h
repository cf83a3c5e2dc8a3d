#pragma once

#include "Platform/Graphics/Canvas.h"

#include <string>

struct FontSpec
{
    // Where it is not installed, or lacks a character, the font of the room stands in.
    std::u16string face;
    int32_t pixels = 12;
    bool isBold = false;
    bool isItalic = false;
    bool isUnderlined = false;
    bool isStruckOut = false;

    bool operator==(const FontSpec&) const = default;
};

// One cluster (see Clusters.h) as one font draws it.
struct TextCluster
{
    std::u16string text;
    int32_t width; // in pixels; 0 for what shows nothing
};
using TextClusterPtr = std::shared_ptr<const TextCluster>;

// Measures and draws text cluster by cluster, for those who break their own lines; all in pixels, and so not
// on a scaled canvas. Shaping is what costs: the font remembers the clusters that it was asked for lately,
// and whoever keeps one never pays for it again.
class TextFont
{
public:
    explicit TextFont(const FontSpec& spec);
    ~TextFont();

    // Of a line, in pixels.
    int32_t GetHeight() const;
    TextClusterPtr Shape(std::u16string_view cluster) const;
    // As one line.
    SIZE Measure(std::u16string_view text) const;

    // Clusters of this font, side by side from the top left corner of their line. The colour is 0xAARRGGBB.
    void Draw(const CanvasPtr& canvas, POINT corner, std::span<const TextCluster* const> clusters,
              uint32_t colour, bool addsUnderline = false) const;
    void Draw(const CanvasPtr& canvas, POINT corner, std::u16string_view text, uint32_t colour) const;

private:
    struct State;
    const std::unique_ptr<State> m_state;
};
using TextFontPtr = std::shared_ptr<const TextFont>;
