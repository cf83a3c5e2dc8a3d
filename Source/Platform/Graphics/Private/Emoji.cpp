#include "Platform/Graphics/Private/Emoji.h"

#include "Platform/Core/Clusters.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Ini.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Private/QtText.h"
#include "Platform/Core/Text.h"

#include <QCache>
#include <QPainter>

#include <map>

namespace
{
using Table = std::map<std::u16string, std::u16string>;

// The emoji for pictures without a file, by "folder/name.png" in lower case.
Table ReadTable()
{
    Table table;
    Util::Ini::Read(Util::Convert::WSFromUtf8(FS::ReadFile(u"platformres:Emoji.ini").value_or("")),
                    [&](auto folder, auto name, std::u16string_view value)
                    {
                        const auto file = std::u16string(folder).append(u"/").append(name).append(u".png");
                        table[Util::Text::ToLower(file)] = value.substr(0, value.find(u' '));
                    });
    return table;
}

// In UTF-16 units. No real emoji is longer.
constexpr qsizetype longest = 32;

QFont EmojiFont(int pixels)
{
    QFont font("Noto Color Emoji");
    font.setPixelSize(pixels);
    // The toolkit would look for parts of an emoji in other fonts, and no longer join it.
    font.setStyleStrategy(QFont::NoFontMerging);
    return font;
}
} // namespace

QImage Emoji::Draw(std::u16string_view emoji, int height)
{
    // The emoji is drawn in the wanted size from the start, since the toolkit keeps what it draws: in the
    // size of a text all emoji come to 5 MB, in that of the font's pictures to 500.
    const QFont font = EmojiFont(height);
    const QFontMetrics metrics(font);
    const QString text = View(emoji).left(longest).toString();
    // Where the emoji font is not installed, the toolkit takes another, which has some of them in black.
    if (QFontInfo(font).family() != font.family() || !metrics.inFontUcs4(text.toUcs4().value(0)))
        return {};
    QImage pixels(metrics.horizontalAdvance(text), metrics.height(), QImage::Format_ARGB32_Premultiplied);
    pixels.fill(Qt::transparent);
    QPainter painter(&pixels);
    painter.setFont(font);
    painter.drawText(0, metrics.ascent(), text);
    return pixels;
}

QImage Emoji::InText(std::u16string_view emoji, int fontPixels)
{
    constexpr qsizetype mostBytes = 4 << 20; // enough for all emoji in one size of text
    constexpr qsizetype bytesOfKey = 100;
    static QCache<std::pair<QString, int>, QImage> drawn(mostBytes);
    const std::pair key(View(emoji).left(longest).toString(), fontPixels);
    if (const QImage* const known = drawn.object(key))
        return *known;
    const QImage picture = Draw(emoji, fontPixels);
    drawn.insert(key, new QImage(picture), bytesOfKey + picture.sizeInBytes());
    return picture;
}

int Emoji::Ascent(const QImage& inText)
{
    constexpr double share = 0.79;
    return qRound(inText.height() * share);
}

std::vector<Emoji::Piece> Emoji::Split(std::u16string_view text, int fontPixels)
{
    std::vector<Piece> pieces;
    size_t done = 0;
    const auto addPlain = [&](size_t end)
    {
        if (end > done)
            pieces.push_back({text.substr(done, end - done), {}});
    };
    for (size_t at = 0; at < text.size();)
    {
        const size_t length = Util::Text::EmojiLength(text.substr(at));
        const QImage picture = length ? InText(text.substr(at, length), fontPixels) : QImage();
        if (!picture.isNull())
        {
            addPlain(at);
            pieces.push_back({text.substr(at, length), picture});
            done = at + length;
        }
        at += std::max<size_t>(length, 1);
    }
    addPlain(text.size());
    return pieces;
}

std::u16string Emoji::StandingFor(std::u16string_view path)
{
    const std::u16string pictures = FS::ConvertToPureFile(FSAlias::PlatformRes);
    if (!path.starts_with(pictures))
        return {};
    static std::map<std::u16string, Table> tables; // by resource folder, which may be set anew
    const auto [table, isNew] = tables.try_emplace(pictures);
    if (isNew)
        table->second = ReadTable();
    const auto found = table->second.find(Util::Text::ToLower(path.substr(pictures.size())));
    return found == table->second.end() ? std::u16string() : found->second;
}
