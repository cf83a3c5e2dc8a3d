#pragma once

#include "Platform/Graphics/TextRuler.h"

#include <QFontMetrics>

#include <array>
#include <optional>
#include <span>

struct TextRulerState
{
    explicit TextRulerState(const FontSpec& wanted);

    // Nothing for a cluster whose width depends on its neighbours.
    std::optional<double> WidthAlone(std::u16string_view cluster);
    void MeasureTogether(std::span<TextRuler::Cluster> clusters) const;

    const FontSpec spec;
    const QFont font;
    const int ascent, height;
    const double wide;                // a Chinese character, or its punctuation
    std::array<float, 0x300> letters; // below 0 before they are measured
};
