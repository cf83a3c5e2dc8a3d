#pragma once

#include "Platform/Graphics/FontSpec.h"

#include <memory>
#include <string_view>
#include <vector>

struct TextRulerState;

// Measures text for code that breaks its own lines. Widths are pixels, and those of neighbours add up.
class TextRuler
{
public:
    struct Cluster // see Clusters.h
    {
        std::u16string text;
        double width;
        // This cluster and the one before it are letters that join, as those of Arabic do.
        bool isJoined = false;
    };

    explicit TextRuler(const FontSpec& font);
    ~TextRuler();

    // The height of a line.
    int32_t GetHeight() const;
    std::vector<Cluster> Measure(std::u16string_view text) const;

    // For the platform itself.
    const TextRulerState& State() const { return *m_state; }

private:
    const std::unique_ptr<TextRulerState> m_state;
};
