#include "Platform/Gui/Private/Movie/MovieArt.h"

#include "Platform/Core/Log.h"
#include "Platform/Graphics/Private/Picture.h"
#include "Platform/Gui/Private/Look.h"
#include "Platform/Gui/Private/Movie/MovieSource.h"
#include "Platform/Gui/Private/Values.h"

#include <QGlyphRun>
#include <QPainter>
#include <QRawFont>
#include <QRegularExpression>
#include <QTextLayout>

#include <cmath>

namespace
{
// "heart" is one of the movies' own, "Gift/qiche" any other of the program. No name leads out of them.
std::shared_ptr<const Picture> LoadNamed(const QString& name)
{
    static const QRegularExpression plain(R"(\A\w+(/\w+)*\z)");
    const QString folder = name.contains('/') ? "platformres:" : "platformres:Movies/";
    const auto picture =
        plain.match(name).hasMatch() ? Picture::Load((folder + name + ".png").toStdU16String()) : nullptr;
    if (!picture)
        Util::Log::Write(Util::Log::Failure, u"QVFlash", u"there is no picture \"%s\"",
                         name.simplified().toStdU16String());
    return picture;
}

QImage Blank(QSize pixels)
{
    QImage image(pixels, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    return image;
}

QImage DrawPicture(const QVMovieArt& art, QSize pixels)
{
    const auto picture = LoadNamed(art.picture);
    QImage image = picture ? picture->Draw(pixels) : QImage();
    if (art.colour && !image.isNull())
    {
        QImage canvas = PixelsToPaint(image);
        QPainter painter(&canvas);
        painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
        painter.fillRect(image.rect(), QColor::fromRgba(*art.colour));
    }
    return image;
}

QImage DrawHead(const QVMovieArt& art, QSize pixels)
{
    auto head = Picture::Load(FindCachedOrShipped(art.file).toStdU16String());
    if (!head && !art.picture.isEmpty())
        head = LoadNamed(art.picture);
    if (!head)
        return {};
    QImage image = Blank(pixels);
    QImage canvas = PixelsToPaint(image);
    QPainter painter(&canvas);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(head->At(pixels));
    painter.drawEllipse(image.rect());
    return image;
}

// A long text gets smaller letters, down to seven tenths, before it is cut.
QFont FontFor(const QString& text, QSize pixels)
{
    const double height = pixels.height() * 2.0 / 3;
    QVLook look;
    look.font = QVFont::Named(u"Movie");
    QFont font = look.Font();
    font.setPixelSize(std::max(1, int(height)));
    // Widths do not shrink quite as the letters do.
    const double fitting = 0.96 * pixels.width() / std::max(1, QFontMetrics(font).horizontalAdvance(text));
    const double tenths = std::clamp(std::floor(10 * fitting), 7.0, 10.0);
    font.setPixelSize(std::max(1, int(height * tenths / 10)));
    return font;
}

// A font keeps all the letters that it has drawn, in every size, and these are seldom seen again. One that
// was given another size is nobody else's, and takes them with it when it goes.
QList<QGlyphRun> ShapeOnce(const QTextLine& line)
{
    QList<QGlyphRun> runs = line.glyphRuns();
    for (QGlyphRun& run : runs)
    {
        QRawFont font = run.rawFont();
        font.setPixelSize(font.pixelSize() + 0.001);
        run.setRawFont(font);
    }
    return runs;
}

QImage DrawText(const QVMovieArt& art, QSize pixels)
{
    QImage image = Blank(pixels);
    QImage canvas = PixelsToPaint(image);
    QPainter painter(&canvas);
    const QFont font = FontFor(art.text, pixels);
    QTextLayout layout(QFontMetrics(font).elidedText(art.text, Qt::ElideRight, pixels.width()), font);
    layout.beginLayout();
    const QTextLine line = layout.createLine();
    layout.endLayout();
    const QList<QGlyphRun> runs = ShapeOnce(line);
    const QPointF corner((pixels.width() - line.naturalTextWidth()) / 2,
                         (pixels.height() - line.ascent() - line.descent()) / 2);
    const auto write = [&](int down, std::optional<uint32_t> colour)
    {
        painter.setPen(QColor::fromRgba(colour.value_or(0)));
        for (const QGlyphRun& run : runs)
            painter.drawGlyphRun(corner + QPointF(0, down), run);
    };
    // With a shadow, since anything may lie below.
    write(1 + pixels.height() / 40, QVValues::Colour(u"shade"));
    write(0, art.colour ? art.colour : QVValues::Colour(u"text"));
    return image;
}
} // namespace

QImage QVMovieArt::Draw(double density) const
{
    const QSize pixels = size * density;
    if (pixels.isEmpty())
        return {};
    return (kind == Picture ? DrawPicture : kind == Head ? DrawHead : DrawText)(*this, pixels);
}
