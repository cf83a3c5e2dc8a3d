#include "Platform/Graphics/TextFont.h"

#include "Platform/Core/Clusters.h"
#include "Platform/Core/Private/QtText.h"
#include "Platform/Graphics/Private/ScreenFont.h"
#include "Platform/Graphics/Private/TextureData.h"

#include <QFontDatabase>
#include <QGlyphRun>
#include <QTextLayout>

#include <unordered_map>

namespace
{
constexpr char emojiFamily[] = "Noto Color Emoji";
// No honest cluster is longer. Of a pile of accents only so much is drawn.
constexpr size_t longestCluster = 32;
constexpr size_t clustersInAGeneration = 2048;

struct ShapedCluster : TextCluster
{
    struct Glyph
    {
        uint32_t face;
        uint32_t index;
        QPointF offset; // from the start of the baseline
    };
    std::vector<Glyph> glyphs = {};
};

QFont Preferring(QFont font, const QString& family)
{
    font.setFamilies(QStringList(family) + font.families());
    return font;
}

// Signs such as the heart are in other fonts too, in black and white.
bool AsksForColour(std::u16string_view cluster)
{
    constexpr char16_t asEmoji = 0xFE0F;
    return cluster.find(asEmoji) != cluster.npos ||
           (cluster.size() > 1 && cluster[0] >= 0xD83D && cluster[0] <= 0xD83E);
}
} // namespace

QFont ScreenFont(const FontSpec& spec)
{
    // Whatever face is asked for: all texts hold Chinese characters. Unless the font of the emoji is named,
    // any font that has them in black and white comes first.
    QFont font(
        QStringList{"Noto Sans CJK SC", emojiFamily, QString::fromStdU16String(spec.face), "sans-serif"});
    font.setPixelSize(std::max(1, spec.pixels));
    font.setBold(spec.isBold);
    font.setItalic(spec.isItalic);
    font.setHintingPreference(QFont::PreferVerticalHinting);
    return font;
}

struct TextFont::State
{
    explicit State(const FontSpec& wanted) : spec(wanted), font(ScreenFont(spec))
    {
        if (const QString face = QString::fromStdU16String(spec.face); QFontDatabase::hasFamily(face))
            font = Preferring(font, face);
        const QFontMetrics metrics(font);
        ascent = metrics.ascent();
        height = metrics.ascent() + metrics.descent();
    }

    uint32_t NumberOf(const QRawFont& face)
    {
        if (!faces.contains(face))
            faces.append(face);
        return uint32_t(faces.indexOf(face));
    }

    TextClusterPtr Shape(std::u16string_view text)
    {
        const std::u16string_view drawn = text.substr(0, longestCluster);
        QTextLayout layout(View(drawn).toString(),
                           AsksForColour(drawn) ? Preferring(font, emojiFamily) : font);
        QTextOption option(Qt::AlignLeft | Qt::AlignAbsolute);
        option.setFlags(QTextOption::IncludeTrailingSpaces);
        option.setWrapMode(QTextOption::NoWrap);
        layout.setTextOption(option);
        layout.setCacheEnabled(true);
        layout.beginLayout();
        const QTextLine line = layout.createLine();
        layout.endLayout();

        const auto cluster = std::make_shared<ShapedCluster>(
            TextCluster{std::u16string(text), qRound(line.naturalTextWidth())});
        for (const QGlyphRun& run : line.glyphRuns())
            for (qsizetype i = 0; i < run.glyphIndexes().size(); ++i)
                cluster->glyphs.push_back({NumberOf(run.rawFont()), run.glyphIndexes().at(i),
                                           run.positions().at(i) - QPointF(0, line.ascent())});
        return cluster;
    }

    const FontSpec spec;
    QFont font;
    int32_t ascent;
    int32_t height;
    // The font itself, and those that stood in for it.
    QList<QRawFont> faces;
    // When the young ones are too many, the old ones go. The keys are the clusters' own texts.
    std::unordered_map<std::u16string_view, TextClusterPtr> young, old;
};

TextFont::TextFont(const FontSpec& spec) : m_state(std::make_unique<State>(spec)) {}
TextFont::~TextFont() = default;

int32_t TextFont::GetHeight() const { return m_state->height; }

TextClusterPtr TextFont::Shape(std::u16string_view text) const
{
    auto& young = m_state->young;
    if (const auto known = young.find(text); known != young.end())
        return known->second;
    const auto aged = m_state->old.find(text);
    TextClusterPtr cluster = aged != m_state->old.end() ? aged->second : m_state->Shape(text);
    if (young.size() == clustersInAGeneration)
        m_state->old = std::exchange(young, {});
    if (text.size() <= longestCluster)
        young.emplace(cluster->text, cluster);
    return cluster;
}

SIZE TextFont::Measure(std::u16string_view text) const
{
    SIZE size{0, text.empty() ? 0 : GetHeight()};
    for (const std::u16string_view cluster : Util::Text::SplitClusters(text))
        size.cx += Shape(cluster)->width;
    return size;
}

void TextFont::Draw(const CanvasPtr& canvas, POINT corner, std::span<const TextCluster* const> clusters,
                    uint32_t colour, bool addsUnderline) const
{
    if (!canvas)
        return;
    CanvasPainter painter(*canvas);
    painter.setPen(QColor::fromRgba(colour));

    // Neighbours of one face are drawn at once.
    uint32_t face = 0;
    QVarLengthArray<quint32, 64> indexes;
    QVarLengthArray<QPointF, 64> places;
    const auto flush = [&]
    {
        if (indexes.isEmpty())
            return;
        QGlyphRun run;
        run.setRawFont(m_state->faces.at(face));
        run.setRawData(indexes.data(), places.data(), int(indexes.size()));
        painter.drawGlyphRun({}, run);
        indexes.clear();
        places.clear();
    };
    QPoint pen(corner.x, corner.y + m_state->ascent);
    for (const TextCluster* const cluster : clusters)
    {
        for (const auto& glyph : static_cast<const ShapedCluster*>(cluster)->glyphs)
        {
            if (glyph.face != face)
                flush();
            face = glyph.face;
            indexes.append(glyph.index);
            places.append(pen + glyph.offset);
        }
        pen.rx() += cluster->width;
    }
    flush();

    const FontSpec& spec = m_state->spec;
    const auto rule = [&](int32_t belowBaseline)
    {
        painter.fillRect(corner.x, pen.y() + belowBaseline, pen.x() - corner.x, std::max(1, spec.pixels / 14),
                         QColor::fromRgba(colour));
    };
    if (spec.isUnderlined || addsUnderline)
        rule(spec.pixels / 6);
    if (spec.isStruckOut)
        rule(-spec.pixels * 2 / 5);
}

void TextFont::Draw(const CanvasPtr& canvas, POINT corner, std::u16string_view text, uint32_t colour) const
{
    std::vector<TextClusterPtr> held;
    std::vector<const TextCluster*> clusters;
    for (const std::u16string_view cluster : Util::Text::SplitClusters(text))
        clusters.push_back(held.emplace_back(Shape(cluster)).get());
    Draw(canvas, corner, clusters, colour);
}
