#include "Platform/Graphics/TextFont.h"

#include "Platform/Core/Clusters.h"
#include "Platform/Core/Private/QtText.h"
#include "Platform/Graphics/Private/ScreenFont.h"
#include "Platform/Graphics/Private/TextureData.h"

#include <QFontDatabase>
#include <QTextLayout>

#include <unordered_map>

namespace
{
constexpr char emojiFamily[] = "Noto Color Emoji";
// No honest cluster is longer. Of a pile of accents only so much is drawn.
constexpr size_t longestCluster = 32;
constexpr size_t clustersInAGeneration = 2048;

// Drawn once, in white. To copy that is several times as quick as the toolkit's own way with glyphs.
struct ShapedCluster : TextCluster
{
    QImage ink = {};    // coverage alone, but for a colour emoji
    QPoint offset = {}; // of the ink, from the start of the baseline
};

// Cuts it out of a larger picture, in which the baseline starts at that point.
void TakeInk(ShapedCluster& cluster, const QImage& sheet, QPoint start)
{
    QRect inked;
    bool hasColours = false;
    for (int y = 0; y < sheet.height(); ++y)
    {
        const auto* const row = reinterpret_cast<const QRgb*>(sheet.constScanLine(y));
        for (int x = 0; x < sheet.width(); ++x)
            if (row[x])
            {
                inked |= QRect(x, y, 1, 1);
                hasColours |= row[x] != (row[x] >> 24) * 0x01010101;
            }
    }
    if (inked.isEmpty())
        return;
    cluster.ink = hasColours ? sheet.copy(inked) : sheet.copy(inked).convertToFormat(QImage::Format_Alpha8);
    cluster.offset = inked.topLeft() - start;
}

// All four channels times a share of 255, two at a time.
uint32_t Times(uint32_t pixel, uint32_t share)
{
    const auto pair = [=](uint32_t two)
    {
        two = (two & 0xFF00FF) * share + 0x800080;
        return (two + (two >> 8 & 0xFF00FF)) >> 8 & 0xFF00FF;
    };
    return pair(pixel) | pair(pixel >> 8) << 8;
}

// The colour is multiplied by its alpha.
void Print(QImage& target, const QRect& clip, const QImage& ink, QPoint corner, uint32_t colour)
{
    const QRect seen = ink.rect().translated(corner) & clip;
    const bool isCoverage = ink.format() == QImage::Format_Alpha8;
    for (int y = seen.top(); y <= seen.bottom(); ++y)
    {
        const uchar* const from = ink.constScanLine(y - corner.y());
        auto* const row = reinterpret_cast<uint32_t*>(target.scanLine(y));
        for (int x = seen.left(); x <= seen.right(); ++x)
        {
            const int at = x - corner.x();
            const uint32_t over =
                isCoverage ? Times(colour, from[at]) : reinterpret_cast<const uint32_t*>(from)[at];
            row[x] = over + Times(row[x], 255 - (over >> 24));
        }
    }
}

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
        // Coloured edges would be right on one background only.
        font.setStyleStrategy(QFont::NoSubpixelAntialias);
        const QFontMetrics metrics(font);
        ascent = metrics.ascent();
        height = metrics.ascent() + metrics.descent();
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
            TextCluster{std::u16string(text), qRound(line.horizontalAdvance())});
        // With room around it for slants and accents.
        QImage sheet(cluster->width + 2 * height, 2 * height, QImage::Format_ARGB32_Premultiplied);
        sheet.fill(Qt::transparent);
        const QPoint start(height, height / 2 + ascent);
        QPainter painter(&sheet);
        painter.setPen(Qt::white);
        line.draw(&painter, QPointF(start) - QPointF(0, line.ascent()));
        painter.end();
        TakeInk(*cluster, sheet, start);
        return cluster;
    }

    const FontSpec spec;
    QFont font;
    int32_t ascent;
    int32_t height;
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
    QImage& target = canvas->pixels;
    const QRect clip = canvas->clips.empty() ? target.rect() : canvas->clips.back() & target.rect();
    QPoint pen(corner.x, corner.y + m_state->ascent);
    for (const TextCluster* const cluster : clusters)
    {
        const auto& shaped = static_cast<const ShapedCluster&>(*cluster);
        Print(target, clip, shaped.ink, pen + shaped.offset, qPremultiply(colour));
        pen.rx() += cluster->width;
    }

    const FontSpec& spec = m_state->spec;
    const auto rule = [&](int32_t belowBaseline)
    {
        CanvasPainter(*canvas).fillRect(corner.x, pen.y() + belowBaseline, pen.x() - corner.x,
                                        std::max(1, spec.pixels / 14), QColor::fromRgba(colour));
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
