#include "Platform/Core/Clusters.h"
#include "Platform/Core/Private/QtText.h"
#include "Platform/Graphics/Private/Emoji.h"
#include "Platform/Graphics/Private/ScreenFont.h"
#include "Platform/Graphics/Private/ShownText.h"
#include "Platform/Graphics/Private/TextRulerState.h"

#include <QFontDatabase>
#include <QTextLayout>

#include <cmath>

namespace
{
// The face that is asked for comes first, where it is installed.
QFont FontOf(const FontSpec& spec)
{
    QFont font = ScreenFont(spec);
    if (const QString face = QString::fromStdU16String(spec.face); QFontDatabase::hasFamily(face))
        font.setFamilies(QStringList(face) + font.families());
    return font;
}

bool HasJoiningLetter(std::u16string_view cluster)
{
    return QChar::joiningType(cluster[0]) != QChar::Joining_None;
}

bool RunsLeft(std::u16string_view cluster) { return View(cluster).isRightToLeft(); }
} // namespace

TextRulerState::TextRulerState(const FontSpec& wanted)
    : spec(wanted),
      font(FontOf(spec)),
      ascent(QFontMetrics(font).ascent()),
      height(ascent + QFontMetrics(font).descent()),
      wide(QFontMetricsF(font).horizontalAdvance(u'口'))
{
    letters.fill(-1);
}

std::optional<double> TextRulerState::WidthAlone(std::u16string_view cluster)
{
    const char16_t first = cluster[0];
    if (first < u' ')
        return 0;
    if (cluster.size() == 1 && Util::Text::StandsAlone(first))
    {
        if (first >= letters.size())
            return wide;
        if (letters[first] < 0)
            letters[first] = float(QFontMetricsF(font).horizontalAdvance(first));
        return letters[first];
    }
    const bool isEmoji = Util::Text::EmojiLength(cluster) == cluster.size(); // without an accent on it
    const QImage emoji = isEmoji ? Emoji::InText(cluster, font.pixelSize()) : QImage();
    return emoji.isNull() ? std::nullopt : std::optional<double>(emoji.width());
}

void TextRulerState::MeasureTogether(std::span<TextRuler::Cluster> clusters) const
{
    ShownText text(font);
    std::vector<int> ends;
    for (const TextRuler::Cluster& cluster : clusters)
    {
        text.Add(cluster.text, font);
        ends.push_back(text.Length());
    }
    QTextLayout layout;
    text.GiveTo(layout);
    layout.beginLayout();
    QTextLine line = layout.createLine();
    line.setLineWidth(ShownText::unlimited);
    int start = 0;
    for (size_t index = 0; index < clusters.size(); ++index)
    {
        const int end = ends[index];
        clusters[index].width = std::abs(line.cursorToX(end) - line.cursorToX(start));
        start = end;
    }
    layout.endLayout();
}

TextRuler::TextRuler(const FontSpec& font) : m_state(std::make_unique<TextRulerState>(font)) {}
TextRuler::~TextRuler() = default;

int32_t TextRuler::GetHeight() const { return m_state->height; }

std::vector<TextRuler::Cluster> TextRuler::Measure(std::u16string_view text) const
{
    std::vector<Cluster> clusters;
    clusters.reserve(text.size());
    size_t measured = 0;
    const auto measureRest = [&]
    {
        if (measured < clusters.size())
            m_state->MeasureTogether(std::span(clusters).subspan(measured));
        measured = clusters.size();
    };
    for (const std::u16string_view cluster : Util::Text::SplitClusters(text))
    {
        const std::optional<double> width = m_state->WidthAlone(cluster);
        // Where the direction changes, the toolkit's cursorToX gives the wrong edge, so each stretch of one
        // direction is measured by itself.
        if (width || (!clusters.empty() && RunsLeft(cluster) != RunsLeft(clusters.back().text)))
            measureRest();
        const bool isJoined =
            !clusters.empty() && HasJoiningLetter(cluster) && HasJoiningLetter(clusters.back().text);
        clusters.push_back({std::u16string(cluster), width.value_or(0), isJoined});
        measured += width.has_value();
    }
    measureRest();
    return clusters;
}
