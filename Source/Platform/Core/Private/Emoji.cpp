#include "Platform/Core/Private/Emoji.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Ini.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"

#include <QBuffer>
#include <QGlyphRun>
#include <QImage>
#include <QPainter>
#include <QRawFont>

#include <map>

namespace
{
using Table = std::map<std::u16string, std::u16string>;

// By "folder/name.png", in lower case.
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

const std::u16string* Find(std::u16string_view path)
{
    const std::u16string pictures = FS::ConvertToPureFile(FSAlias::PlatformRes);
    const std::u16string name = Util::Text::ToLower(path.substr(std::min(pictures.size(), path.size())));
    if (!path.starts_with(pictures) || !name.ends_with(u".png"))
        return nullptr;
    static std::map<std::u16string, Table> tables; // the resources may be moved
    const auto [table, isNew] = tables.try_emplace(pictures);
    if (isNew)
        table->second = ReadTable();
    const auto found = table->second.find(name);
    return found == table->second.end() ? nullptr : &found->second;
}

QImage Draw(const std::u16string& emoji)
{
    constexpr int side = 128;
    constexpr int fontSize = 109; // the font holds pictures of this one size
    // Given another size, the font is nobody else's, and takes the drawings that it keeps with it.
    QRawFont font = QRawFont::fromFont(QFont("Noto Color Emoji"));
    font.setPixelSize(fontSize);
    const auto glyphs = font.glyphIndexesForString(QString::fromStdU16String(emoji)).mid(0, 1);
    QGlyphRun run;
    run.setRawFont(font);
    run.setGlyphIndexes(glyphs);
    run.setPositions({QPointF()});
    const double width = font.advancesForGlyphIndexes(glyphs).value(0).x();

    QImage pixels(side, side, QImage::Format_ARGB32_Premultiplied);
    pixels.fill(Qt::transparent);
    QPainter(&pixels).drawGlyphRun({(side - width) / 2, (side + font.ascent() - font.descent()) / 2}, run);
    return pixels;
}
} // namespace

bool Emoji::StandsFor(std::u16string_view path) { return Find(path); }

std::optional<std::string> Emoji::Read(std::u16string_view path)
{
    const std::u16string* const emoji = Find(path);
    if (!emoji)
        return std::nullopt;
    constexpr int unpacked = 100; // it is read again at once
    QBuffer file;
    Draw(*emoji).save(&file, "PNG", unpacked);
    return file.data().toStdString();
}
